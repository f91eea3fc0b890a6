/*
 * Carries a finder screen from entry to leaving and keeps its lists, order type and map in step
 * with the app's state. `ngOnInit` begins the first visit through `start`, which follows the state
 * and then sets off a search. Found stores don't come back as a return value but through the
 * state, to `showStores`. Picked places arrive in `selectedLocationResult`, where the order type
 * decides between a list of stores and a delivery. `ionViewWillLeave` ends the visit and replaces
 * `subscriptions`; the next `ionViewDidEnter` starts over on the same component. Work that
 * outlasts its visit or turn must notice this and stop.
 */
import {
  type AfterViewInit,
  Directive,
  Input,
  NgZone,
  type OnDestroy,
  type OnInit,
  type QueryList,
  ViewChild,
  ViewChildren,
  inject,
} from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { Subscription, startWith } from 'rxjs';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { DashboardService } from '../../core/flows/dashboard/dashboard-service';
import type { Address } from '../../core/models/places/address';
import type { Basket } from '../../core/models/basket/basket';
import { MapContainer } from '../../core/models/enumerations';
import type { GeocodeResult } from '../../core/models/places/geocode-result';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { StoreViewedEvent } from '../../core/models/events/store-viewed-event';
import { TabItem } from '../../core/models/screens/tab-item';
import type { User } from '../../core/models/guests/user';
import { SeoService } from '../../core/services/page/seo-service';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { CarouselComponent, type CarouselOptions } from '../../ui/carousel/carousel-component';
import { SlidesController } from '../../ui/carousel/slides-controller';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { browserHasPosition } from './device-position';
import { OrderBeginBase, type OrderType } from './order-begin-base';
import { isHidden, withoutRepeats } from './store-lists';

/**
 * A screen on which a guest chooses a restaurant and begins an order there. It starts when it is created, and again when it is
 * shown after it was left. What the brand's screens have in common on top of this stands in `CustomFinderPageBase`.
 */
@Directive()
export abstract class LocationFinderPageBase extends OrderBeginBase implements OnInit, AfterViewInit, OnDestroy {
  protected readonly route = inject(ActivatedRoute);
  protected readonly ngZone = inject(NgZone);
  protected readonly modalController = inject(ModalController);
  protected readonly dialogOpener = inject(DialogOpener);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly localAppStateActions = inject(LocalAppStateActions);
  protected readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  protected readonly quorvaLocationService = inject(QuorvaLocationService);
  protected readonly dashboardService = inject(DashboardService);
  protected readonly seoService = inject(SeoService);

  /** The order type can be chosen. */
  @Input() showTabs = true;
  @Input() searchInputPlaceholder = 'Search Zip or City, State';
  @Input() name = '';
  @Input() showFilter = true;
  @Input() showSubtabs = true;
  /** The screen stands in a dialog, in which a store is only chosen. */
  @Input() inModalView = false;
  @Input() modalMessage?: string | null;
  /** Only the stores nearby are offered. */
  @Input() shownThroughModal = false;

  /**
   * Missing when the template has no `IonContent`; scrolling is then skipped.
   */
  @ViewChild(IonContent) protected readonly content?: IonContent;
  /** The pull-to-refresh control of the template, if it has one. */
  @ViewChild('refresher') protected readonly refresher?: { complete(): unknown };
  /**
   * The template can create and remove carousels while the screen is open, so `ngAfterViewInit`
   * follows this list instead of reading it once.
   */
  @ViewChildren(CarouselComponent) private readonly carousels!: QueryList<CarouselComponent>;

  currentTab: OrderType = 'carryout';
  /**
   * What the route asked for. It stays while `currentTab` follows the guest.
   */
  startingTab: OrderType = 'carryout';
  currentSubTab = 'nearby';
  /**
   * The order has to match the slides, because `onSubTabChange` and `slideChanged` use a tab's
   * index here as the number of its slide.
   */
  subTabs = this.tabsNamed('Common.Labels.Nearby', 'Common.Labels.Recents', 'Common.Labels.Favorite');
  /** Slides change with the tabs; on phones, `updateSlider` lets signed-in guests drag them. */
  slideOpts: CarouselOptions = { allowTouchMove: false, autoHeight: true };
  carousel?: SlidesController;

  /** What carry-out showed when the guest turned to delivery. */
  previousLocations?: Restaurant[] | null;
  /**
   * Null or undefined means not loaded, unlike an empty list, which says that the guest has none.
   */
  favLocations?: Restaurant[] | null;
  recents: Restaurant[] = [];
  recentOrders?: Order[] | null;
  /** All stores that the lists show, by id. */
  allLocations: Restaurant[] = [];

  addresses: Address[] = [];
  /** Typed without an account. */
  addressesGuest?: Address[] | null;

  basket?: Basket | null;
  activeDrawerLocation?: Restaurant | null;
  locationDrawerIsOpen = false;
  authentication?: User | null;
  greeting = '';

  /** A store is shown in detail. */
  selectedLocationActive = false;
  /** Place in `allLocations` of the store selected last. */
  openSnazzyWindowIndex: number | null = null;

  /**
   * Made by `readRoute`, so it is undefined until the page has been entered.
   */
  searchForm?: FormGroup<{ search: FormControl<string | null> }>;
  routeQueryParameter?: string | null;
  readonly mapboxDesktopContainer = MapContainer.desktop;
  readonly mapboxMobileContainer = MapContainer.mobile;
  readonly mapDropletImageDesktopUrl = settingsStore.mapDropletImageDesktop;
  readonly mapDropletImageMobileUrl = settingsStore.mapDropletImageMobile;

  /** The page has been left, so it starts again when it is shown. */
  pageLoaded = false;
  readonly selectButtonText = 'Continue';
  /**
   * Bound, because it is handed on as a bare function and would otherwise lose `this`.
   */
  readonly selectButtonCallback = this.makeBasketAt.bind(this);
  orderTimePromptId = '';

  /**
   * Number of the latest list of orders. `showRecent` compares it to drop stores that were asked
   * for by an older list.
   */
  private recentTurn = 0;

  /** What screen readers are told of the search for stores. */
  get searchStatus(): string {
    // Loading goes first, so no old count is read out during a search. Afterwards three stores
    // give "Restaurants found: 3" and an empty list gives 0, while delivery and a list not yet
    // loaded give no text.
    if (this.loading) return 'Searching for locations';
    return this.locations && this.currentTab !== 'delivery' ? `Restaurants found: ${this.locations.length}` : '';
  }

  ngOnInit(): void {
    void this.start();
  }

  ngAfterViewInit(): void {
    // `changes` tells only of later changes, so `startWith` takes care of the carousel that is
    // there from the beginning.
    this.carousels.changes.pipe(startWith(null)).subscribe(() => {
      const { first } = this.carousels;
      // Without a carousel the field becomes undefined, and the calls on it elsewhere do nothing.
      this.carousel = first && new SlidesController(first);
      void this.carousel?.update();
    });
  }

  ngOnDestroy(): void {
    if (!this.pageLoaded) this.leave(); // else another page may be searching by now
  }

  ionViewWillEnter(): void {
    this.constructorMethods();
    this.greeting = this.dashboardService.getGreeting();
  }

  ionViewDidEnter(): void {
    // At the first entry `ngOnInit` has started the page already and the flag is still false. It
    // is true only after `ionViewWillLeave`; starting regardless would follow the state twice.
    if (this.pageLoaded) void this.start();
    // From here the page is in use again, so `ngOnDestroy` has to clean up if no leaving comes
    // before it.
    this.pageLoaded = false;
    if (!this.inModalView) void this.content?.scrollToTop();
  }

  ionViewWillLeave(): void {
    this.hideLocationDetail();
    this.resetDeliveryErrorFlags();
    // Ends the subscriptions before the pick is reset below, so this page doesn't react to its own
    // reset.
    this.leave();
    this.pageLoaded = true;
    this.finderService.selectedGeolocationPositionSource.next(null); // the next visit begins without a pick
  }

  addSeoData(): void {
    const { vendorName } = this.environment;
    // Goes by `startingTab`, so the page's title doesn't change when the guest switches tabs.
    const [order, keywords] =
      this.startingTab === 'carryout'
        ? ['Pickup', 'food near me, pickup near me']
        : ['Delivery', 'delivery, food near me, delivery near me'];
    const title = `Order Online for ${order} | ${vendorName}`;
    const description = `Order online for ${order.toLowerCase()} at ${vendorName}`;
    this.seoService.setCustomMetaData({ title, description, keywords }, false);
  }

  onHandoffChange(tab: OrderType): void {
    const before = this.currentTab;
    this.currentTab = tab;
    // Choosing the same tab again must not overwrite `previousLocations` or empty the search box.
    if (tab === before) return;
    if (tab === 'delivery') {
      this.regionOnly = false;
      // Kept for the way back, when `showStoresAfterDelivery` restores it if no address was picked
      // meanwhile.
      this.previousLocations = this.locations;
      this.clearSearchBox();
      this.resetDeliveryErrorFlags();
    } else {
      this.regionOnly = true;
      // Coming from another type than delivery, the list on screen is still the right one and
      // stays.
      if (before === 'delivery') this.showStoresAfterDelivery();
    }
    // Recents and favorites belong to carry-out, so the other types go back to the first list.
    if (tab !== 'carryout') this.onSubTabChange('nearby');
    if (this.authentication) this.updateSlider(tab === 'carryout');
  }

  /** The carousel tells of dragged slides from outside Angular. */
  onSubTabChange(id: string): void {
    this.ngZone.run(() => {
      // Set before the slide moves. When the carousel then reports the move, `slideChanged` finds
      // the same id and doesn't call back here.
      this.currentSubTab = id;
      void this.carousel?.slideTo(this.subTabs.findIndex((tab) => tab.id === id));
    });
  }

  async slideChanged(): Promise<void> {
    // Without a carousel the first tab counts as the active one.
    const tab = this.subTabs[(await this.carousel?.getActiveIndex()) ?? 0];
    if (tab && tab.id !== this.currentSubTab) this.onSubTabChange(tab.id);
  }

  /** Whether a guest with a phone may drag the slides. */
  updateSlider(enabled: boolean): void {
    if (!this.platform.is('mobileweb') && !this.platform.is('hybrid')) return;
    // A new object rather than a changed property, since Angular notices a changed input by its
    // reference.
    this.slideOpts = { ...this.slideOpts, allowTouchMove: enabled };
    // The carousel itself is locked or freed 300 ms later, after the new options have been set.
    this.later(300, () => {
      void this.carousel?.lockSwipes(!enabled);
      if (enabled) void this.carousel?.update();
    });
  }

  /** A place was picked in the search box: the stores near it, or a delivery to it. */
  async selectedLocationResult(result: GeocodeResult | null | undefined): Promise<void> {
    // The followed source also sends null, when a pick is reset; that is no search.
    if (!result) return;
    // The pick is used up from here on. Left in the service, it would start a second order or
    // search on the next screen that follows it.
    this.finderService.takePick();
    this.resetDeliveryErrorFlags();
    if (this.currentTab === 'carryout' || this.currentTab === 'waitlist') {
      this.onSubTabChange('nearby');
      // The stores aren't returned here. They arrive through the state's `searchLocations`, which
      // `followState` hands to `showStores`.
      await this.search(() => this.appStateActions.setSearchLocation(result));
    } else if (this.currentTab !== 'delivery') {
      await this.beginSearchByAddress(result.address ?? '');
    } else if (result.parsedAddress?.isComplete()) {
      // Only a complete address may begin a basket. A street without a house number, say, ends in
      // the error flag below, and no store is asked.
      await this.setupBasket(result, this.modeSelectionComponentOverride, this.confirmationModalOverride);
    } else {
      this.errorIncompleteDeliveryAddress = true;
    }
  }

  resetDeliveryErrorFlags(): void {
    this.errorIncompleteDeliveryAddress = false;
    this.errorCannotDeliverToThatAddress = false;
  }

  selectLocation(store: Restaurant | null | undefined): void {
    this.selectedLocation = store;
    // Clearing the selection ends here, so no view is reported for it and the map stays where it
    // is.
    if (!store) return;
    this.eventStateActions.storeViewed(new StoreViewedEvent({ location: store }));
    // In a dialog a store is only chosen, so the details don't open and the page doesn't scroll.
    if (!this.inModalView) {
      this.selectedLocationActive = true;
      this.bringElementIntoView(store.getGenericID());
    }
    this.mapCenter = this.getLocationPosition(store);
    this.mapZoom = this.oneLocationZoom;
    // Found by id, as the same store can be present as different objects. It is -1 when the store
    // isn't in the list.
    this.openSnazzyWindowIndex = this.allLocations.findIndex(({ id }) => id === store.id);
  }

  openLocationDrawer(store: Restaurant | null | undefined): void {
    this.appStateActions.toggleLocationDrawer(true);
    this.activeDrawerLocation = store;
  }

  hideLocationDetail(): void {
    this.selectedLocationActive = false;
  }

  /** Hands the store to whoever opened this dialog. */
  useThisLocation(store: Restaurant): void {
    this.activeDrawerLocation = store;
    this.selectedLocation = store;
    this.modalController.dismiss(store).catch(() => false); // the guest has closed it already
  }

  setHeartForFavorite(store: Restaurant | null | undefined): boolean {
    return this.dashboardService.setHeartForFavoriteLocation(store, this.favLocations);
  }

  canEditFavorite(store: Restaurant | null | undefined): boolean {
    return this.dashboardService.canEditFavoriteLocation(store, this.favLocations);
  }

  isAFavLocation(store: Restaurant): Restaurant | undefined {
    // Compared by id, because favorites and search results are loaded separately.
    return this.favLocations?.find(({ id }) => id === store.id);
  }

  selectedLocationCanAcceptOrders(): boolean {
    // A message about availability blocks ordering whatever it says, even at a store that supports
    // online orders.
    return !!this.selectedLocation?.supportsonlineordering && !this.selectedLocation.availabilitymessage;
  }

  bringElementIntoView(id = 'tabList', noOffset = false): void {
    if (this.content) this.utilService.scrollElementIntoView(this.content, id, 'locationFinderPage', noOffset);
  }

  doRefresh(): void {
    // Only the greeting is renewed; the lists stay as they are, and the control is told at once
    // that the refresh is over.
    this.greeting = this.dashboardService.getGreeting();
    this.refresher?.complete();
  }

  setSelectedSavedAddress(address: Address | null | undefined): void {
    this.addressToDeliverTo = address;
  }

  /** The search box looks the address up; the place it finds counts as picked. */
  geocodeDeliveryAddress(address: Address | null | undefined): void {
    if (this.awaitsOrder || (this.searchBox?.lookUp && address === this.addressToDeliverTo)) return; // pressed twice
    // Kept beside the search term, because a lookup by text finds the place but not details such
    // as 'Apt 4', which the delivery still needs.
    this.addressToDeliverTo = address;
    // Drops a half-typed search first, so that its suggestions can't come between. Without an
    // address the term below becomes an empty text.
    this.searchBox?.empty();
    this.searchTerm = address?.toGeocodeQuery() ?? '';
  }

  /** Reads what belongs to the signed-in guest. */
  loginReady(): void {
    // A dialog reads nothing of the account, and `loggedIn` stays false in it.
    if (this.inModalView) return;
    this.loggedIn = true;
    // The results arrive through the subscriptions of `followState`. `allSettled` lets each
    // request fail alone, without an unhandled rejection.
    void Promise.allSettled([
      this.appStateActions.getUserFavoriteLocations(),
      this.appStateActions.getUserAddresses(),
      this.appStateActions.getRecentOrders(),
    ]); // the finder serves without them
  }

  updateAllLocations(): void {
    // Copied into a new array, since `sort` changes its array in place and would disturb the order
    // by distance in the lists.
    const all = [...(this.locations ?? []), ...this.recents, ...(this.favLocations ?? [])];
    // Nearby stores 7 and 3, recent store 3 and favorite 9 are sorted to 3, 3, 7, 9, and the
    // repeated 3 is then dropped.
    this.allLocations = withoutRepeats(all.sort(this.locationCompareById));
  }

  locationCompareById(a: Restaurant, b: Restaurant): number {
    // Compared as numbers: as texts, 10 would come before 9.
    return Number(a.id) - Number(b.id);
  }

  /** Reads what the page's address asks for. */
  protected constructorMethods(): void {
    if (!this.inModalView) {
      this.seoService.addSeoData(this.route);
      this.follow(this.route.params, ({ product }) => {
        if (product) this.openProduct(product);
      });
    }
    this.routeQueryParameter = this.route.snapshot.params['query'];
    // Has to come before `addSeoData`, which words its texts by the `startingTab` that is set
    // here.
    this.readRoute(this.routeQueryParameter);
    this.addSeoData();
  }

  protected readRoute(query?: string | null): void {
    const { actions, action } = this.route.snapshot.params;
    // Either parameter may name the order type; with neither, the page opens for carry-out.
    const orderType = actions ?? action ?? 'carryout';
    this.searchTerm = query ?? '';
    this.searchForm = new FormGroup({ search: new FormControl(query ?? null, Validators.required) });
    // Only ever turns the flag on. The full answer comes from `canUseMyLocation` once the platform
    // is ready.
    if (!this.isInShell && browserHasPosition()) this.useMyLocationIsSupported = true;
    // 'pickup' is another word for carry-out in addresses. It gives `startingTab` 'carryout' and
    // `regionOnly` true, while 'delivery' gives false.
    this.startingTab = orderType === 'pickup' ? 'carryout' : orderType;
    this.regionOnly = this.startingTab !== 'delivery';
    this.currentTab = this.startingTab;
  }

  /** The stores around the guest, unless the address of the page names a place. */
  protected async firstSearch(): Promise<void> {
    // A place in the address goes first. Otherwise the position is asked for only where setting
    // and surroundings agree: a mobile build inside the shell, or a website in a browser.
    const query = this.routeQueryParameter;
    if (query) await this.beginSearchByAddress(query);
    else if (this.useMyLocationIsSupported && this.isInShell === !!settingsStore.isMobileApp)
      await this.useMyLocation();
  }

  /** The stores of a search as this screen lists them. */
  protected listStores(found: Restaurant[]): Restaurant[] {
    return this.byDistance(this.withoutHidden(withoutRepeats(found)));
  }

  /** By the restaurant's staff. */
  protected isHidden(store: Restaurant): boolean {
    // Reads the list of hidden stores at the time of the call, so it needn't be kept here;
    // `dropHiddenStores` deals with stores already shown.
    return isHidden(store, this.localAppStateSelectors.snapshot.hiddenFavLocationExrefList);
  }

  protected withoutHidden(stores: Restaurant[]): Restaurant[] {
    return stores.filter((store) => !this.isHidden(store));
  }

  /** The list of hidden stores may arrive after those of a search. */
  protected dropHiddenStores(): void {
    // The list saved for the way back from delivery is filtered as well, or a hidden store would
    // return with it. A list that isn't there stays so.
    this.previousLocations &&= this.withoutHidden(this.previousLocations);
    const shown = this.withoutHidden(this.locations ?? []);
    // Goes on only if a store was dropped, since `setLocations` also moves the map. With five
    // stores and none of them hidden, the guest's view isn't disturbed.
    if (this.locations && shown.length < this.locations.length) this.setLocations(shown);
  }

  /** Cards open the drawer by one flag, the map by another. */
  protected closeDrawer(): void {
    this.localAppStateActions.setLocationDrawerState(false);
    this.appStateActions.toggleLocationDrawer(false);
  }

  protected tabsNamed(nearby: string, recents: string, favorites: string): TabItem[] {
    return [
      new TabItem('nearby', this.text(nearby), true),
      new TabItem('recents', this.text(recents), false),
      new TabItem('favorites', this.text(favorites), false),
    ];
  }

  private async start(): Promise<void> {
    // `leave` closes this object and puts another in its place, so only the one held here tells
    // whether the visit has ended during an `await`.
    const visit = this.subscriptions;
    await this.platform.ready();
    this.useMyLocationIsSupported = await this.canUseMyLocation();
    if (visit.closed) return; // the guest has gone on
    if (this.shownThroughModal) this.subTabs = this.subTabs.filter(({ id }) => id === 'nearby');
    // Comes before the first search, so that its stores find someone listening.
    this.followState();
    // Not awaited: the map can be made ready while the search is still running.
    void this.firstSearch();
    // Another page may have borrowed the map since.
    if (this.mapEnabled && (await this.mapProviderService.initMap(this.inModalView)) && !visit.closed) this.focusMap();
  }

  private async canUseMyLocation(): Promise<boolean> {
    // On the web this only asks whether the browser has the feature; the guest isn't prompted yet.
    if (!settingsStore.isMobileApp) return browserHasPosition();
    // A mobile build opened in a plain browser keeps what `readRoute` found out.
    if (!this.isInShell) return this.useMyLocationIsSupported;
    // A failure counts as a refusal, so the page still starts and guests can search by text.
    try {
      return await this.nativeShellService.requestLocationPermission(false, true);
    } catch (failure) {
      this.loggerService.error('no permission read', failure);
      return false;
    }
  }

  private followState(): void {
    const state = this.appStateSelectors;
    this.follow(this.finderService.position, (position) => (this.myLocation = position));
    this.follow(state.activeDrawerLocation, (store) => (this.activeDrawerLocation = store));
    this.follow(state.locationDrawerIsOpen, (open) => (this.locationDrawerIsOpen = !!open));
    this.follow(state.basket, (basket) => (this.basket = basket));
    this.follow(state.selectedLocation, (store) => {
      this.selectedLocation = store;
      // A newly selected store closes the drawer, which may still show the one before.
      if (this.locationDrawerIsOpen) this.appStateActions.toggleLocationDrawer(false);
    });
    this.follow(this.finderService.selectedGeolocationPosition, (place) => void this.selectedLocationResult(place));
    this.follow(state.searchLocations, (stores) => this.showStores(stores));
    this.follow(this.localAppStateSelectors.hiddenFavLocationExrefList, () => this.dropHiddenStores());
    this.follow(this.finderService.pickupChosen, () => this.switchToPickup());
    // After a search in the map's area, the address in the box no longer describes the list. For
    // delivery it stays, being the place to deliver to.
    this.follow(this.mapProviderService.areaSearched, () => {
      if (this.searchBox?.selected && this.currentTab !== 'delivery') this.emptySearchBox();
    });
    this.follow(state.favoriteLocations, (stores) => {
      // A missing list is passed on unsorted, so that it remains distinct from an empty one.
      this.favLocations = stores && this.byDistance(stores);
      this.updateAllLocations();
    });
    this.follow(state.authentication, (user) => this.followGuest(user));
    this.follow(state.addresses, (list) => (this.addresses = this.dashboardService.filterDuplicateAddresses(list)));
    this.follow(state.recent, (orders) => void this.showRecent(orders));
  }

  /** Those near the address in the search box; without one, what was there before. */
  private showStoresAfterDelivery(): void {
    const { searchBox } = this;
    if (searchBox?.selected) {
      // The stores from before belong to another place and are cleared until the new search
      // answers.
      this.locations = null;
      searchBox.currentTab = this.currentTab; // it reports the search with its order type
      // Selecting the same address again sends it down the usual path of a pick, now as carry-out:
      // the guest sees the stores near it, not a delivery.
      searchBox.selectItem(searchBox.selected);
    } else {
      this.emptySearchBox();
      // If nothing was saved, for instance because the page opened with delivery, the present list
      // stays.
      this.locations = this.previousLocations ?? this.locations;
    }
  }

  /** None says that a page was left, not that a search found nothing. */
  private showStores(stores: Restaurant[] | null | undefined): void {
    if (!stores) return;
    this.useMyLocationErrorMessage = '';
    // An empty list is a result too: it replaces the old stores and ends the loading.
    this.setLocations(this.listStores(stores));
    this.setLoading(false);
  }

  private setLocations(stores: Restaurant[]): void {
    this.locations = stores;
    // Derived together with `locations`, so that both lists speak of the same search.
    this.locationsThatCanDeliver = this.locations.filter((store) => store.canDeliver());
    this.updateAllLocations();
    // The map follows 200 ms later, and only if there is one.
    if (this.mapEnabled) this.later(200, () => this.focusMap());
  }

  private followGuest(user: User | null | undefined): void {
    this.authentication = user;
    // In a dialog a signed-in guest is treated like one without an account, so nobody is sent to
    // the dashboard from there.
    if (user && !this.inModalView) {
      this.updateSlider(this.currentTab === 'carryout');
      // The guest is sent away from this page, so nothing is loaded for it.
      if (settingsStore.loginRedirectToDashboard && !user.dashboardseen) {
        void this.router.navigateByUrl('/order/dashboard');
      } else {
        this.loginReady();
      }
    } else {
      this.loggedIn = false;
      this.onSubTabChange('nearby');
      this.updateSlider(false);
      // Read once from the state as it is now; later changes to these addresses aren't followed
      // here.
      this.addressesGuest = this.appStateSelectors.snapshot.addressesGuest;
    }
  }

  /** The stores of the guest's last orders arrive one by one. */
  private async showRecent(orders: Order[] | null | undefined): Promise<void> {
    // Makes the answers still under way outdated: if a new list raises the turn to 2, a store
    // asked for in turn 1 no longer gets into `recents`.
    const turn = ++this.recentTurn;
    this.recentOrders = orders;
    // Without orders the stores shown so far are kept, as `recents` is emptied only below.
    if (!orders) return;
    this.recents = [];
    const add = async (id: number | string): Promise<void> => {
      const store = await this.quorvaLocationService.location(id);
      if (!store || turn !== this.recentTurn) return;
      this.recents = this.byDistance(withoutRepeats([...this.recents, store].sort(this.locationCompareById)));
      this.updateAllLocations();
    };
    // Each store is loaded once, and orders without a store are skipped: vendor ids 5, none, 5 and
    // 8 make two requests.
    const ids = new Set(orders.flatMap(({ vendorid }) => vendorid ?? []));
    // One failed store is logged and leaves the others in the list.
    for (const answer of await Promise.allSettled([...ids].map(add))) {
      if (answer.status === 'rejected') this.loggerService.warn('a recent store is missing', answer.reason);
    }
  }

  private openProduct(slug: string): void {
    this.product = slug;
    const store = this.appStateSelectors.snapshot.basket?.restaurant;
    // Without a basket at a store whose menu is loaded, the product is only remembered.
    if (!store?.menu) return;
    const place = this.finderService.productService.findBySlug(slug, store.menu);
    const path = [place?.category, place?.product].filter(Boolean); // the menu itself, where the store doesn't sell it
    void this.router.navigate(['/location', store.slug, 'menu', ...path]);
  }

  /** Gives up what the state holds for this page. */
  private leave(): void {
    this.subscriptions.unsubscribe();
    // A closed `Subscription` ends whatever is added to it at once, so the next visit needs a new
    // one. The old one closes first, so the clearing below doesn't reach this page.
    this.subscriptions = new Subscription();
    this.closeDrawer();
    this.appStateActions.setMap(null);
    this.appStateActions.clearLocations();
    // No search of this visit counts as the newest any more, whatever is still under way.
    this.newestSearch = undefined;
    this.clearSearchBox();
    this.mapExpanded = false;
  }
}
