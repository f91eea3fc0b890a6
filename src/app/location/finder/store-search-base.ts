import { Directive, ViewChild, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { type Observable, Subscription, timer } from 'rxjs';
import type { MapBounds } from '../../api/clients/quorva-location-service';
import type { MapPoint } from '../../core/contracts/map-provider';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { NoticeService } from '../../core/flows/notice-service';
import { defaultMapCenter } from '../../core/models/enumerations';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocationStateActions } from '../../core/state/location-state-actions';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { type Deferred, UtilService } from '../../core/util/util-service';
import { FinderService } from '../begin-order/finder-service';
import { MapProviderService } from '../map/map-provider-service';
import { CustomLocationSearchComponent } from '../search/custom-location-search-component';
import {
  type DevicePosition,
  browserHasPosition,
  browserPosition,
  phonePosition,
  positionFailureKey,
} from './device-position';
import { mean, pointOf } from './store-lists';

/** Finds the stores around a place, an address or the guest, and shows them on the map. */
@Directive()
export abstract class StoreSearchBase {
  protected readonly noticeService = inject(NoticeService);
  protected readonly platform = inject(Platform);
  protected readonly translateService = inject(TranslateService);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly locationStateActions = inject(LocationStateActions);
  protected readonly finderService = inject(FinderService);
  protected readonly mapProviderService = inject(MapProviderService);
  protected readonly nativeShellService = inject(NativeShellService);
  protected readonly utilService = inject(UtilService);
  protected readonly loggerService = inject(LoggerService).for('LocationFinderPageBase');

  @ViewChild(CustomLocationSearchComponent) protected readonly searchBox?: CustomLocationSearchComponent;

  /** What the last search found, as it is listed; none before the first. */
  locations?: Restaurant[] | null;
  locationsThatCanDeliver?: Restaurant[] | null;
  deliveryAddressAccepted = false;
  /** Suggests cities and ZIP codes in place of street addresses. */
  regionOnly = true;

  useMyLocationIsSupported = false;
  useMyLocationErrorMessage = '';
  useMyLocationErrorCode: number | null = -1;
  myLocation?: DevicePosition | null;

  /** The map has been made. */
  mapEnabled = !settingsStore.canDisableMap;
  mapExpanded = false;
  readonly mapboxMode = this.mapProviderService.drawsMaps;
  mapCenter: MapPoint = { ...defaultMapCenter };
  mapZoom?: number;
  /** The middle of a map without stores. */
  mapFocusOnLoadLat = defaultMapCenter.lat;
  mapFocusOnLoadLong = defaultMapCenter.lng;
  noSelectionZoom = 10;
  readonly noSelectionLocationEnabledZoom = 12;
  readonly oneLocationZoom = 16;
  /** The part of the map that the guest sees. */
  currentCoords?: MapPoint;
  mapBounds?: MapBounds;

  /** Stores are being searched. */
  loading = false;
  /** Repeats the last search, if that has failed. */
  searchAgain?: () => Promise<void>;
  /** Pending while the guest has to wait, for a search or for an order to begin. */
  loadingPromise: Deferred | null = null;
  /** The guest waits for an order to begin: no search ends that wait. */
  protected awaitsOrder = false;
  readonly environment = settingsStore;

  /** What listens for this visit. */
  protected subscriptions = new Subscription();
  protected newestSearch?: () => Promise<unknown>;
  private searchText = '';

  abstract onSubTabChange(id: string): void;

  /** What the search box is to look up, picking the first result. The same text again is looked up again. */
  get searchTerm(): string {
    return this.searchText;
  }

  set searchTerm(text: string) {
    // The template's binding hands on changes only.
    if (text && text === this.searchText && this.searchBox) this.searchBox.searchFirst = text;
    this.searchText = text;
  }

  get mapFocusOnLoadPosition(): MapPoint {
    return { lat: this.mapFocusOnLoadLat, lng: this.mapFocusOnLoadLong };
  }

  protected get isInShell(): boolean {
    return !!settingsStore.isMobileApp && this.platform.is('hybrid');
  }

  async beginSearch(latitude: number, longitude: number): Promise<void> {
    await this.search(() => this.appStateActions.getLocations(latitude, longitude));
  }

  async beginSearchByAddress(text: string): Promise<void> {
    await this.search(() => this.appStateActions.getLocationsByAddress(text));
  }

  async searchThisArea(): Promise<void> {
    if (this.currentCoords) await this.beginSearch(this.currentCoords.lat, this.currentCoords.lng);
  }

  onCenterChange(coords: MapPoint): void {
    this.currentCoords = coords;
  }

  onBoundsChange(bounds: MapBounds): void {
    this.mapBounds = bounds;
  }

  clearSearchBox(): void {
    this.emptySearchBox();
    this.locations = null;
    this.locationsThatCanDeliver = null;
    this.deliveryAddressAccepted = false;
    this.setLoading(false);
  }

  clearSearchResults(): void {
    this.locations = [];
  }

  /**
   * Finds the stores around the guest; asks them for leave where that is needed. The search box is emptied when they press the
   * button, not here: by now they may be typing.
   */
  async useMyLocation(): Promise<void> {
    if (settingsStore.enhancedMapFeatures) this.locationStateActions.requestFlyToLocation(true);
    this.useMyLocationErrorMessage = '';
    this.onSubTabChange('nearby');
    if (this.isInShell) {
      this.setLoading();
      try {
        if (await this.nativeShellService.requestLocationPermission(true)) await this.getCurrentPosition();
      } catch (failure) {
        this.loggerService.error('no permission for the position', failure);
      } finally {
        this.setLoading(false);
      }
    } else if (!settingsStore.isMobileApp && browserHasPosition()) {
      this.setLoading();
      await this.getCurrentPosition();
    }
  }

  /** Settles once the stores are there or the guest has been told why not; never rejects. */
  async getCurrentPosition(): Promise<void> {
    if (!this.isInShell && !browserHasPosition()) return;
    const visit = this.subscriptions;
    const { picksTaken } = this.finderService;
    let position: DevicePosition;
    try {
      position = await (this.isInShell ? phonePosition(this.getHybridPositionOpts()) : browserPosition());
    } catch (failure) {
      const code = (failure as { code?: unknown } | null)?.code;
      this.useMyLocationErrorCode = typeof code === 'number' ? code : null;
      const isWanted = this.finderService.picksTaken === picksTaken; // else they have looked for another place meanwhile
      if (isWanted) this.useMyLocationErrorMessage = this.text(positionFailureKey(code));
      this.setLoading(false);
      return;
    }
    this.noSelectionZoom = this.noSelectionLocationEnabledZoom;
    // Guests may take long to allow it, and look for another place meanwhile.
    const isOutdated = visit.closed || this.finderService.picksTaken !== picksTaken;
    if (isOutdated) this.finderService.positionSource.next(position);
    else await this.getCurrentPositionSuccess(position);
  }

  async getCurrentPositionSuccess(position: DevicePosition): Promise<void> {
    const { latitude, longitude } = position.coords;
    this.mapCenter = { lat: latitude, lng: longitude };
    this.mapFocusOnLoadLat = latitude;
    this.mapFocusOnLoadLong = longitude;
    this.finderService.positionSource.next(position);
    await this.beginSearch(latitude, longitude);
  }

  /** For the phone's position plugin, which has values of its own for what is absent. */
  getHybridPositionOpts(): PositionOptions {
    return {};
  }

  /** Opens or closes the map; the first time, it is made. `modal` means the map in a dialog. */
  async toggleMap(modal = false): Promise<void> {
    this.mapExpanded = !this.mapExpanded;
    if (this.mapEnabled) return;
    const visit = this.subscriptions;
    await pause(100); // its place is drawn first
    if (visit.closed) return;
    this.mapEnabled = await this.mapProviderService.initMap(modal);
    if (!this.mapEnabled) {
      this.mapExpanded = false; // there would be nothing to see
      return;
    }
    this.later(100, () => {
      if (!this.mapExpanded) return;
      this.locationStateActions.requestFlyToLocation(true); // a new map shows the whole country
      this.focusMap();
    });
  }

  unmountMapInstance(modal = false): void {
    this.mapProviderService.unmountMapInstance(modal);
  }

  /** Shows the stores of the list on the map. */
  focusMap(): void {
    const stores = this.locations ?? [];
    this.mapProviderService.setLocations(stores);
    if (stores.length > 1) {
      this.lookAt({ lat: this.getLatitudeCenter(), lng: this.getLongitudeCenter() }, this.getZoom());
    } else if (stores.length) {
      this.lookAt(this.getLocationPosition(stores[0]), this.oneLocationZoom);
    } else {
      this.lookAt(this.mapFocusOnLoadPosition, this.noSelectionZoom);
    }
  }

  getLatitudeCenter(): number {
    return mean((this.locations ?? []).map((store) => pointOf(store).lat));
  }

  getLongitudeCenter(): number {
    return mean((this.locations ?? []).map((store) => pointOf(store).lng));
  }

  getZoom(): number {
    return this.mapProviderService.getZoom();
  }

  getLocationPosition(store: Restaurant): MapPoint {
    return pointOf(store);
  }

  setLoading(on = true): void {
    this.loading = on && !this.awaitsOrder;
    if (on) this.loadingPromise ??= this.utilService.fakePromise();
    else if (!this.awaitsOrder) {
      this.loadingPromise?.resolve();
      this.loadingPromise = null;
    }
  }

  protected lookAt(center: MapPoint, zoom: number): void {
    this.mapCenter = center;
    this.mapZoom = zoom;
    this.mapProviderService.focusMap(center, zoom);
  }

  /** The results reach the list through the state. Like an answer there, a failure counts only for the newest search. */
  protected async search(ask: () => Promise<unknown>): Promise<void> {
    this.newestSearch = ask;
    this.searchAgain = undefined;
    this.setLoading();
    try {
      await ask();
    } catch (failure) {
      if (ask !== this.newestSearch) return;
      this.searchAgain = () => this.search(ask);
      if (this.searchBox?.selected) this.locations = null; // they are near another place than the one in the box
      this.tellFailure(failure);
    } finally {
      if (ask === this.newestSearch) this.setLoading(false);
    }
  }

  /** Drops the place in the search box, and what was shown for it. */
  protected emptySearchBox(): void {
    this.searchTerm = '';
    this.searchBox?.empty();
  }

  protected tellFailure(failure: unknown): void {
    this.noticeService.somethingWrong(failureMessage(failure));
  }

  protected byDistance(stores: Restaurant[]): Restaurant[] {
    return [...stores].sort((a, b) => this.finderService.distanceBetweenLocations(a, b));
  }

  /** Follows a stream for as long as the guest is here. */
  protected follow<T>(stream: Observable<T>, use: (value: T) => void): void {
    this.subscriptions.add(stream.subscribe(use));
  }

  /** Runs the step after a while, unless the guest has gone by then. */
  protected later(milliseconds: number, step: () => void): void {
    this.follow(timer(milliseconds), step);
  }

  protected text(key: string): string {
    return this.translateService.instant(key);
  }
}

export function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}
