import { Directive, type OnDestroy, type OnInit, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { FavoriteStoreService } from '../../core/flows/favorite-store-service';
import { favoriteNamed } from '../../core/models/orders/favorite-match';
import { OrderService } from '../../core/flows/orders/order-service';
import { Basket } from '../../core/models/basket/basket';
import type { LastSessionOrder } from '../../core/models/orders/last-session-order';
import type { Menu } from '../../core/models/menu/menu';
import { Order } from '../../core/models/orders/order';
import type { OrderSubmission } from '../../core/models/payment/order-submission';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { GlobalService } from '../../core/services/global-service';
import { SeoService } from '../../core/services/page/seo-service';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { matchFieldValidator } from '../../core/util/forms/form-validators';

/** What `OrderService.togglePopover` opens and closes. */
export type OutcomePopover = Parameters<OrderService['togglePopover']>[0];

/** The page after a placed order: the order as the restaurant has it, its store, and what the guest may keep of it. */
@Directive()
export abstract class ConfirmationPageBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly favoriteStoreService = inject(FavoriteStoreService);
  protected readonly globalService = inject(GlobalService);
  protected readonly oloOrderingService = inject(OloOrderingService);
  protected readonly orderService = inject(OrderService);
  protected readonly quorvaLocationService = inject(QuorvaLocationService);
  protected readonly route = inject(ActivatedRoute);
  protected readonly seoService = inject(SeoService);
  protected readonly translateService = inject(TranslateService);
  protected readonly environment = environment;

  authentication: User | null = null;
  /** What was sent at the checkout. */
  paymentData: OrderSubmission | null = null;
  orderResponse: Order | null = null;
  /** Where the order was placed. */
  location: Restaurant | null = null;
  /** The order's lines and totals. */
  basket: Basket | null = null;
  menu: Menu | null = null;
  tip = 0;

  deliveryModeTimeMessage = '';
  deliveryModeLocationMessage = '';
  handoffInstructions: string | null = null;
  waitTimeLabel?: [label: string, time: string];

  /** This page has made the shown order a favourite. */
  saved = false;
  locationFavorited = false;
  /** The name that the guest typed last, here or on another page. */
  favoriteName = '';
  isConfirmed = false;
  errorMessage = '';
  successMessage: string | null = '';

  /** The order could not be read, and none shows. */
  isUnreadable = false;
  /** Covers the page while the order is read. */
  registerBusy?: Promise<unknown>;

  readonly signUpForm = new FormGroup({
    password: new FormControl('', [Validators.required, Validators.minLength(8), Validators.maxLength(25)]),
    confirmPassword: new FormControl('', [Validators.required, matchFieldValidator('password')]),
    terms: new FormControl(false, [Validators.required, Validators.requiredTrue]),
    optIn: new FormControl(true),
  });

  protected readonly subscriptions = new Subscription();
  /** Counts the reads: an answer to an earlier one comes too late. */
  protected reads = 0;
  /** The names of the favourites made here, by order. */
  private readonly favorites = new Map<string | null, string>();

  constructor() {
    this.seoService.addSeoData(this.route);
    this.appStateActions.viewedConfirmationPage(true);
  }

  ngOnInit(): void {
    const { authentication, favoriteName } = this.appStateSelectors;
    this.subscriptions.add(authentication.subscribe((user) => (this.authentication = user ?? null)));
    this.subscriptions.add(favoriteName.subscribe((name) => (this.favoriteName = name ?? '')));
    this.followLastSessionOrder();
  }

  ngOnDestroy(): void {
    this.reads++;
    this.subscriptions.unsubscribe();
  }

  /** Reads the order as it is now. One that shows already stays when it can't be read again. */
  async getPriorOrderResponse(order: Order | string): Promise<void> {
    const read = ++this.reads;
    const request = this.oloOrderingService.order(order, this.authentication, { fresh: true });
    this.registerBusy = request;
    const answer = await request.catch(() => null); // logged with the request
    if (read !== this.reads) return;
    const known = answer ?? this.orderResponse;
    this.isUnreadable = !known;
    if (known) this.followOrder(known);
  }

  /** The order's store, what it tells its guests, and its menu. */
  async loadLocationAndMenu(storeId: number): Promise<void> {
    const read = this.reads;
    const order = this.orderResponse;
    if (this.location?.id !== storeId) this.location = this.menu = null; // those of an earlier order
    try {
      const store = await this.quorvaLocationService.location(storeId);
      if (!store || !order || read !== this.reads) return;
      this.location = store;
      this.handoffInstructions = this.findHandoffInstructions() ?? null;
      this.waitTimeLabel = this.globalService.getWaitTimeLabel(store, order, true);
      const menu = await this.oloOrderingService.menu(store);
      if (read === this.reads) this.menu = menu;
    } catch {
      // logged with the request
    }
  }

  findHandoffInstructions(): string | undefined {
    return this.orderService.findHandoffInstructions(this.orderResponse);
  }

  timeTilReady(order: Order, longForm: boolean): string | [label: string, value: string] {
    return this.orderService.timeTilReady(order, longForm);
  }

  getPickupType(): string | null {
    return this.orderResponse && this.orderService.getHandoffType(this.orderResponse);
  }

  getDeliveryModeMessage(order: Order): string {
    if (order.isCurbside()) return 'Curbside time:';
    return order.isPickup() ? 'Pickup time:' : 'Delivery time:';
  }

  // --- Favourites ---

  /** Saves the order under a name that the guest gives it, or forgets the favourite that it has become here. */
  async handleFavorite(order: Order, popover?: OutcomePopover): Promise<void> {
    if (this.saved) return this.deleteFavoriteOrder();
    this.errorMessage = '';
    await this.getConfirmationState(order, popover);
  }

  /** Asks for the name, which then stands in `favoriteName`. */
  openFavoriteAlert(): Promise<boolean> {
    return this.appStateActions.ask({
      title: settingsStore.addFavoriteTitle ?? '',
      description: settingsStore.addFavoriteDescription,
      button: settingsStore.continueAdding ?? '',
      closeButton: settingsStore.discardAdding,
      hasFormField: true,
    });
  }

  async getConfirmationState(order: Order, popover?: OutcomePopover): Promise<void> {
    this.isConfirmed = await this.openFavoriteAlert();
    if (this.isConfirmed) await this.addToFavorite(order, popover);
  }

  /** Never fails: the facade has told the guest. */
  async addToFavorite(order: Order, popover?: OutcomePopover): Promise<void> {
    const name = this.favoriteName;
    try {
      await this.appStateActions.addFavoriteOrder(order, name);
      this.favorites.set(order.id, name);
      this.successMessage = this.translateService.instant('Common.Labels.added_to_favorites');
      if (order.id === this.orderResponse?.id) this.setFavoriteState();
      this.orderService.togglePopover(popover, this.successMessage);
    } catch (failure) {
      this.errorMessage = failureMessage(failure);
      this.successMessage = null;
      this.orderService.togglePopover(popover, this.errorMessage);
    }
  }

  /** Asks first. A favourite that could not be deleted stays marked. */
  async deleteFavoriteOrder(): Promise<void> {
    const order = this.orderResponse;
    const id = order?.id ?? null;
    const favorite = favoriteNamed(this.favorites.get(id), this.appStateSelectors.snapshot.favoriteOrders, order);
    const agreed = await this.appStateActions.ask({
      title: settingsStore.deleteFavoriteTitle ?? '',
      description: settingsStore.deleteFavoriteDescription,
      button: settingsStore.continueDelete ?? '',
      closeButton: settingsStore.discardDelete,
    });
    if (!agreed) return;
    try {
      if (favorite) await this.appStateActions.deleteFavoriteOrder(favorite); // else it was deleted on another page
      this.favorites.delete(id);
      if (id === this.orderResponse?.id) this.setFavoriteState();
    } catch {
      // recorded by the facade
    }
  }

  setFavoriteState(): void {
    this.saved = !this.saved;
  }

  /** Shows the change at once, and takes it back when the guest declines or the server refuses. */
  async toggleFavoriteLocaton(store: Restaurant): Promise<void> {
    const wasFavorite = this.locationFavorited;
    this.locationFavorited = !wasFavorite;
    try {
      if (wasFavorite) await this.appStateActions.deleteFavoriteLocation(store);
      else this.locationFavorited = await this.favoriteStoreService.add(store);
    } catch {
      this.locationFavorited = wasFavorite; // recorded by the facade
    }
  }

  /** Follows the order placed last in this session. */
  protected followLastSessionOrder(): void {
    const { lastSessionOrder } = this.appStateSelectors;
    this.subscriptions.add(lastSessionOrder.subscribe((last) => last && this.showLastSessionOrder(last)));
  }

  protected showLastSessionOrder({ basket, paymentData, orderResponse }: LastSessionOrder): void {
    this.basket = new Basket(basket);
    this.paymentData = paymentData;
    this.tip = orderResponse?.tip || this.basket.tip || 0;
    if (!orderResponse) return;
    if (orderResponse.id) void this.getPriorOrderResponse(orderResponse); // it has none when its answer was lost
    // The guest has paid, and must see so whatever becomes of the read.
    this.showOrder(new Order({ ...orderResponse, restaurant: orderResponse.restaurant ?? this.basket.restaurant }));
  }

  /** The order is as fresh as it can be had: what depends on its status may begin. */
  protected followOrder(order: Order): void {
    this.showOrder(order);
  }

  protected showOrder(order: Order): void {
    order.leadtimeestimateminutes ??= this.basket?.leadtimeestimateminutes;
    this.orderResponse = order;
    this.saved = this.favorites.has(order.id);
    this.deliveryModeTimeMessage = this.getDeliveryModeMessage(order);
    this.deliveryModeLocationMessage = this.getPickupType() ?? '';
    void this.loadLocationAndMenu(order.vendorid!);
  }
}
