// The map of one store, which guests only look at: on the store's page, and in the question whether they have arrived.
import type { Injector } from '@angular/core';
import type { Map as VendorMap } from 'maplibre-gl';
import { MapProviderType } from '../../core/models/enumerations';
import { settingsStore } from '../../core/settings/settings-store';
import type { MapLibrary } from './map-library';

export type LngLat = [longitude: number, latitude: number];

/** A vendor that draws no maps here leaves the drawing to Mapbox. */
export async function loadStillMapLibrary(injector: Injector): Promise<MapLibrary> {
  if (settingsStore.mapProvider === MapProviderType.RADAR) {
    const { CustomRadarService } = await import('./custom-radar-service');
    return injector.get(CustomRadarService).loadRadarResources();
  }
  const { CustomMapBoxService } = await import('./custom-map-box-service');
  return injector.get(CustomMapBoxService).loadMapboxResources();
}

/** To be called outside Angular. `offset` moves the store out of the middle, in pixels. */
export function drawStillMap(
  library: MapLibrary,
  container: HTMLElement,
  { center, zoom, offset = [0, 0] }: { center: LngLat; zoom: number; offset?: [number, number] },
): VendorMap {
  const map = new library.Map({ container, style: library.style, center, zoom, interactive: false });
  map.once('load', () => map.easeTo({ center, offset, duration: 800 }));
  return map;
}

export function pinOn(library: MapLibrary, map: VendorMap, place: LngLat, element: HTMLElement): void {
  new library.Marker({ element, anchor: 'bottom' }).setLngLat(place).addTo(map);
}
