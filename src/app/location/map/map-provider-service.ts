import { Injectable, Injector, inject } from '@angular/core';
import { Subject } from 'rxjs';
import type { MapPoint, MapProvider } from '../../core/contracts/map-provider';
import { QuorvaMapProvider } from '../../core/contracts/tokens';
import { MapProviderType, defaultMapZoom } from '../../core/models/enumerations';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';

/** The only way for pages to a map, whoever the vendor is. The vendor's part is loaded with the first call. */
@Injectable({ providedIn: 'root' })
export class MapProviderService {
  private readonly loadProvider = inject(QuorvaMapProvider);
  private readonly injector = inject(Injector);
  private readonly loggerService = inject(LoggerService).for('MapProviderService');
  private provider?: MapProvider;
  private loading?: Promise<MapProvider>;

  /** Stores are being searched where the guest has moved the map. */
  readonly areaSearched = new Subject<void>();

  /** Pages show a map when this is "mapbox" or "radar". */
  readonly mapProvider: string = settingsStore.mapProvider ?? MapProviderType.GOOGLE;

  get drawsMaps(): boolean {
    return this.mapProvider === MapProviderType.MAPBOX || this.mapProvider === MapProviderType.RADAR;
  }

  /** Never rejects: false means that the page goes on without a map. */
  async initMap(modal = false): Promise<boolean> {
    try {
      await (await this.load()).initMap(modal);
      return true;
    } catch (failure) {
      this.loggerService.error('no map', failure);
      return false;
    }
  }

  unmountMapInstance(modal = false): void {
    this.provider?.unmountMapInstance(modal);
  }

  focusMap(center: MapPoint, zoom: number): void {
    this.tell((provider) => provider.focusMap(center, zoom));
  }

  setLocations(locations: Restaurant[] = []): void {
    if (this.drawsMaps) this.tell((provider) => provider.setLocations(locations));
  }

  setCustomMarkerStyle(style: Record<string, unknown>): void {
    this.tell((provider) => provider.setCustomMarkerStyle(style));
  }

  /** Longitude first. */
  flyToMyLocation(longitude: number, latitude: number): void {
    this.tell((provider) => provider.flyToMyLocation(longitude, latitude));
  }

  removeAllMarkers(): void {
    this.tell((provider) => provider.removeAllMarkers());
  }

  onHoverMarker(locationId: number | string): void {
    this.tell((provider) => provider.onHoverMarker(locationId));
  }

  onLeaveMarker(locationId: number | string): void {
    this.tell((provider) => provider.onLeaveMarker(locationId));
  }

  onSelectedLocationMarker(locationId: number | string): void {
    this.tell((provider) => provider.onSelectedLocationMarker(locationId));
  }

  initMarkerForLocation(location: Restaurant): void {
    this.tell((provider) => provider.initMarkerForLocation(location));
  }

  getZoom(): number {
    return this.provider?.getZoom() ?? defaultMapZoom;
  }

  setZoom(zoom: number): void {
    this.tell((provider) => provider.setZoom(zoom));
  }

  /** Rejects when there is no map to be had. */
  async drawStoreMap(container: HTMLElement, store: Restaurant): Promise<() => void> {
    return (await this.load()).drawStoreMap(container, store);
  }

  /** What is said before the provider has come reaches it in the same order. */
  private tell(action: (provider: MapProvider) => void): void {
    if (this.provider) action(this.provider);
    else this.load().then(action, (failure) => this.loggerService.error('no map provider', failure));
  }

  private load(): Promise<MapProvider> {
    this.loading ??= this.loadProvider().then(
      (type) => (this.provider = this.injector.get(type)),
      (failure) => {
        this.loading = undefined; // the next call tries again
        throw failure;
      },
    );
    return this.loading;
  }
}
