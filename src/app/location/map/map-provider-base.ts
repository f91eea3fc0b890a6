/*
 * Holds the state that map vendors share: centre, zoom, store list and marker style. Subclasses
 * must supply initMap; the other calls of the contract have defaults here. Of the public defaults,
 * setZoom and setCustomMarkerStyle change state, while focusMap and setLocations drop their
 * arguments, so a vendor that needs a centre or a list has to store them itself.
 */
import type { MapPoint, MapProvider } from '../../core/contracts/map-provider';
import { defaultMapCenter, defaultMapZoom } from '../../core/models/enumerations';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';

/** Style properties of a store's marker; `onInteract` holds those of a selected one. */
export type MarkerStyle = Record<string, unknown> & { onInteract: Record<string, string> };

/**
 * Read while an instance is being built, so the settings must be filled in before the provider is
 * first injected.
 */
const dropletImage = () =>
  settingsStore.isMobileApp ? settingsStore.mapDropletImageMobile : settingsStore.mapDropletImageDesktop;

/** What every map provider keeps, from one page to the next; a vendor without a map of its own draws nothing. */
export abstract class MapProviderBase implements MapProvider {
  /**
   * A copy, so that changing a provider's centre in place can't alter the shared default.
   */
  protected mapCenter: MapPoint = { ...defaultMapCenter };
  protected zoom = defaultMapZoom;
  protected locations: Restaurant[] = [];
  protected readonly customMarkerOverride: MarkerStyle = {
    width: '50px',
    height: '80px',
    backgroundImage: `url("${dropletImage()}")`,
    backgroundRepeat: 'no-repeat',
    backgroundSize: '50px',
    zIndex: '0',
    transition: 'width ease 0.25s, height ease 0.25s, background-size ease 0.25s',
    onInteract: { width: '100px', height: '160px', backgroundSize: '100px', zIndex: '1' },
  };

  abstract initMap(modal?: boolean): Promise<unknown>;

  unmountMapInstance(_modal?: boolean): void {
    return;
  }

  focusMap(_center: MapPoint, _zoom: number): void {
    return;
  }

  setLocations(_locations?: Restaurant[]): void {
    return;
  }

  openLocationDrawer(_location: Restaurant): void {
    return;
  }

  setCustomMarkerStyle(style: Record<string, unknown>): void {
    this.setCustomMarkerStyleProperties(style);
  }

  flyToMyLocation(_longitude: number, _latitude: number): void {
    return;
  }

  removeAllMarkers(): void {
    return;
  }

  onHoverMarker(_locationId: number | string): void {
    return;
  }

  onLeaveMarker(_locationId: number | string): void {
    return;
  }

  onSelectedLocationMarker(_locationId: number | string): void {
    return;
  }

  initMarkerForLocation(_location: Restaurant): void {
    return;
  }

  drawStoreMap(_container: HTMLElement, _store: Restaurant): Promise<() => void> {
    // Rejects where the other defaults do nothing, because the caller is promised a function and
    // there is none to give.
    return Promise.reject(new Error('This vendor draws no maps here'));
  }

  getZoom(): number {
    return this.zoom;
  }

  setZoom(zoom: number): void {
    this.zoom = zoom;
  }

  protected getMapCenter(): MapPoint {
    return this.mapCenter;
  }

  protected setLngLat(center: MapPoint): void {
    this.mapCenter = center;
  }

  /** Keys that the given record doesn't name keep their values. */
  protected setCustomMarkerStyleProperties(style: Record<string, unknown>): void {
    // Merges the top level only: { width: '40px' } leaves height at '80px', but a new onInteract
    // replaces the whole inner record, including keys it doesn't name.
    Object.assign(this.customMarkerOverride, style);
  }
}
