import { Injectable, inject } from '@angular/core';
import type { Map as VendorMap } from 'maplibre-gl';
import { TemplateService } from '../../core/services/page/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import { InteractiveMapProviderBase } from './interactive-map-provider-base';
import { type MapLibrary, addStylesheet } from './map-library';

const LIBRARY = 'https://api.mapbox.com/mapbox-gl-js/v2.7.0/mapbox-gl';

/** From this zoom level on: miles on a narrow and on a wide screen. */
const RADII = [
  [13, 0.8, 1.5],
  [12, 1.6, 3],
  [11, 3.5, 6],
  [10, 6.3, 10.5],
  [9, 11.2, 21],
  [8, 31.5, 49],
  [7, 56, 84],
  [6, 98, 182],
  [5, 189, 350],
  [4, 385, 700],
  [-Infinity, 560, 1050],
];

type MapboxLibrary = Omit<MapLibrary, 'style'> & { accessToken?: string };

/** Mapbox's own library, fetched from the vendor with the first map. */
@Injectable({ providedIn: 'root' })
export class MapboxMapProviderService extends InteractiveMapProviderBase {
  private readonly templateService = inject(TemplateService);

  constructor() {
    super();
    this.clearMapboxCache();
  }

  override unmountMapInstance(modal = false): void {
    super.unmountMapInstance(modal);
    this.clearMapboxCache();
  }

  /** Rejects when the library can't be had. */
  async loadMapboxResource(): Promise<MapLibrary> {
    const { mapboxVersionUrlCss, mapboxVersionUrlJs, mapboxAccessToken, mapboxStyleUrl } = settingsStore;
    await Promise.all([
      addStylesheet('mapboxCSS', mapboxVersionUrlCss ?? `${LIBRARY}.css`),
      this.templateService.loadScript(mapboxVersionUrlJs ?? `${LIBRARY}.js`),
    ]);
    const library = (window as { mapboxgl?: MapboxLibrary }).mapboxgl;
    if (!library) throw new Error('The Mapbox library could not be loaded');
    library.accessToken = mapboxAccessToken;
    const { Map, Marker, GeolocateControl, NavigationControl } = library;
    const style = mapboxStyleUrl ?? 'mapbox://styles/mapbox/streets-v11';
    return { Map, Marker, GeolocateControl, NavigationControl, style };
  }

  getRadiusOnZoom(zoom: number): number {
    const [, narrow, wide] = RADII.find(([from]) => zoom >= from)!;
    return this.isMobileWidth ? narrow : wide;
  }

  protected override loadLibrary(): Promise<MapLibrary> {
    return this.loadMapboxResource();
  }

  protected override getSearchRadius(map: VendorMap): number {
    return this.getRadiusOnZoom(map.getZoom());
  }

  /** The library fills the browser's storage with pictures of the map. */
  private clearMapboxCache(): void {
    if (!('caches' in window)) return;
    const clear = async () => {
      const names = await caches.keys();
      await Promise.all(names.filter((name) => name.includes('mapbox')).map((name) => caches.delete(name)));
    };
    clear().catch(() => {
      // a browser that keeps no caches has none to clear
    });
  }
}
