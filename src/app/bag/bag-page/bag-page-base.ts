import { Directive, type OnDestroy, inject } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, filter, first } from 'rxjs';
import { customFieldsComplete } from '../../core/flows/guards/curbside-fields-guard';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { NoticeService } from '../../core/flows/notice-service';
import { OrderService } from '../../core/flows/orders/order-service';
import type { Basket } from '../../core/models/basket/basket';
import { CartViewedEvent } from '../../core/models/events/cart-viewed-event';
import { CheckoutClickedEvent } from '../../core/models/events/checkout-clicked-event';
import { DiscountAddedEvent } from '../../core/models/events/discount-added-event';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import { linesKnown } from '../../core/models/basket/lines-known';
import type { LoyaltyReward } from '../../core/models/loyalty/loyalty-reward';
import type { Menu } from '../../core/models/menu/menu';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import { ProductImpressionEvent } from '../../core/models/events/product-impression-event';
import { ProductPair } from '../../core/models/menu/product-pair';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { GlobalService } from '../../core/services/global-service';
import { PaintService } from '../../core/services/page/paint-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import type { RewardEntry } from '../../core/state/actions/basket/discount-operations';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { failureMessage, failureNumber } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { SeoPageBase } from '../../ui/seo-page-base';
import type { OrderSetupStep } from '../order-setup/mode-selection-base';
import { SharedComponentService } from '../order-setup/shared-component-service';
import { TipService } from '../tips/tip-service';
import { BagService } from './bag-service';
import { costsOtherwise, deliveryTimeIsValid, lacksTime, missedDeliveryMinimum } from './checkout-checks';
import { nextSuggestions, offeredProducts } from './suggested-products';

/** The store takes no more orders for as soon as possible. */
const STORE_TOO_BUSY = 210;

/** The guest's bag: what is in it, what goes with it, its one reward, and the checks on the way to the checkout. */
@Directive()
export abstract class BagPageBase extends SeoPageBase implements OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly bagService = inject(BagService);
  protected readonly noticeService = inject(NoticeService);
  protected readonly tipService = inject(TipService);
  protected readonly orderService = inject(OrderService);
  protected readonly sharedComponentService = inject(SharedComponentService);
  protected readonly globalService = inject(GlobalService);
  protected readonly nativeShellService = inject(NativeShellService);
  protected readonly translateService = inject(TranslateService);
  protected readonly paintService = inject(PaintService);
  protected readonly platform = inject(Platform);
  protected readonly router = inject(Router);
  protected readonly loggerService = inject(LoggerService).for('BagPageBase');

  /** The list that the suggested products are to analytics. */
  readonly context = ProductImpressionEvent.RECOMMENDED;
  readonly sliderConfig = this.globalService.getDefaultCarouselConfig();

  basket: Basket | null = null;
  selectedLocation: Restaurant | null = null;
  selectedMenu: Menu | null = null;
  authentication: User | null = null;
  favOrders: FavoriteOrder[] = [];
  rewards: LoyaltyReward[] | null = null;
  /** `reward` is applied as soon as it is set; `rewards` counts them by id where several may be applied at once. */
  rewardForm = newRewardForm();
  crosssells: Product[] | null = [];
  /** The first suggestions are on their way: their place is kept, so that nothing moves under the guest's finger. */
  awaitsCrosssells = false;
  /** While a checkout attempt runs, the guest keeps seeing the bag that they are checking out. */
  paused = false;
  busyLoader: Promise<unknown> | null = null;
  /** After a reload, or a change without an answer, the server didn't say what is in the bag. */
  isUnread = false;
  /** When the order is ready: the kind of time, and the time. */
  waitTimeLabel: [kind: string, time: string] | null = null;
  /** No product in the bag stands against having it brought to the car. */
  canSetCurbside = false;
  softKeyboardVisible = false;
  /** What a time picker within the page has last said of its choice. */
  validatedByTimeComponent: unknown;

  protected whileShown = new Subscription();
  private rewardChoices?: Subscription;
  /** Changes of rewards under way: they follow one another. */
  private rewardChanges = 0;
  private suggestionRound = 0;
  /** The bag as the guest has seen it before they went on to the checkout, with all that they had changed. */
  private seen: Promise<Basket | null> | null = null;

  constructor() {
    super();
    this.tipService.watchBasket();
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.paused = false;
    this.whileShown.unsubscribe();
    this.whileShown = new Subscription();
    const { favoriteOrders, basket, selectedMenu, selectedLocation, authentication, rewards } = this.appStateSelectors;
    if (settingsStore.isMobileApp && this.platform.is('hybrid')) this.subscribeToKeyboard();
    this.whileShown.add(favoriteOrders.pipe(filter(Boolean)).subscribe((orders) => (this.favOrders = orders)));
    // A bag restored from storage looks empty until it is read.
    const read = basket.pipe(first((current) => !!current && linesKnown(current)));
    this.whileShown.add(read.subscribe({ next: () => this.setCartPageViewed() }));
    this.whileShown.add(selectedMenu.subscribe((menu) => (this.selectedMenu = menu ?? null)));
    this.whileShown.add(
      selectedLocation.subscribe((store) => {
        this.selectedLocation = store ?? null;
        this.selectedMenu ??= store?.menu ?? null;
      }),
    );
    this.whileShown.add(basket.subscribe((current) => void this.showBasket(current ?? null)));
    this.whileShown.add(authentication.subscribe((user) => this.showGuest(user ?? null)));
    this.whileShown.add(rewards.subscribe((list) => list && this.showRewards(list)));
  }

  ionViewDidLeave(): void {
    this.crosssells = null;
    this.ngOnDestroy();
  }

  ngOnDestroy(): void {
    this.suggestionRound++;
    this.whileShown.unsubscribe();
    this.rewardChoices?.unsubscribe();
  }

  subscribeToKeyboard(): void {
    this.whileShown.add(this.nativeShellService.keyboardOpen.subscribe((open) => (this.softKeyboardVisible = open)));
  }

  setCartPageViewed(): void {
    const { basket } = this.appStateSelectors.snapshot;
    if (basket) this.eventStateActions.cartViewed(new CartViewedEvent({ products: this.pairs(basket) }));
  }

  async readBasket(): Promise<void> {
    this.isUnread = false;
    await this.appStateActions.getBasket(true);
    const { basket } = this.appStateSelectors.snapshot;
    this.isUnread = !!basket && !linesKnown(basket);
  }

  setValidationStatus(status: unknown): void {
    this.validatedByTimeComponent = status;
  }

  getFullAddress(): string {
    const { selectedLocation: store, basket } = this;
    return store && basket ? this.orderService.getFullAddress(store, basket) : '';
  }

  /** Covers the page until this work, and all begun before it, has ended. */
  setLoading<T>(work: Promise<T>): Promise<T> {
    this.busyLoader = Promise.allSettled([this.busyLoader, work]);
    return work;
  }

  showError(text: string): void {
    this.bagService.showError(text);
  }

  // --- To the checkout ---

  /** To be called as the guest sets out for the checkout: another window may change the bag behind the dialogs on the way. */
  protected noteSeen(): void {
    const { basket: shown } = this.appStateSelectors.snapshot;
    const settled = () => this.appStateActions.settledBasket();
    // Of quick steps of a quantity, the last is sent only once the first is answered.
    const withLast = (basket: Basket | null) =>
      basket === shown ? basket : new Promise((resolve) => setTimeout(resolve)).then(settled);
    this.seen = settled()
      .then(withLast)
      .catch(() => null); // its check will tell
  }

  /** Leads to the checkout once nothing stands against it; else the guest is told, or asked for what is missing. */
  async validateBasket(): Promise<void> {
    if (this.paused || !this.basket) return;
    this.paused = true;
    const visit = this.whileShown;
    try {
      await this.runChecks(visit);
    } finally {
      this.paused = false;
      if (!visit.closed) void this.showBasket(this.appStateSelectors.snapshot.basket ?? null);
    }
  }

  totalMeetsRequirements(): { valid: boolean; error: string | null } {
    const min = missedDeliveryMinimum(this.currentBasket!, this.selectedLocation);
    if (min === null) return { valid: true, error: null };
    return {
      valid: false,
      error: this.translateService.instant('Error.total_does_not_meet_requirement', { min }),
    };
  }

  checkDeliveryTimeValidity(): boolean {
    return deliveryTimeIsValid(this.appStateSelectors.snapshot.basket);
  }

  customFieldsComplete(): boolean {
    return customFieldsComplete(this.currentBasket!);
  }

  notifyBasketInvalid(error: unknown): void {
    if (error) this.checkErrorNumber(error);
    this.noticeService.somethingWrong(failureMessage(error));
  }

  /** A store that is too busy takes no order for as soon as possible until a quarter of an hour after the time refused. */
  checkErrorNumber(error: unknown): void {
    if (failureNumber(error) !== STORE_TOO_BUSY) return;
    this.appStateActions.setOrderVolumeErrorMoment(this.currentBasket!.getTimeWanted().add(15, 'minute'));
  }

  /** Whether the guest has settled something. */
  async showTimeModeSelection(mode?: OrderSetupStep): Promise<boolean> {
    try {
      await this.sharedComponentService.showTimeModeSelection(mode);
    } catch {
      return false; // closed without a change, or not opened
    }
    this.refreshWaitTime();
    return true;
  }

  // --- Curbside ---

  openCurbsideModal(show: boolean, goToCheckout = false): Promise<void> {
    return this.bagService.openCurbsideModal(show, goToCheckout);
  }

  /** Asks before the order goes to the car, or back inside; with `showCurbside` it goes to the car at once. */
  async showSwitchingCubrsideModal(showCurbside = false): Promise<void> {
    if (showCurbside) return this.openCurbsideModal(true);
    const isCurbside = !!this.basket?.isCurbside();
    const to = isCurbside ? 'pickup' : 'curbside';
    const text = (name: string) => this.translateService.instant(`Alert_Action.curbside_pickup.${name}`);
    const agreed = await this.appStateActions.ask({
      title: text(`title_to_${to}`),
      description: text(`message_to_${to}`),
      button: text(`confirm_${to}`),
      closeButton: text(`decline_${to}`),
      name: `set-${to}`,
    });
    if (!agreed) return;
    if (isCurbside) await this.bagService.setToPickup();
    else if (this.basket?.isPickup()) await this.openCurbsideModal(true);
  }

  checkItemHandoffModes(): void {
    if (!settingsStore.hideHandoffWhenItemNotSupported) return;
    const facts: { unavailablehandoffmodes?: string[] }[] = this.basket?.quorva?.products ?? [];
    this.canSetCurbside = !facts.some((product) => product.unavailablehandoffmodes?.includes('curbside'));
  }

  // --- Suggested products ---

  async initializeCrossells(): Promise<void> {
    const { basket, selectedLocation: store } = this;
    if (!basket || !store) return;
    const round = ++this.suggestionRound;
    const offered = offeredProducts(basket);
    this.awaitsCrosssells = !this.crosssells?.length && !!offered.length;
    const list = await nextSuggestions(offered, this.crosssells ?? [], (product) =>
      this.loadOptions(store, product).catch((failure: unknown) => {
        this.loggerService.debug(`failed to load modifiers for ${product.name}`);
        throw failure;
      }),
    );
    if (round !== this.suggestionRound) return; // of an earlier bag, or of one that the guest has left
    this.awaitsCrosssells = false;
    if (!list) return;
    this.crosssells = list;
    this.eventStateActions.productImpression(
      list.map((categoryProduct, position) => {
        return new ProductImpressionEvent({ categoryProduct, position, list: this.context });
      }),
    );
  }

  trackCrosssell(_index: number, product: Product): unknown {
    return product.id;
  }

  // --- Rewards ---

  /** Redeems a reward in place of the applied one; chosen again, the applied one is given back. */
  async selectReward(reward: LoyaltyReward): Promise<void> {
    if (this.rewardChanges || !this.basket) return;
    if (this.basket.coupon && !settingsStore.canCombineCouponsWithRewards) return;
    const [applied] = this.basket.appliedrewards ?? [];
    const isRemoval = !!this.findReward(reward);
    if (applied && !(await this.takeOff(applied))) return;
    if (!isRemoval) this.rewardForm.controls.reward.setValue(reward);
  }

  /** Where several rewards can be applied at once, this many of one. */
  async applyRewardWithQuantity(reward: LoyaltyReward, quantity?: number): Promise<void> {
    if (!settingsStore.canStackRewards) throw new Error('Environment does not support rewards stacking');
    const count = quantity ?? (this.rewardIsApplied(reward) ? 0 : 1);
    if (count < 2) return this.selectReward(reward);
    const { rewards } = this.rewardForm.controls;
    rewards.setValue({ ...rewards.value, [reward.getId()]: count });
  }

  rewardIsApplied(reward: LoyaltyReward): boolean {
    return !!this.findReward(reward);
  }

  findReward({ reference }: LoyaltyReward): LoyaltyReward | undefined {
    return this.basket?.appliedrewards?.find((applied) => applied.reference === reference);
  }

  async removeReward(reward: LoyaltyReward): Promise<void> {
    await this.takeOff(reward);
    this.rewardForm.controls.reward.setValue(null);
  }

  rewardAppliedSuccess(reward = this.rewardForm.value.reward): void {
    this.rewardAppliedEvent(reward);
    this.rewardForm.controls.reward.setValue(null);
    this.appStateActions.setBasketWasValidated(false);
  }

  /** Tells why a reward can't be used, and takes it off again where it is on the basket all the same. */
  async processRewardsError(error: unknown): Promise<void> {
    const message = failureMessage(error);
    this.showError(message);
    if (!/reward|one product|unable/i.test(message)) return;
    const [applied] = this.appStateSelectors.snapshot.basket?.appliedrewards ?? [];
    if (applied) await this.removeReward(applied);
  }

  rewardAppliedEvent(reward = this.rewardForm.value.reward): void {
    this.eventStateActions.discountAdded(
      new DiscountAddedEvent({
        discount_event: 'reward_applied',
        discount_name: reward?.getName(),
        discount_amount: this.basket?.discount,
        loyalty_value: reward?.getMetaData(),
      }),
    );
  }

  trackReward(_index: number, reward: LoyaltyReward): unknown {
    return reward.getId();
  }

  // --- What the state tells ---

  protected async showBasket(basket: Basket | null): Promise<void> {
    if (this.paused) return;
    this.basket = basket;
    if (!basket) {
      await this.router.navigateByUrl('/menu');
      return;
    }
    if (linesKnown(basket)) this.isUnread = false;
    else void this.readBasket();
    this.checkItemHandoffModes();
    this.selectedLocation ??= basket.restaurant ?? null;
    this.selectedMenu ??= this.selectedLocation?.menu ?? basket.restaurant?.menu ?? null;
    this.refreshWaitTime();
    if (!this.selectedMenu && this.selectedLocation) {
      await this.appStateActions
        .getMenu(this.selectedLocation)
        .catch((failure: unknown) => this.loggerService.error('no menu for the bag', failure));
    }
    await this.initializeCrossells();
  }

  protected showRewards(rewards: LoyaltyReward[]): void {
    this.rewards = rewards;
    this.rewardForm = newRewardForm();
    const { reward, rewards: counts } = this.rewardForm.controls;
    this.rewardChoices?.unsubscribe();
    this.rewardChoices = reward.valueChanges
      .pipe(filter((chosen) => !!chosen))
      .subscribe((chosen) => void this.applyRewards([{ reward: chosen, quantity: 1 }]));
    this.rewardChoices.add(
      counts.valueChanges.subscribe((byId) => {
        const entries = rewards.map((entry) => ({ reward: entry, quantity: byId[entry.getId()] ?? 0 }));
        void this.applyRewards(entries.filter(({ quantity }) => quantity));
      }),
    );
  }

  protected refreshWaitTime(): void {
    const { selectedLocation, basket } = this;
    if (basket) this.waitTimeLabel = this.globalService.getWaitTimeLabel(selectedLocation, basket, true);
  }

  /** The bag shows first: it needs none of them. */
  protected async loadOptions(store: Restaurant, product: Product): Promise<OptionGroup[]> {
    await this.paintService.painted();
    return this.appStateActions.getModifiers(store, product, false);
  }

  private showGuest(user: User | null): void {
    this.authentication = user;
    if (!user) return;
    const { appStateActions } = this;
    void Promise.allSettled([appStateActions.getFavoriteOrders(), appStateActions.getRewards()]); // the bag serves without
  }

  /** The one that counts while the page keeps showing an earlier one. */
  private get currentBasket(): Basket | null {
    return this.appStateSelectors.snapshot.basket ?? this.basket;
  }

  private async runChecks(visit: Subscription): Promise<void> {
    this.appStateActions.setBasketWasValidated(false);
    const { valid, error } = this.totalMeetsRequirements();
    if (!valid) return this.notifyBasketInvalid(error);
    const { basket } = this.appStateSelectors.snapshot;
    if ((basket && lacksTime(basket)) || !this.checkDeliveryTimeValidity()) {
      if (await this.showTimeModeSelection()) await this.runChecks(visit);
      return;
    }
    try {
      await this.setLoading(Promise.resolve(this.seen).then(() => this.appStateActions.validateBasket()));
    } catch (failure) {
      return this.notifyBasketInvalid(failure);
    }
    if (visit.closed) return; // the guest has gone elsewhere meanwhile
    const validated = this.currentBasket!;
    const seen = await this.seen;
    this.seen = null;
    if (seen && costsOtherwise(seen, validated))
      return this.appStateActions.tellLeftBehind([this.translateService.instant('Order.bag_changed')]);
    this.eventStateActions.checkoutClicked(new CheckoutClickedEvent({ products: this.pairs(validated) }));
    if (validated.isCurbside() && !this.customFieldsComplete()) await this.openCurbsideModal(true, true);
    else await this.router.navigateByUrl('/order/checkout');
  }

  private async applyRewards(entries: RewardEntry[]): Promise<void> {
    try {
      await this.changeReward(this.appStateActions.applyRewards(entries));
      this.rewardAppliedSuccess(entries[0]?.reward); // the form is another one if the rewards were read anew meanwhile
    } catch (failure) {
      await this.processRewardsError(failure);
    }
  }

  /** Whether the basket is without the reward now, even where it didn't pass its check afterwards; else the guest is told. */
  private async takeOff(reward: LoyaltyReward): Promise<boolean> {
    let problem: unknown;
    await this.changeReward(this.appStateActions.removeReward(reward)).catch((failure) => (problem = failure));
    const applied = this.appStateSelectors.snapshot.basket?.appliedrewards ?? [];
    const isOff = !applied.some(({ reference }) => reference === reward.reference);
    if (!isOff) this.showError(failureMessage(problem));
    return isOff;
  }

  private changeReward<T>(change: Promise<T>): Promise<T> {
    this.rewardChanges++;
    return this.setLoading(change.finally(() => this.rewardChanges--));
  }

  private pairs(basket: Basket): ProductPair[] {
    return basket.products.map((basketProduct) => {
      const categoryProduct = basketProduct.categoryProduct ?? this.bagService.getMenuProduct(basketProduct);
      return new ProductPair({ basketProduct, categoryProduct });
    });
  }
}

function newRewardForm() {
  return new FormGroup({
    reward: new FormControl<LoyaltyReward | null>(null),
    rewards: new FormControl<Record<string, number>>({}, { nonNullable: true }),
  });
}
