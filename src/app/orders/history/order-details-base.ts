/*
 * Loads one placed order, or the store of a favourite, and carries out what the guest does with
 * it. ngOnInit subscribes to the guest, the recent orders and the favourites, then starts
 * doRefresh, once in a modal or for each id that the address brings. From there findOrderById
 * fetches the order and loadStore its store and menu, and hasMovedOn drops results that come too
 * late. Reordering, cancelling and modifying leave their promise in `orderBusy`, the same field
 * that loading uses.
 */
import { Directive, Input, type OnDestroy, type OnInit, ViewChild, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { NoticeService } from '../../core/flows/notice-service';
import { OrderService } from '../../core/flows/orders/order-service';
import type { DeliveryStatus } from '../../core/models/orders/delivery-status';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import type { Menu } from '../../core/models/menu/menu';
import { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { GlobalService } from '../../core/services/global-service';
import { SeoService } from '../../core/services/page/seo-service';
import { environment } from '../../core/settings/environment';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { LocationService } from '../../location/location-service';

const BAG = '/order/my-bag';

/** One placed order in full, or the store of a favourite one, as a page of its own or in a modal. */
@Directive()
export abstract class OrderDetailsBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly globalService = inject(GlobalService);
  protected readonly locationService = inject(LocationService);
  protected readonly modalController = inject(ModalController);
  protected readonly noticeService = inject(NoticeService);
  protected readonly oloOrderingService = inject(OloOrderingService);
  protected readonly orderService = inject(OrderService);
  protected readonly quorvaLocationService = inject(QuorvaLocationService);
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly seoService = inject(SeoService);
  protected readonly translateService = inject(TranslateService);
  protected readonly loggerService = inject(LoggerService).for('OrderDetailsBase');
  protected readonly environment = environment;

  /** Of the order, or of the favourite. */
  @Input() id?: string;
  @Input() isModalView = false;
  /** Without one, the address tells. */
  @Input() orderType?: 'recent' | 'favorite';

  /**
   * Undefined unless the subclass's template has an element marked `refresher`.
   */
  @ViewChild('refresher') protected readonly refresher?: { complete(): unknown };

  order: Order | null = null;
  orders: Order[] = [];
  favOrders: FavoriteOrder[] = [];
  fav: FavoriteOrder | null = null;
  /** Where the order was placed. */
  selectedLocation: Restaurant | null = null;
  selectedMenu: Menu | null = null;
  authentication: User | null = null;

  isFavorite = false;
  favoriteName = '';
  errorMessage = '';

  waitTimeLabel = '';
  handoffInstructions?: string;
  /** The delivery that has a driver. */
  driverData?: DeliveryStatus;
  deliveryModeTimeMessage?: string;
  deliveryModeLocationMessage?: string;

  /** Covers the page while it loads or acts. */
  orderBusy?: Promise<unknown>;

  /**
   * Besides holding the subscriptions, it tells hasMovedOn by being closed that the page is gone.
   */
  private readonly subscriptions = new Subscription();
  /**
   * True while a reorder runs, so that a second press doesn't make a second bag.
   */
  private reordering = false;

  ngOnInit(): void {
    // An input wins over the address. This has to come before the subscriptions, because
    // findFavorite reads the type as soon as favourites arrive.
    this.orderType ??= this.router.url.includes('favorite') ? 'favorite' : 'recent';
    // Subscribed before any loading starts, since doRefresh and findOrderById read
    // `authentication`.
    this.getAuthData();
    this.subscriptions.add(this.appStateSelectors.recent.subscribe((orders) => (this.orders = orders ?? [])));
    this.subscriptions.add(
      this.appStateSelectors.favoriteOrders.subscribe((favorites) => {
        this.favOrders = favorites ?? [];
        // Searched again on each change, so `fav` becomes null when the favourite is removed.
        this.findFavorite();
      }),
    );
    // A modal has its id from the input and must not follow the address of the page beneath it.
    if (this.isModalView) this.orderBusy = this.doRefresh();
    else this.getRouteParams();
  }

  ionViewWillEnter(): void {
    if (!this.isModalView) this.seoService.addSeoData(this.route);
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** A favourite can only be looked at by its owner. */
  getAuthData(): void {
    this.subscriptions.add(
      this.appStateSelectors.authentication.subscribe((guest) => {
        this.authentication = guest ?? null;
        // Runs on later changes too, so signing out while a favourite is open also leads to the
        // start.
        if (!guest && this.router.url.includes('fav')) void this.router.navigateByUrl('/');
      }),
    );
  }

  /** Shows the order of the address, and follows it to another one. */
  getRouteParams(): void {
    this.subscriptions.add(
      this.route.paramMap.subscribe((params) => {
        // An address without an id keeps the one already set.
        this.id = params.get('id') ?? this.id;
        // Not awaited, so a new address can start a load while an older one still runs; hasMovedOn
        // keeps the older one from overwriting the newer.
        this.orderBusy = this.doRefresh();
      }),
    );
  }

  /** Also what pulling the page down does. */
  async doRefresh(): Promise<void> {
    try {
      // Skipped for a guest who isn't signed in, whose order is still fetched below.
      if (this.authentication) await this.orderService.doRefresh();
      if (this.id) await this.findOrderById(this.id);
    } finally {
      // Ends the pull-down also when loading fails; the failure itself still reaches whoever
      // awaits this.
      this.refresher?.complete();
    }
  }

  async findOrderById(id: string): Promise<void> {
    if (this.orderType === 'favorite') {
      // The id may have changed since the favourites last arrived, so `fav` is looked up again
      // first.
      this.findFavorite();
      if (this.fav) await this.loadStore(id, this.fav);
      return;
    }
    let order: Order;
    try {
      order = await this.oloOrderingService.order(id, this.authentication);
    } catch (failure) {
      // A late failure of an order that is no longer shown must not send the guest away from the
      // present one.
      if (this.hasMovedOn(id)) return;
      this.loggerService.error('error: ', failure);
      await this.router.navigateByUrl('/');
      return;
    }
    if (this.hasMovedOn(id)) return;
    this.order = order;
    // Needs nothing but the order, so these labels are set before the store is loaded.
    this.describeHandoff(order);
    // loadStore swallows its own failures, so the favourite is looked up even when the store can't
    // be read.
    await this.loadStore(id, order);
    if (!this.authentication || this.hasMovedOn(id)) return;
    // Without a match the name becomes empty and the flag false, which also clears what an earlier
    // order had set.
    this.favoriteName = (await this.orderService.findAssociatedFav(order)) ?? '';
    this.isFavorite = !!this.favoriteName;
  }

  findHandoffInstructions(): string | undefined {
    return this.orderService.findHandoffInstructions(this.order);
  }

  getDateForOrder(order: Order, timeOnly: boolean, store?: Restaurant | null): string {
    return this.orderService.getDateForOrder(order, timeOnly, store);
  }

  /** Always of the order shown. */
  timeTilReady(_order: Order, timeOnly: boolean): string {
    return this.order ? this.getDateForOrder(this.order, timeOnly, this.selectedLocation) : '';
  }

  /** Orders the same again; a bag with food in it is given up only when the guest agrees. */
  async checkIfBasket(order: Order): Promise<void> {
    if (await this.orderService.alertUserHasBasket()) await this.createBasketFromOrder(order);
  }

  async createBasketFromOrder(order: Order): Promise<void> {
    if (this.reordering) return;
    this.reordering = true;
    const work = this.reorder(order);
    this.orderBusy = work;
    try {
      await work;
    } catch (failure) {
      this.orderService.tellReorderFailed(failure);
    } finally {
      // Cleared after a failure too, so that the guest can try again.
      this.reordering = false;
    }
  }

  async cancelOrder(order: Order): Promise<void> {
    const work = this.orderService.cancelOrder(order);
    this.orderBusy = work;
    // When the guest declines, nothing is loaded again; in a modal nothing is either.
    if ((await work) && !this.isModalView) await this.cancelled();
  }

  async cancelled(): Promise<void> {
    await this.doRefresh();
  }

  async modifyOrder(order: Order): Promise<void> {
    const work = this.orderService.modifyOrder(order);
    this.orderBusy = work;
    try {
      if (await work) await this.modified();
    } catch (failure) {
      this.noticeService.error(failureMessage(failure));
    }
  }

  async modified(): Promise<void> {
    // The order of steps differs from reorder(): here the bag is opened first and the modal closed
    // afterwards.
    await this.router.navigateByUrl(BAG);
    await this.dismissModal();
  }

  /** Saves the order as a favourite under a name that the guest gives it, or forgets that favourite. */
  async handleFavorite(order: Order): Promise<void> {
    this.errorMessage = '';
    try {
      const name = await this.orderService.toggleFavorite(order, this);
      // Null means that nothing was changed, so the name and the flag both stay as they are.
      if (name === null) return;
      this.favoriteName = name;
      this.setFavoriteState();
    } catch (failure) {
      this.errorMessage = failureMessage(failure);
    }
  }

  setFavoriteState(): void {
    // Flips the flag without looking at the name, so it must run exactly once for each change that
    // went through.
    this.isFavorite = !this.isFavorite;
  }

  async directionsClick(): Promise<void> {
    if (this.selectedLocation) await this.locationService.directionsClick(this.selectedLocation);
  }

  async dismissModal(result?: unknown): Promise<void> {
    await this.modalController.dismiss(result).catch(() => false); // none is open, or it closes already
  }

  private async reorder(order: Order): Promise<void> {
    // Comes first because a failure here must leave the modal open and the guest where they are;
    // createBasketFromOrder then tells of it.
    await this.appStateActions.createBasketFromOrder(order);
    await this.dismissModal(true);
    // When deliverLike gives a true result, no navigation to the bag is started here.
    if (!(await this.orderService.deliverLike(order))) await this.router.navigateByUrl(BAG);
  }

  private findFavorite(): void {
    if (this.orderType !== 'favorite') return;
    // Compared as text, because an id from the address is a string: a numeric 12 matches "12".
    this.fav = this.favOrders.find(({ id }) => String(id) === String(this.id)) ?? null;
  }

  private describeHandoff(order: Order): void {
    // Delivery is tested first, and what is neither delivery nor curbside counts as pickup. A
    // curbside order gives "Curbside time:" and "Curbside Location", a delivery "Delivery time:"
    // and just "Delivery".
    const kind = order.isDelivery() ? 'Delivery' : order.isCurbside() ? 'Curbside' : 'Pickup';
    this.deliveryModeTimeMessage = `${kind} time:`;
    this.deliveryModeLocationMessage = kind === 'Delivery' ? kind : `${kind} Location`;
  }

  /** What can't be read leaves its sections empty. */
  private async loadStore(id: string, source: Order | FavoriteOrder): Promise<void> {
    try {
      const store = await this.quorvaLocationService.location(source.vendorid!);
      if (!store || this.hasMovedOn(id)) return;
      this.selectedLocation = store;
      if (source instanceof Order) this.handoffInstructions = this.orderService.findHandoffInstructions(source);
      // If this fails, the store and handoff instructions set above stay, while the wait time and
      // driver are not filled in.
      const menu = await this.oloOrderingService.menu(store);
      if (this.hasMovedOn(id)) return;
      this.selectedMenu = menu;
      // A favourite needs only its store and menu; wait time and driver belong to a placed order.
      if (!(source instanceof Order)) return;
      this.waitTimeLabel = this.globalService.getWaitTimeLabel(store, source);
      // The first delivery with a driver's name that isn't empty, or undefined when there is none.
      this.driverData = source.deliveries?.find(({ drivername }) => drivername);
    } catch {
      // logged with the request
    }
  }

  /** The guest has left, or looks at another order by now. */
  private hasMovedOn(id: string): boolean {
    // When the guest goes from order "a" to "b", the load of "a" compares "a" with the present id
    // "b" and stops.
    return this.subscriptions.closed || id !== this.id;
  }
}
