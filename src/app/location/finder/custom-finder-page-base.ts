import { ChangeDetectorRef, Directive, inject } from '@angular/core';
import type { Address } from '../../core/models/places/address';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { RemovedFromBasketEvent } from '../../core/models/events/removed-from-basket-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { LocationStateSelectors } from '../../core/state/location-state-selectors';
import { onCateringSite } from '../../core/util/addresses/catering-site';
import { CustomItemAvailabilityConfirmationComponent } from '../begin-order/custom-item-availability-confirmation-component';
import { CustomUnavailableItemsComponent } from '../begin-order/custom-unavailable-items-component';
import type { OrderSetupDialog } from '../begin-order/order-attempt';
import { CustomLocationFilterComponent, type LocationFilters } from '../cards/custom-location-filter-component';
import { type DevicePosition, browserHasPosition, browserPosition } from './device-position';
import { LocationFinderPageBase } from './location-finder-page-base';
import type { ItemsDialog } from './order-begin-base';
import { filterStores } from './store-lists';
import { pause } from './store-search-base';

/** How long a guest waits for their position, also while the phone asks them for leave. */
const PATIENCE = 15_000;

/** What the brand's finder page and its flyout over the chain-wide menu have in common. */
@Directive()
export abstract class CustomFinderPageBase extends LocationFinderPageBase {
  protected readonly cd = inject(ChangeDetectorRef);
  protected readonly locationStateSelectors = inject(LocationStateSelectors);

  /** Class of the buttons that change the result tab. */
  abstract readonly tabClass: string;

  override subTabs = this.tabsNamed('Common.Labels.Nearby', 'Common.Labels.Recent', 'Common.Labels.Favorites');
  /** It stands over the chain-wide menu. */
  readonly isGlobalMenu: boolean = false;
  readonly isCateringMenu = onCateringSite();
  /** What the search box looks up when the page opens. */
  customRouteQueryParameter?: string | null;

  /** The store whose card is marked; empty when none is. */
  selectedLocationId: number | string = '';
  countFilter = 0;
  currentFilters: Partial<LocationFilters> = {};
  /** What was found, before it was filtered. */
  originalSearchedLocations: Restaurant[] = [];

  /** The guest's position can be read. */
  locationAccessEnabled = true;
  /** The position has been asked for and isn't there yet. */
  useMyLocationInProgress = false;
  /** From the press of "Use My Location" until the stores are there; its button shows the wait, so the list doesn't. */
  myLocationFlowActive = false;

  get isSearching(): boolean {
    return this.loading && !this.myLocationFlowActive;
  }

  override get searchStatus(): string {
    return this.myLocationFlowActive ? '' : super.searchStatus;
  }

  /** The list under a result tab. */
  storesOf(tab: string): Restaurant[] | null | undefined {
    if (tab === 'nearby') return this.locations;
    return tab === 'recents' ? this.recents : this.favLocations;
  }

  /** What the guest types is another place than the one they chose before, so what was shown for that goes. */
  onSearchChange(_text: string): void {
    this.setSelectedSavedAddress(null);
    this.resetDeliveryErrorFlags();
  }

  async checkLocationAccessEnabled(): Promise<boolean> {
    if (!this.isInShell) return !!(await this.isLocationAccessAllowed());
    try {
      const { Geolocation } = await import('@capacitor/geolocation');
      return (await Geolocation.checkPermissions()).location.toLowerCase() === 'granted';
    } catch {
      return false; // position services are off
    }
  }

  /** The position, or none when the guest refuses; a browser may ask them. */
  async isLocationAccessAllowed(): Promise<DevicePosition | null> {
    return browserHasPosition() ? browserPosition({ timeout: 10_000 }).catch(() => null) : null;
  }

  /** Finds the stores around the guest when they ask for that, and tells them when it can't be done. */
  async useMyLocationLocal(): Promise<void> {
    if (this.myLocationFlowActive) return;
    this.myLocationFlowActive = true;
    this.useMyLocationInProgress = true;
    this.emptySearchBox();
    this.newestSearch = undefined; // it was for the place in the box
    this.cd.detectChanges();
    const { picksTaken } = this.finderService;
    const isAllowed = this.isInShell || (await this.isLocationAccessAllowed());
    if (picksTaken !== this.finderService.picksTaken) {
      this.finishMyLocationFlow(); // the guest has found another place meanwhile
      return;
    }
    if (isAllowed) {
      await this.runHybridUseMyLocation();
      return;
    }
    this.locationAccessEnabled = false;
    this.finishMyLocationFlow();
    this.appStateActions.openAlertModalWith(
      'We are unable to access your exact location',
      "To find a Tarvo's store, use the search feature, navigate using the map, or turn on location services.",
      'OK',
    );
  }

  /** A position that comes too late still fills the list. */
  async runHybridUseMyLocation(): Promise<void> {
    await Promise.race([this.useMyLocation(), pause(PATIENCE)]);
    this.finishMyLocationFlow();
  }

  finishMyLocationFlow(): void {
    this.useMyLocationInProgress = false;
    this.myLocationFlowActive = false;
    this.setLoading(false);
    this.cd.markForCheck();
  }

  /** Android's first answer may be hours old; iPhones take long for a new one. */
  override getHybridPositionOpts(): PositionOptions {
    return this.platform.is('android')
      ? { enableHighAccuracy: true, timeout: 20_000, maximumAge: 0 }
      : { enableHighAccuracy: true, timeout: 10_000, maximumAge: 60_000 };
  }

  override async getCurrentPositionSuccess(position: DevicePosition): Promise<void> {
    this.locationAccessEnabled = true;
    this.useMyLocationInProgress = false;
    this.cd.markForCheck();
    await super.getCurrentPositionSuccess(position);
  }

  /** Marks a store's card and shows the store on the map; a second time, takes both back. */
  onSelected(store: Restaurant): void {
    this.toggleSelected(store.id!);
    if (this.selectedLocationId) {
      this.mapProviderService.flyToMyLocation(Number(store.longitude), Number(store.latitude));
    } else {
      this.mapProviderService.onSelectedLocationMarker('');
      this.locationStateActions.scrollLocationToView(''); // so that the same marker can scroll the list again
    }
  }

  /** What a result tab is called for screen readers, where that is more than its text. */
  tabLabel(_id: string): string | null {
    return null;
  }

  /** The arrow keys go round the result tabs. */
  locationTabsAccessibilitySupport(event: KeyboardEvent): void {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const buttons = (event.currentTarget as HTMLElement).parentElement!.getElementsByClassName(this.tabClass);
    const current = this.subTabs.findIndex(({ id }) => id === this.currentSubTab);
    const next = (current + step + this.subTabs.length) % this.subTabs.length;
    this.onSubTabChange(this.subTabs[next].id);
    (buttons[next] as HTMLElement).focus();
  }

  focusSearchInput(): void {
    document.getElementById('locationSearch')?.focus();
  }

  async openFilterModal(): Promise<void> {
    const { data: filters } = await this.dialogOpener.open<LocationFilters>({
      component: CustomLocationFilterComponent,
      componentProps: this.currentFilters,
      cssClass: 'sheet',
      htmlAttributes: { 'aria-labelledby': 'location-filter-title' },
    });
    if (!filters) return;
    if (!this.countFilter) this.originalSearchedLocations = this.locations ?? [];
    this.countFilter = Object.values(filters).filter(Boolean).length;
    this.currentFilters = filters;
    this.locations = filterStores(this.originalSearchedLocations, filters);
    this.focusMap();
  }

  override async makeBasketAt(store: Restaurant, address?: Address | null): Promise<void> {
    const setup = this.modeSelectionComponentOverride;
    await this.basketAttempt([store], address, null, setup, CustomUnavailableItemsComponent);
  }

  override async makeCurbsideAt(store: Restaurant): Promise<void> {
    const setup = this.modeSelectionComponentOverride;
    await this.basketAttempt([store], null, 'curbside', setup, CustomItemAvailabilityConfirmationComponent);
  }

  /** The chosen saved address stays what the guest chose, so the one of the attempt isn't kept. */
  override async basketAttempt(
    stores: Restaurant[],
    address?: Address | null,
    handoffMode?: string | null,
    modeOverride?: OrderSetupDialog,
    confirmOverride?: ItemsDialog,
  ): Promise<void> {
    await this.CustomBasketAttempt(stores, address, handoffMode, modeOverride, confirmOverride);
  }

  async CustomBasketAttempt(
    stores: Restaurant[],
    address?: Address | null,
    handoffMode?: string | null,
    modeOverride?: OrderSetupDialog,
    confirmOverride?: ItemsDialog,
  ): Promise<void> {
    await this.beginOrder(stores, address, handoffMode, modeOverride, confirmOverride);
  }

  /** Those of the basket's lines that can't be delivered. */
  filterDeliveryInvalids(lines: BasketProduct[]): BasketProduct[] {
    return lines.filter(({ categoryProduct }) =>
      categoryProduct?.unavailablehandoffmodes?.some((mode: string) => mode === 'dispatch' || mode === 'delivery'),
    );
  }

  /** The lines that are gone; one that can't be deleted stops none of the others. */
  async deleteInvalidProducts(lines: BasketProduct[]): Promise<BasketProduct[]> {
    const deleted: BasketProduct[] = [];
    for (const line of lines) {
      try {
        await this.appStateActions.deleteFromBasket(line);
      } catch (failure) {
        this.loggerService.error('line not deleted', failure);
        continue;
      }
      deleted.push(line);
      const { categoryProduct, totalcost: cost } = line;
      this.eventStateActions.removedFromBasket([
        new RemovedFromBasketEvent({ categoryProduct, basketProduct: line, cost }),
      ]);
    }
    return deleted;
  }

  /** Takes the lines out of the basket, then tells the guest. */
  async invokeUnavailableItemsModal(lines: BasketProduct[], store: Restaurant): Promise<void> {
    await this.dialogOpener.open({
      component: CustomUnavailableItemsComponent,
      componentProps: { invalids: await this.deleteInvalidProducts(lines), location: store, areRemoved: true },
      cssClass: ['sheet', 'unavailable-items-modal'],
      htmlAttributes: { 'aria-labelledby': 'unavailable-title', 'aria-describedby': 'unavailable-desc' },
    });
  }

  /** As the guest has filtered them. */
  protected override listStores(found: Restaurant[]): Restaurant[] {
    this.originalSearchedLocations = super.listStores(found);
    return filterStores(this.originalSearchedLocations, this.currentFilters);
  }

  protected override dropHiddenStores(): void {
    this.originalSearchedLocations = this.withoutHidden(this.originalSearchedLocations);
    super.dropHiddenStores();
  }

  /** A tap on a store's marker scrolls to its card and marks it. */
  protected followMarkers(): void {
    if (!settingsStore.enhancedMapFeatures?.autoScrollLocationList) return;
    this.follow(this.locationStateSelectors.scrollLocationToView, (id) => {
      const card = id && document.getElementById(`Box_${id}`);
      if (!card) return;
      card.scrollIntoView({ behavior: 'smooth' });
      this.toggleSelected(id);
      this.mapProviderService.onSelectedLocationMarker(this.selectedLocationId);
    });
  }

  private toggleSelected(id: number | string): void {
    this.selectedLocationId = id === this.selectedLocationId ? '' : id;
  }
}
