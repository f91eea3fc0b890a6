/*
 * Adds to the shared finder what this page needs of its own: a map that aims at whatever is known,
 * a watch for the permission to read the position, and the state of the address found for
 * delivery. Every entry reads the route, follows the picked place and the window's size, and
 * starts the permission check. Found stores, favorites, a searched place and the guest's position
 * compete for the map in `focusMap`, in that order with few exceptions. The address from the
 * search box is dropped by each step that makes it outdated, so that no delivery is offered to a
 * place the guest has turned from.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, ElementRef, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { Meta } from '@angular/platform-browser';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { type Subscription, debounceTime, exhaustMap, interval } from 'rxjs';
import type { Address } from '../../core/models/places/address';
import type { GeocodeResult } from '../../core/models/places/geocode-result';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { zoomToShow } from '../map/map-geometry';
import { CustomLocationDeliveryResultCardComponent } from '../search/custom-location-delivery-result-card-component';
import { CustomLocationSearchComponent } from '../search/custom-location-search-component';
import type { FoundPlace } from '../search/location-search-base';
import { CustomLocationDetailDrawerComponent } from '../store-page/custom-location-detail-drawer-component';
import { AddressCardsComponent } from './address-cards-component';
import { CustomFinderPageBase } from './custom-finder-page-base';
import { EnableLocationComponent } from './enable-location-component';
import { FinderMessageComponent } from './finder-message-component';
import { OrderTypeChoiceComponent } from './order-type-choice-component';
import { ResultTabsComponent } from './result-tabs-component';
import { StoreCardsComponent } from './store-cards-component';
import { pointOf } from './store-lists';

/** The whole country on a map. */
const COUNTRY_ZOOM = 2.5;
/**
 * For a searched place while its text stands in the search box.
 */
const REGION_ZOOM = 5;
/**
 * The farthest that `lookAtAll` moves out to show several stores.
 */
const TOWNS_ZOOM = 8;
/**
 * The nearest that `lookAtAll` moves in, even when all stores stand in one street.
 */
const STREETS_ZOOM = 13;
/** Pixels that a store's marker takes on either side. */
const MARKER = 40;
/** What maps without the newer features show when nothing is known. */
const FALLBACK_STORE = 'linden-grove';

/** The page on which guests find their restaurant. */
@Component({
  selector: 'app-custom-location-finder',
  imports: [
    AddressCardsComponent,
    BusyDirective,
    CarouselComponent,
    CustomFooterComponent,
    CustomLocationDeliveryResultCardComponent,
    CustomLocationDetailDrawerComponent,
    CustomLocationSearchComponent,
    EnableLocationComponent,
    FinderMessageComponent,
    IonContent,
    NgTemplateOutlet,
    OrderTypeChoiceComponent,
    ReactiveFormsModule,
    ResultTabsComponent,
    RouterLink,
    ShowFooterDirective,
    StoreCardsComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-location-finder-component.html',
  styleUrls: ['./card-list.scss', './custom-location-finder-component.scss'],
})
export class CustomLocationFinderComponent extends CustomFinderPageBase {
  /**
   * Limits the search for map elements to this page, as other pages may still be in the document.
   */
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly meta = inject(Meta);
  readonly tabClass = 'c-location-finder__tab';

  /** Runs while the guest may still allow the app to read their position. */
  locationPermissionChecking?: Subscription;
  /** The place picked last in the search box. */
  searchLocation?: GeocodeResult | null;
  /** What the guest has typed there. */
  searchStringLocation = '';
  /**
   * Set by `setUserAddress`. It goes when the guest types, chooses a saved address, has the box
   * emptied or is refused by the store.
   */
  userDeliveryAddressfromSearch?: FoundPlace | null;

  /** On narrow screens the map is a panel over the results of carry-out. */
  get showsMobileMap(): boolean {
    return this.mapExpanded && this.currentTab === 'carryout';
  }

  /**
   * The stores left out here remain in `locations`. A list that hasn't been loaded gives an empty
   * one.
   */
  get nearby(): Restaurant[] {
    return (this.locations ?? []).filter((store) => !store.hideFromSearch);
  }

  get hasDeliveryError(): boolean {
    return this.errorIncompleteDeliveryAddress || this.errorCannotDeliverToThatAddress;
  }

  /** Offered until an address turns out to be wrong. */
  get savedAddresses(): Address[] {
    // Nothing is offered before `authentication` is known. While `loggedIn` is false the addresses
    // typed without an account are used, and a missing list counts as empty.
    if (!this.authentication || this.hasDeliveryError) return [];
    return (this.loggedIn ? this.addresses : this.addressesGuest) ?? [];
  }

  /**
   * The page can hold more than one map element, of which styles hide some. A hidden element has a
   * width of 0, so the first with a real width is the one the guest sees; there may be none.
   */
  private get shownMap(): HTMLElement | undefined {
    return [...this.host.querySelectorAll<HTMLElement>('.map')].find(({ offsetWidth }) => offsetWidth > 0);
  }

  override storesOf(tab: string): Restaurant[] | null | undefined {
    return tab === 'nearby' ? this.nearby : super.storesOf(tab);
  }

  /**
   * Replaces the inherited steps instead of calling them, since `customConstructorMethods` reads
   * the route in a way of its own. Whatever is followed here has to be followed anew at each
   * entry, because leaving ends the visit's subscriptions.
   */
  override ionViewWillEnter(): void {
    this.customConstructorMethods();
    this.greeting = this.dashboardService.getGreeting();
    const { vendorName } = this.environment;
    this.meta.updateTag({ property: 'og:title', content: `Place Your Order Online | ${vendorName}` });
    this.meta.updateTag({
      property: 'og:description',
      content: `Ordering ${vendorName} online is easy and it's delicious! Place your ${vendorName} order ahead of time for either curbside pickup or delivery in just a few clicks!`,
    });
    // Neither check is awaited, so a slow answer about the permission doesn't hold up the page.
    void this.checkLocationAccessEnabled().then((enabled) => (this.locationAccessEnabled = enabled));
    void this.pollingLocationChecking();
    this.follow(this.finderService.selectedGeolocationPosition, (place) => {
      // The source also sends null, when a pick is reset. That must not erase the place to which
      // the map still has to go.
      if (place) this.searchLocation = place;
    });
    this.followMarkers();
    // Dragging a window's edge sends many events; one check follows 200 ms after the last.
    this.follow(this.platform.resize.pipe(debounceTime(200)), () => {
      const map = this.shownMap; // by the window's width, it is another place
      // An element with child nodes has its map already. Only an empty one that has just become
      // visible needs to be filled.
      if (this.mapEnabled && map && !map.hasChildNodes()) void this.mapProviderService.initMap();
    });
  }

  /** The product of the address is opened once an order has begun. */
  customConstructorMethods(): void {
    if (!this.inModalView) {
      this.seoService.addSeoData(this.route);
      this.follow(this.route.params, ({ product }) => {
        if (product) this.product = product;
      });
    }
    this.customRouteQueryParameter = this.route.snapshot.params['query'];
    this.readRoute(this.customRouteQueryParameter);
    this.addCustomSeoData();
  }

  addCustomSeoData(): void {
    this.seoService.setCustomMetaData({
      title: "Find a Tarvo's Near You: Tarvo's Restaurants",
      description:
        "Use our location finder to find the Tarvo's restaurant nearest to you. Order fresh burgers, crispy chicken sandwiches and hand-spun shakes for carry-out or delivery.",
    });
  }

  /** Where it is set up, the map opens by itself as soon as the guest allows the app to read their position. */
  async pollingLocationChecking(): Promise<void> {
    // A closed subscription from an earlier visit doesn't count, or the page would no longer watch
    // after its second entry.
    const isPolling = this.locationPermissionChecking && !this.locationPermissionChecking.closed;
    if (!settingsStore.enhancedMapFeatures?.pollForLocationPermissions || isPolling) return;
    // Leaving puts a new object into `subscriptions`, so the old one has to be held here to tell
    // whether this visit is over.
    const visit = this.subscriptions;
    const isEnabled = await this.checkLocationAccessEnabled();
    if (visit.closed) return;
    if (isEnabled) {
      if (!this.mapExpanded) await this.toggleMapLocal();
      return;
    }
    const checks = interval(settingsStore.locationCheckInterval ?? 2000);
    // `exhaustMap` ignores ticks while a check is running. At 2-second ticks, a check begun at 2 s
    // that takes 5 s makes the ticks at 4 s and 6 s pass, and the next check begins at 8 s.
    const polling = checks.pipe(exhaustMap(() => this.checkLocationAccessEnabled())).subscribe((enabled) => {
      if (!enabled) return;
      // Comes first, so that no further tick can toggle the map shut again.
      polling.unsubscribe();
      if (!this.mapExpanded) void this.toggleMapLocal();
      if (!this.searchBox?.searchStringValue) void this.useMyLocation(); // else they look for another place
    });
    this.locationPermissionChecking = polling;
    // Ties the watch to the visit, so it ends when the guest leaves without having decided.
    visit.add(polling);
  }

  override async useMyLocationLocal(): Promise<void> {
    await super.useMyLocationLocal();
    // Still no access after the attempt: the guest may yet allow it in the browser, so the watch
    // begins. A watch that runs already is left as it is.
    if (!this.locationAccessEnabled) await this.pollingLocationChecking();
  }

  clearSearchLocationStateForUseMyLocation(): void {
    this.searchLocation = null;
    this.searchStringLocation = '';
    this.userDeliveryAddressfromSearch = null;
  }

  async toggleMapLocal(): Promise<void> {
    // Has to be read before the toggle, as it is to tell whether a map was there until now.
    const wasMade = this.mapEnabled;
    await this.toggleMap();
    // The map was closed by this press, so there is nothing to draw or fly to.
    if (!this.mapExpanded) return;
    if (wasMade) await this.mapProviderService.initMap(); // the window may have another width since, and so another map
    // The center is read when the 800 ms are over, not now, so a position that arrives meanwhile
    // is used. Longitude goes first here.
    this.later(800, () => this.mapProviderService.flyToMyLocation(this.mapCenter.lng, this.mapCenter.lat));
  }

  /** Without stores to show, the map goes where the guest is or wants to be. */
  override focusMap(): void {
    const { locations, favLocations, mapProviderService } = this;
    // An empty list is passed over like a missing one, so a search without results lets the
    // favorites or the known place decide.
    if (locations?.length) {
      mapProviderService.setLocations(locations);
      if (locations.length === 1) this.lookAt(pointOf(locations[0]), this.getZoom());
      else this.lookAtAll(locations);
    } else if (favLocations?.length) {
      mapProviderService.setLocations(favLocations);
      // All favorites get markers, but the map centers on the first.
      this.lookAt(pointOf(favLocations[0]), this.getZoom());
    } else if (settingsStore.enhancedMapFeatures) {
      this.lookAtKnownPlace();
    } else {
      void this.showFallbackStore();
    }
  }

  /** A store's details open over the page, and give the focus back to its card. */
  override openLocationDrawer(store: Restaurant | null | undefined): void {
    // Sets the drawer's flag in the app's state; the local one below is separate, and
    // `closeDrawer` takes back both.
    super.openLocationDrawer(store);
    this.localAppStateActions.setLocationDrawerReturnFocusLocationId(store?.id ?? null);
    this.localAppStateActions.setLocationDrawerState(true);
    this.selectedLocation = store;
  }

  /** The good news of being in range goes when the store refuses the address after all. */
  override async setupBasket(...delivery: Parameters<CustomFinderPageBase['setupBasket']>): Promise<void> {
    await super.setupBasket(...delivery);
    // Whether the store refused is known only after the attempt, hence the check behind the
    // `await`.
    if (this.finderService.wasRefused) this.userDeliveryAddressfromSearch = null;
  }

  override onSearchChange(text: string): void {
    super.onSearchChange(text);
    this.searchStringLocation = text;
    // The address found before no longer matches an edited text, so it goes at the first
    // keystroke, and also when the box is emptied.
    this.userDeliveryAddressfromSearch = null;
  }

  /** The saved address takes the place of the one picked in the search box. */
  override geocodeDeliveryAddress(address: Address | null | undefined): void {
    // Cleared before the lookup begins, so that the result of the new lookup isn't wiped.
    this.userDeliveryAddressfromSearch = null;
    super.geocodeDeliveryAddress(address);
  }

  setUserAddress(address: FoundPlace | null): void {
    // Errors belong to the address tried before, not to this one.
    this.resetDeliveryErrorFlags();
    this.userDeliveryAddressfromSearch = address;
  }

  async confirmSwitchToDelivery(): Promise<void> {
    const agreed = await this.appStateActions.ask({
      title: 'Change to Delivery',
      description: 'Doing so may change the availability of some items in your order',
      button: 'Yes, Continue',
      subTitle: 'Are You Sure You Want To Switch To Delivery?',
      closeButton: 'No, Nevermind',
      backdropDismiss: true,
      canDismiss: true,
    });
    if (agreed) await this.router.navigateByUrl('/order/actions/delivery');
  }

  nearbySubTabAriaLabel(): string {
    return this.text('Location.finder_subtab_nearby_aria');
  }

  recentsSubTabAriaLabel(): string {
    return this.text('Location.finder_subtab_recents_aria');
  }

  favoritesSubTabAriaLabel(): string {
    return `${this.text('Common.Labels.Favorites')}, ${this.text('Location.finder_subtab_favorites_aria')}`;
  }

  override tabLabel(id: string): string {
    // Any id besides 'nearby' and 'recents' gets the label of the favorites.
    if (id === 'nearby') return this.nearbySubTabAriaLabel();
    return id === 'recents' ? this.recentsSubTabAriaLabel() : this.favoritesSubTabAriaLabel();
  }

  protected override emptySearchBox(): void {
    // The inherited part empties the box itself; what this page remembers of its content has to go
    // along, or the map would still turn to that place.
    super.emptySearchBox();
    this.clearSearchLocationStateForUseMyLocation();
  }

  /** The search box looks up the text of the address itself. */
  protected override async firstSearch(): Promise<void> {
    // With a query in the address, neither the inherited address search nor the search by position
    // runs, so a position can't push the named place aside.
    if (!this.route.snapshot.params['query']) await super.firstSearch();
  }

  /** As near as the map has room for, since the markers of one town would cover each other. */
  private lookAtAll(stores: Restaurant[]): void {
    const center = { lat: this.getLatitudeCenter(), lng: this.getLongitudeCenter() };
    const map = this.shownMap;
    // Leaves room for a marker at both edges: 400 pixels become 320. Without a visible map, or
    // with one under 80 pixels, 1 is used instead of zero or less.
    const [width, height] = [map?.offsetWidth ?? 0, map?.offsetHeight ?? 0].map((size) =>
      Math.max(size - 2 * MARKER, 1),
    );
    const zoom = zoomToShow(stores.map(pointOf), center, width, height);
    // A fitting zoom of 4 becomes 8, 16 becomes 13, and 10 stays. Stores too far apart for 8
    // therefore lie partly outside the view.
    this.lookAt(center, Math.min(Math.max(zoom, TOWNS_ZOOM), STREETS_ZOOM));
  }

  private lookAtKnownPlace(): void {
    const { searchLocation: searched, myLocation, mapProviderService } = this;
    const here = myLocation && { lat: myLocation.coords.latitude, lng: myLocation.coords.longitude };
    // While `countFilter` is set, old markers are removed and the map shows where the guest is,
    // since no store has passed.
    if (here && this.countFilter) {
      mapProviderService.setLocations([]);
      this.lookAt(here, this.getZoom());
    } else if (here && this.useMyLocationInProgress) {
      this.lookAt(here, this.getZoom());
    } else if (searched) {
      const place = { lat: Number(searched.latitude), lng: Number(searched.longitude) };
      this.lookAt(place, this.searchStringLocation ? REGION_ZOOM : this.getZoom());
      // The place is used once. The next call without stores turns to the guest's position, or to
      // the whole country if that isn't known.
      this.searchLocation = null;
    } else if (here) {
      this.lookAt(here, this.getZoom());
    } else {
      this.lookAt(this.mapCenter, COUNTRY_ZOOM);
    }
  }

  private async showFallbackStore(): Promise<void> {
    try {
      const store = await this.appStateActions.getLocation(FALLBACK_STORE, false);
      // Without the store, or after a failure, the map stays as it is; the page works without it.
      if (!store) return;
      this.mapProviderService.setLocations([store]);
      this.lookAt(pointOf(store), this.getZoom());
    } catch (failure) {
      this.loggerService.warn('no store for the empty map', failure);
    }
  }
}
