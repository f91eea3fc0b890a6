import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, Subject, filter, firstValueFrom } from 'rxjs';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { leaveToOrderAt } from '../../core/flows/leave-for-store';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { Address } from '../../core/models/places/address';
import type { Basket } from '../../core/models/basket/basket';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { GeocodeResult } from '../../core/models/places/geocode-result';
import { linesKnown } from '../../core/models/basket/lines-known';
import type { Menu } from '../../core/models/menu/menu';
import type { ModalOptions } from '../../core/models/screens/modal-options';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { GlobalService } from '../../core/services/global-service';
import { ProductService } from '../../core/services/product-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { BagKept } from '../../core/state/actions/basket/bag-kept';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { GuestError, failureKind, failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { OffsetDate } from '../../core/util/time/offset-date';
import { AvailabilityService } from '../../product/availability/availability-service';
import { ALERT_MODAL_ID } from '../../ui/alert/alert-modal-base';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import type { DevicePosition } from '../finder/device-position';
import type { Place } from '../finder/store-lists';
import { radians } from '../map/map-geometry';
import { byDistance, milesBetween, storesNear } from './distances';
import { ItemAvailabilityConfirmationComponent } from './item-availability-confirmation-component';
import { asTimeWanted, nextOrderTime } from './next-order-time';
import type { OrderAttempt, OrderSetupDialog } from './order-attempt';

/** What a delivery to a place can begin with. */
export interface DeliverySetup {
  /** Those that may deliver there, the nearest first; maybe none. */
  locations: Restaurant[];
  address: Address;
}

/**
 * Turns the store that a guest picked, or their delivery address, into the store of their order: begins the basket there or
 * moves it, one store after the other, and settles what stands in the way. The brand says what follows once it has begun.
 *
 * The finder's pages and its search box also hand each other the guest's position and the place searched for through here.
 */
export abstract class FinderServiceBase {
  readonly productService = inject(ProductService);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly router = inject(Router);
  protected readonly modalController = inject(ModalController);
  protected readonly dialogOpener = inject(DialogOpener);
  protected readonly translateService = inject(TranslateService);
  protected readonly loggerService = inject(LoggerService).for('FinderService');
  private readonly availabilityService = inject(AvailabilityService);
  private readonly globalService = inject(GlobalService);
  private readonly nativeShellService = inject(NativeShellService);
  private readonly quorvaLocationService = inject(QuorvaLocationService);

  /** An attempt to begin an order is under way. */
  readonly isLoading = new BehaviorSubject(false);
  readonly loading = this.isLoading.asObservable();
  readonly positionSource = new BehaviorSubject<DevicePosition | null>(null);
  readonly position = this.positionSource.asObservable();
  /** The place picked in a search, until a screen has taken it. */
  readonly selectedGeolocationPositionSource = new BehaviorSubject<GeocodeResult | null>(null);
  readonly selectedGeolocationPosition = this.selectedGeolocationPositionSource.asObservable();
  /** How many picks the screens have taken. */
  picksTaken = 0;
  /** Told that a delivery won't do, the guest wants to pick the order up. */
  readonly pickupChosen = new Subject<void>();
  /** The last attempt ended with a store's no, which the guest was told. */
  wasRefused = false;
  /** The last attempt found no store for the address. */
  errorCannotDeliverToThatAddress = false;
  /** Stores that failed in the present attempt. */
  failCount = 0;

  /** Leads the guest on when their basket has begun at a store. */
  abstract handleBeginOrderSuccess(
    store: Restaurant,
    productSlug?: string | null,
    modeSelectionComponent?: OrderSetupDialog,
    modalOptions?: ModalOptions | null,
  ): Promise<void>;

  /** Opens the order-setup dialog, then the menu. Rejects with false when the guest closes the dialog. */
  abstract showMode(
    store: Restaurant,
    modeSelectionComponent?: OrderSetupDialog,
    modalOptions?: ModalOptions | null,
  ): Promise<boolean>;

  /** Tells that no store delivers to the address: true for another address, false for pickup; rejects without an answer. */
  abstract alertDeliveryUnavailable(): Promise<boolean>;

  /** For the screen that acts on a pick: left standing, it would begin a delivery on the next one that opens. */
  takePick(): void {
    this.picksTaken++;
    this.selectedGeolocationPositionSource.next(null);
  }

  // --- Distances ---

  /** In miles. */
  findDistance(a: Place, b: Place): number {
    return milesBetween(a, b);
  }

  calcRadius(degrees: number): number {
    return radians(degrees);
  }

  findNearByLocations(place: Place, stores: Restaurant[]): Restaurant[] {
    return storesNear(place, stores);
  }

  /** Those of the stores that are near an address; all of them when no geocoder knows it. */
  async getGeoCode(address: Address, stores: Restaurant[]): Promise<Restaurant[]> {
    if (address.geocode) return storesNear(address.geocode, stores);
    const { streetaddress, city, state, zipcode } = address;
    const [place] = await this.quorvaLocationService.geocodeSearch([streetaddress, city, state, zipcode].join(', '));
    return place ? storesNear(place, stores) : stores;
  }

  /** To sort stores with. */
  distanceBetweenLocations(a: Restaurant, b: Restaurant): number {
    return byDistance(a, b);
  }

  // --- Beginning an order ---

  /** The stores that may deliver to a place, and its address, which is kept for a guest without account. */
  async setupBasket(place: GeocodeResult, loggedIn: boolean): Promise<DeliverySetup> {
    const found = await this.quorvaLocationService.search(place.latitude!, place.longitude!); // nothing when none is near
    const locations = (found ?? [])
      .filter((store) => store.isavailable && store.canDeliver())
      .sort(byDistance)
      .slice(0, settingsStore.limitDispatchAttemptStores || undefined);
    const { subpremise, street, city, state, statename, postal } = place.parsedAddress ?? {};
    const address = new Address({
      geocode: place,
      streetaddress: street,
      city,
      state,
      statename,
      zipcode: postal,
      building: /^\d+$/.test(subpremise ?? '') ? `#${subpremise}` : subpremise,
    });
    if (!loggedIn) this.appStateActions.addGuestAddress(address);
    return { locations, address };
  }

  /**
   * Begins the guest's order at the first of the stores that takes it, and leads them on from there. Resolves when the attempt
   * is over, even if a failure was shown; rejects with a list of one code when no store delivers to the address.
   */
  async basketAttempt(
    stores: Restaurant[],
    address?: Address | null,
    handoffMode?: string | null,
    productSlug?: string | null,
    modeSelectionComponent?: OrderSetupDialog,
    unavailableItemsComponent?: OrderAttempt['unavailableItemsComponent'],
    modalOptions?: ModalOptions | null,
    _routeCommands?: unknown,
  ): Promise<void> {
    this.errorCannotDeliverToThatAddress = false;
    this.wasRefused = false;
    this.failCount = 0;
    this.setLoading(true);
    const finished = firstValueFrom(this.loading.pipe(filter((loading) => !loading)));
    const dialogs = { modeSelectionComponent, unavailableItemsComponent, modalOptions };
    this._basketAttempt({ stores, address, handoffMode, productSlug, ...dialogs }).catch((failure: unknown) => {
      this.setLoading(false);
      this.handleBasketAttemptError(failure);
    });
    await finished;
    if (this.errorCannotDeliverToThatAddress) return Promise.reject(['errorCannotDeliverToThatAddress']);
  }

  setLoading(loading: boolean): void {
    this.isLoading.next(loading);
  }

  /** Tries the first of the stores, and the others after it. */
  async _basketAttempt(attempt: OrderAttempt): Promise<void> {
    const [store, ...others] = attempt.stores;
    if (!store) {
      this.endWithoutStore(attempt);
      return;
    }
    const leaving = leaveToOrderAt(store, this.nativeShellService);
    if (leaving) {
      await leaving;
      this.setLoading(false);
      return;
    }
    // The basket stays: it may still be ordered where it is.
    if (!store.supportsonlineordering && !settingsStore.isKiosk) {
      await this._basketAttempt({ ...attempt, stores: others });
      return;
    }

    let lines: BasketProduct[];
    try {
      if (this.basket && !linesKnown(this.basket)) {
        await this.appStateActions.getBasket(true);
        await this.appStateActions.leftBehindRead(); // it may turn out to be elsewhere
      }
      if (this.staysBehind(store)) {
        lines = []; // the guest is asked about the whole basket, once the store has agreed to the order
      } else if (this.basket && !this.availabilityService.validateTimeIsFuture(this.basket)) {
        await this.setAsap(store, attempt);
        return;
      } else {
        const unavailable = await this.availabilityService.checkForUnavailableProducts(store);
        lines = unavailable.filter((line) => !attempt.givenUp?.some(({ id }) => id === line.id));
      }
      if (!lines.length) await this.beginAt(store, attempt);
    } catch (failure) {
      if (failure instanceof BagKept) this.setLoading(false);
      else await this.tryOthers(others, { ...attempt, givenUp: [] }, failure); // the next store may sell them
      return;
    }
    // Once the order has begun here, no failure takes it to another store.
    if (lines.length) await this.openConfirmationModal(lines, store, attempt);
    else await this.leadOn(store, attempt);
  }

  /** Asks the guest whether to go on at a store without the lines that it can't sell. */
  async openConfirmationModal(lines: BasketProduct[], store: Restaurant, attempt: OrderAttempt): Promise<void> {
    const { modalOptions } = attempt;
    const { data: goesOn } = await this.dialogOpener.open(
      {
        component: attempt.unavailableItemsComponent ?? ItemAvailabilityConfirmationComponent,
        componentProps: { invalids: lines },
        id: 'ItemAvailConf',
        cssClass: 'auto-height',
      },
      modalOptions,
    );
    if (!goesOn) {
      this.setLoading(false);
      return;
    }
    const agreed = { ...attempt, givenUp: [...(attempt.givenUp ?? []), ...lines] }; // they stay until the store takes the order
    if (this.availabilityService.checkStoreIsOpen(store)) await this._basketAttempt(agreed);
    else if (store.isOpen) await this.setAsap(store, agreed);
    else if (takesAdvanceOrders(store)) await this.setTimeWanted(store, agreed);
    else await this.wipeBasketAndStartOver();
  }

  /** Has the basket ready as soon as possible, then goes on at the store alone. */
  async setAsap(store: Restaurant, attempt: OrderAttempt): Promise<void> {
    try {
      await this.appStateActions.setAsap();
    } catch {
      // The store takes no order now; the facade has recorded it.
      if (takesAdvanceOrders(store)) await this.setTimeWanted(store, attempt);
      else await this.wipeBasketAndStartOver();
      return;
    }
    await this._basketAttempt({ ...attempt, stores: [store] });
  }

  /** Has the basket ready at the next time that the store offers, then goes on at the store alone. */
  async setTimeWanted(store: Restaurant, attempt: OrderAttempt): Promise<void> {
    const offset = store.utcoffset ?? 0;
    const now = OffsetDate.at(Date.now(), offset);
    const earliest = OffsetDate.from(this.basket?.earliestreadytime, offset) ?? now;
    const time = nextOrderTime(earliest, now, store.getHoursForToday());
    try {
      if (!time) throw new GuestError('The store has no hours today');
      await this.appStateActions.setTimeWanted(asTimeWanted(time));
    } catch (failure) {
      this.loggerService.warn('no later time', failure);
      await this.wipeBasketAndStartOver();
      return;
    }
    await this._basketAttempt({ ...attempt, stores: [store] });
  }

  /** Shows what the server said. */
  handleBasketAttemptError(failure: unknown): void {
    const { message, error } = (failure ?? {}) as { message?: unknown; error?: unknown };
    if (message || error) void this.tell(failureMessage(failure));
  }

  /** For a basket that the store takes at no time; a filled one goes only when the guest agrees. */
  async wipeBasketAndStartOver(): Promise<void> {
    const isEmpty = this.basket?.isEmpty() ?? true;
    if (isEmpty) await this.tell(this.text('Error.something_wrong_transferring_basket'));
    if (isEmpty || (await this.appStateActions.mayReplaceBasket('nothing'))) this.appStateActions.clearBasket();
    this.setLoading(false);
  }

  /** For a store that is closed all day: true when the guest looks at its menu, false when they plan a later order. */
  async openStoreClosedModal(
    store: Restaurant,
    productSlug?: string | null,
    modeSelectionComponent?: OrderSetupDialog,
    modalOptions?: ModalOptions | null,
  ): Promise<boolean> {
    const browses = await this.appStateActions.ask({
      title: this.text('Error.something_wrong'),
      description: this.text('Error.location_is_closed_you_can_browse_menu'),
      button: this.text('Common.Labels.browse_the_menu'),
      closeButton: takesAdvanceOrders(store) ? this.text('Common.Labels.place_future_day_order') : undefined,
    });
    try {
      if (browses) await this.setLocation(store, productSlug);
      else await this.showMode(store, modeSelectionComponent, modalOptions);
    } catch (failure) {
      this.handleBasketAttemptError(failure); // a dialog that was only closed has nothing to say
    }
    this.setLoading(false);
    return browses;
  }

  // --- Ways to the menu ---

  /** Selects a store and opens its menu; a product or category that the guest came from opens from there. */
  async setLocation(store: Restaurant, productSlug?: string | null): Promise<void> {
    await this.appStateActions.setLocation(store);
    const menu = this.appStateSelectors.snapshot.selectedMenu;
    this.globalService.setRedirect(this.appStateActions, this.productService, productSlug, menu);
    if (settingsStore.redirectToFirstCategory && store.menu?.categories.length) {
      await this.redirectToFirstCategory(store, store.menu);
    } else {
      await this.redirectToMenu(store);
    }
  }

  redirectToMenu(store: Restaurant): Promise<boolean> {
    return this.router.navigate(['/location', store.slug, 'menu']);
  }

  redirectToFirstCategory(store: Restaurant, menu: Menu): Promise<boolean> {
    return this.router.navigate(['/location', store.slug, 'menu', menu.categories[0].slug]);
  }

  protected get basket(): Basket | null | undefined {
    return this.appStateSelectors.snapshot.basket;
  }

  protected text(key: string): string {
    return this.translateService.instant(key);
  }

  /** Closes the dialog from which the order began, but no alert: it may name products that the move has left behind. */
  protected async closeTopModal(): Promise<void> {
    const modal = await this.modalController.getTop();
    if (modal && modal.id !== ALERT_MODAL_ID) await modal.dismiss().catch(() => false); // it is closing already
  }

  /** Some stores take over no basket from another store: the order begins anew there. */
  private staysBehind({ id, supportsbaskettransfers }: Restaurant): boolean {
    const { basket } = this;
    return supportsbaskettransfers === false && !!basket && basket.vendorid !== id;
  }

  private async beginAt(store: Restaurant, attempt: OrderAttempt): Promise<void> {
    const { address, handoffMode, productSlug, givenUp = [] } = attempt;
    await this.globalService.beginOrderAt(
      this.router,
      this.appStateActions,
      this.appStateSelectors,
      this.productService,
      store,
      address && deliveryTo(address),
      this.basket,
      productSlug,
      settingsStore.isKiosk ? null : handoffMode,
      givenUp,
    );
    // A move has taken them out already; a basket that stays at its store still holds them.
    await this.availabilityService.removeItems(
      givenUp.filter(({ id }) => this.basket?.products.some((line) => line.id === id)),
    );
    if (handoffMode && this.basket?.deliverymode !== handoffMode && !settingsStore.isKiosk) {
      await this.appStateActions.setDeliveryMode(handoffMode);
    }
  }

  private async leadOn(store: Restaurant, attempt: OrderAttempt): Promise<void> {
    const { productSlug, modeSelectionComponent, modalOptions } = attempt;
    if (!settingsStore.isKiosk) {
      await this.handleBeginOrderSuccess(store, productSlug, modeSelectionComponent, modalOptions);
      return;
    }
    await this.redirectToMenu(store);
    this.setLoading(false);
  }

  private async tryOthers(stores: Restaurant[], attempt: OrderAttempt, failure: unknown): Promise<void> {
    const mayTry = this.failCount < (settingsStore.limitDispatchAttemptStores ?? 0) && this.failCount <= stores.length;
    if (mayTry && stores.length) {
      this.failCount++;
      await this._basketAttempt({ ...attempt, stores });
      return;
    }
    this.failCount = 0;
    this.wasRefused = failureKind(failure) === 'refusal';
    this.setLoading(false);
    this.handleBasketAttemptError(failure);
  }

  private endWithoutStore({ address }: OrderAttempt): void {
    if (address) {
      this.errorCannotDeliverToThatAddress = true;
      if (settingsStore.displayDeliveryUnavailableModal) {
        this.alertDeliveryUnavailable().catch(() => undefined); // the page that asked shows its own error too
      }
    }
    this.setLoading(false);
  }

  private tell(description: string): Promise<boolean> {
    const title = this.text('Error.something_wrong');
    return this.appStateActions.ask({ title, description, button: this.text('Common.Labels.Okay') });
  }
}

function takesAdvanceOrders(store: Restaurant): boolean {
  return store.supportedtimemodes?.includes('advance');
}

/** The ordering service takes no blanks in a zip code. */
function deliveryTo(address: Address) {
  return new Address({ ...address, zipcode: address.zipcode?.replace(/\s/g, '') }).toDeliveryAddress();
}
