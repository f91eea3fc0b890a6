import type { Restaurant } from '../models/stores/restaurant';

export interface MapPoint {
  lat: number;
  lng: number;
}

/** What every map vendor must answer. Pages reach it through `MapProviderService` only. */
export interface MapProvider {
  /** Draws the map into its placeholder, which must be in the layout already; `modal` picks the one inside a modal. */
  initMap(modal?: boolean): Promise<unknown>;
  unmountMapInstance(modal?: boolean): void;
  focusMap(center: MapPoint, zoom: number): void;
  setLocations(locations?: Restaurant[]): void;
  openLocationDrawer(location: Restaurant): void;
  setCustomMarkerStyle(style: Record<string, unknown>): void;
  /** Longitude first. */
  flyToMyLocation(longitude: number, latitude: number): void;
  removeAllMarkers(): void;
  onHoverMarker(locationId: number | string): void;
  onLeaveMarker(locationId: number | string): void;
  onSelectedLocationMarker(locationId: number | string): void;
  initMarkerForLocation(location: Restaurant): void;
  getZoom(): number;
  setZoom(zoom: number): void;
  /** A small still map of one store. Answers the function that takes it away again. */
  drawStoreMap(container: HTMLElement, store: Restaurant): Promise<() => void>;
}
