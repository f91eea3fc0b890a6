/*
 * Connects the interactive map to the MapLibre loader and derives the radius of a store search
 * from what the map shows. The visible edges decide where the canvas has a size; the zoom level is
 * the fallback. Choosing a marker selects its store and flies there.
 */
import { Injectable, inject } from '@angular/core';
import type { Map as VendorMap } from 'maplibre-gl';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { InteractiveMapProviderBase } from './interactive-map-provider-base';
import { milesBetween } from './map-geometry';
import { type MapLibrary, MapLibraryLoader } from './map-library';

const within = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);

/** Maps drawn by MapLibre, whose stores are searched within what the map shows. */
@Injectable({ providedIn: 'root' })
export class RadarMapProviderService extends InteractiveMapProviderBase {
  private readonly mapLibraryLoader = inject(MapLibraryLoader);

  /** Rejects when the library can't be had. */
  loadRadarResource(): Promise<MapLibrary> {
    return this.mapLibraryLoader.load();
  }

  getRadiusOnZoom(zoom: number): number {
    // Each level further out doubles the radius: zoom 10 gives 1.5 * 8 = 12 miles on a wide screen
    // and 6.4 on a narrow one.
    return within((this.isMobileWidth ? 0.8 : 1.5) * 2 ** (13 - zoom), 0.3, 1500);
  }

  /** Miles from the map's centre to a little before its nearest edge. */
  getRadiusForViewport(map: VendorMap): number {
    const { clientWidth: width, clientHeight: height } = map.getCanvas();
    // With hardly any canvas the edges would fall next to the centre and the radius would shrink
    // to its minimum.
    if (width < 10 || height < 10) return this.getRadiusOnZoom(map.getZoom());
    const center = map.getCenter();
    // The middle of the right edge and of the upper edge; the opposite ones are taken to be as far
    // away.
    const edges = [map.unproject([width, height / 2]), map.unproject([width / 2, 0])];
    return within(0.9 * Math.min(...edges.map((edge) => milesBetween(center, edge))), 0.3, 2000);
  }

  protected override loadLibrary(): Promise<MapLibrary> {
    return this.loadRadarResource();
  }

  protected override getSearchRadius(map: VendorMap): number {
    return this.getRadiusForViewport(map);
  }

  protected override markerChosen(store: Restaurant): void {
    super.markerChosen(store);
    // Comparing with null lets an id of 0 through.
    if (store.id != null) this.onSelectedLocationMarker(store.id);
    this.flyToLocation(Number(store.longitude), Number(store.latitude));
  }
}
