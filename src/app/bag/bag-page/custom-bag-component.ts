/*
 * Drives the bag page. On each entry it subscribes to the basket and the selected menu, and every
 * basket that arrives refreshes the preloaded options, the applied rewards and the time of a later
 * order. The checkout button splits on needsNotice: ordinary orders confirm their details and go
 * on to validateBasket(), while catering orders first repeat the choice of a time until
 * missingNotice() has nothing more to ask for. The private setUp() opens the order-setup dialog
 * for these paths, one at a time, and turns a closed dialog into null. The subscriptions hang on
 * the inherited whileShown.
 */
import { Component, type Type, ViewChild, inject } from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { combineLatest, distinctUntilChanged, filter, map, switchMap } from 'rxjs';
import { PunchhApiService } from '../../api/loyalty/punchh-api-service';
import type { Basket } from '../../core/models/basket/basket';
import type { Category } from '../../core/models/menu/category';
import { DiscountAddedEvent } from '../../core/models/events/discount-added-event';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { linesKnown } from '../../core/models/basket/lines-known';
import { stageColor } from '../../core/models/menu/listed-categories';
import type { LoyaltyReward } from '../../core/models/loyalty/loyalty-reward';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { focusText } from '../../core/services/page/page-heading';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { settingsStore } from '../../core/settings/settings-store';
import { isCateringStore, onCateringSite } from '../../core/util/addresses/catering-site';
import { valueAt } from '../../core/util/outside-data';
import { ModifierCacheService } from '../../product/form/modifier-cache-service';
import { CustomProductCategoryComponent } from '../../product/serviceware/custom-product-category-component';
import { CustomDefaultProductCardComponent } from '../../product/tile/custom-default-product-card-component';
import { CustomAnalyticsService } from '../../shell/services/analytics/custom-analytics-service';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { SlideRowComponent, type SlideRowTexts } from '../../ui/carousel/slide-row-component';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { StickyColumnDirective } from '../../ui/layout/sticky-column-directive';
import { isHiddenInBag } from '../basket-card/basket-row';
import { CustomBasketCardComponent } from '../basket-card/custom-basket-card-component';
import { CustomPromosRewardsComponent } from '../coupons/custom-promos-rewards-component';
import type { ModeSelectionBase, OrderSetupStep } from '../order-setup/mode-selection-base';
import { SharedOrderingService } from '../order-setup/shared-ordering-service';
import { BillComponent } from '../receipt/bill-component';
import { OrderSummaryComponent } from '../receipt/order-summary-component';
import { ReceiptComponent } from '../receipt/receipt-component';
import { CustomTipComponent } from '../tips/custom-tip-component';
import { BagPageBase } from './bag-page-base';
import { cateringBagEvent } from './catering-bag-event';
import { keepPrepTime, keptPrepTime, missingNotice, prepHours } from './checkout-checks';
import { type CostLine, costLines } from './cost-lines';
import { RewardOfferComponent } from './reward-offer-component';
import { rewriteDollarSigns } from './store-currency-texts';

/** The bag page at "/order/my-bag". */
@Component({
  selector: 'app-custom-bag',
  imports: [
    BillComponent,
    BusyDirective,
    CustomBasketCardComponent,
    CustomDefaultProductCardComponent,
    CustomFooterComponent,
    CustomProductCategoryComponent,
    CustomPromosRewardsComponent,
    CustomTipComponent,
    IonContent,
    NgTemplateOutlet,
    OrderSummaryComponent,
    ReceiptComponent,
    RewardOfferComponent,
    RouterLink,
    ShowFooterDirective,
    SlideRowComponent,
    StickyColumnDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-bag-component.html',
  styleUrls: ['../order-page.scss', './custom-bag-component.scss'],
})
export class CustomBagComponent extends BagPageBase {
  protected readonly storeCurrencyService = inject(StoreCurrencyService);
  protected readonly modifierCache = inject(ModifierCacheService);
  protected readonly sharedOrderingService = inject(SharedOrderingService);
  protected readonly customAnalyticsService = inject(CustomAnalyticsService);
  protected readonly punchhApiService = inject(PunchhApiService);

  @ViewChild(IonContent) private readonly content?: IonContent;

  /**
   * With a group of 1, a page turn moves the row by one card; the rewards row below moves by two.
   */
  readonly crosssellsConfig = { group: 1, texts: rowTexts('cross-sell', 'products') };
  readonly rewardsConfig = { group: 2, texts: rowTexts('rewards') };

  /** For the look of the page, and for analytics. */
  isCateringMenu = false;
  /** The guest wants the order from another place. */
  changeLocation = false;
  /** When a later order is ready. */
  laterTime = '';
  /** Utensils and the like. */
  servicewareCategory: Category | undefined;
  /**
   * Filled by followPoints(); undefined until the first answer, and again when a request fails.
   */
  estimatedPoints: { estimated_points?: number } | undefined;
  /**
   * Worked out in showBasket() together with hasProducts, so both describe the same basket.
   */
  costs: CostLine[] = [];
  /** There is something to eat: utensils, which come by themselves, make no order. */
  hasProducts = false;

  /** Asked for every reward card at each redraw. */
  private _appliedRewardReferences = new Set<string | undefined>();
  /**
   * Products whose options have been asked for, so that each new state of the basket doesn't ask
   * again. A failed load takes its id out.
   */
  private readonly _prewarmedProductIds = new Set<number>();
  /**
   * Held by setUp() from before the dialog opens until it has settled or failed.
   */
  private isSettingUp = false;

  override ionViewWillEnter(): void {
    // Once true this stays true for the life of the component, even if a later entry finds another
    // site.
    this.isCateringMenu ||= onCateringSite();
    // Another bag than this page has shown begins at its top. The first one does so by itself, and would cost a layout.
    if (this.whileShown.closed && this.basket?.id !== this.appStateSelectors.snapshot.basket?.id)
      void this.content?.scrollToTop();
    // The subscriptions come after this call: an RxJS Subscription that is closed cancels at once
    // whatever is added to it, and on a later entry whileShown can still be closed up to here.
    super.ionViewWillEnter();
    const { basket, selectedMenu } = this.appStateSelectors;
    this.whileShown.add(basket.pipe(filter(Boolean)).subscribe((current) => this.followBasket(current)));
    // The lookup reads this.selectedMenu and not the emitted menu, so that field has to be current
    // when the callback runs.
    this.whileShown.add(
      selectedMenu.subscribe(() => (this.servicewareCategory = this.getCategoryByMeta('type', 'serviceware'))),
    );
    if (this.isCateringMenu) this.followPoints();
  }

  override setCartPageViewed(): void {
    super.setCartPageViewed();
    const { basket } = this.appStateSelectors.snapshot;
    // Reported for a catering bag in the browser; the mobile app and a page without a basket send
    // nothing.
    if (basket && this.isCateringMenu && !settingsStore.isMobileApp) this.reportCatering('catering_view_cart', basket);
  }

  /** Whether the bag's lines are on their way: a reloaded page knows the bag, but not yet what is in it. */
  get isReading(): boolean {
    // Without a basket this is false: nothing is on its way then.
    return !!this.basket && !linesKnown(this.basket);
  }

  get menuLink(): string {
    return `/location/${this.selectedLocation?.slug}/menu`;
  }

  getCategoryByMeta(key: string, value: string): Category | undefined {
    // The first match counts; without a menu or a match the result is undefined.
    return this.selectedMenu?.getCategoryByMeta(key, value)[0];
  }

  // --- Suggested products ---

  isSelectedStoreCanadian(): boolean {
    // The selected store goes before the basket's own. A store without a country doesn't count as
    // Canadian.
    const store = this.selectedLocation ?? this.basket?.restaurant;
    return !!store?.country && store.country === settingsStore.canadianCode;
  }

  override async initializeCrossells(): Promise<void> {
    // Has to be read before the wait: the new list can take the pressed card out of the page, and
    // the focus with it.
    const pressed = document.activeElement?.closest('app-custom-default-product-card');
    await super.initializeCrossells();
    // The timeout gives the page a chance to redraw first, since leaveTile() acts when the card is
    // gone.
    if (pressed) setTimeout(() => this.leaveTile(pressed));
    if (this.crosssells?.length && this.isSelectedStoreCanadian())
      this.crosssells = rewriteDollarSigns(this.crosssells);
  }

  /** The address of a suggested product's page. */
  productLink(product: Product): (string | null | undefined)[] {
    // The menu's own record of the product is preferred for its category; the suggestion itself
    // stands in when the menu has none. Store "elm", category "sides" and product "fries" lead to
    // /location/elm/menu/sides/fries.
    const category = (this.bagService.getMenuProduct(product) ?? product).category;
    return ['/location', this.selectedLocation?.slug, 'menu', category?.slug, product.slug];
  }

  productStage(product: Product): string | null {
    return product.category ? stageColor(product.category, this.selectedMenu) : null;
  }

  /** The guest points at a suggested product: its page then opens at once. */
  prefetchProductModifiers(product: Product): void {
    const store = this.selectedLocation ?? this.basket?.restaurant;
    if (store && product?.id) this.warm(store, product);
  }

  /** Lines open at once on their product pages. */
  prewarmModifiersForBasket(): void {
    const store = this.selectedLocation;
    if (!store) return;
    // A basket without lines, or none at all, leaves nothing to do. Lines that the menu doesn't
    // know are skipped below.
    for (const line of this.basket?.products ?? []) {
      const product = this.bagService.getMenuProduct(line);
      const key = product?.id ?? product?.chainproductid;
      if (!product || !key || this._prewarmedProductIds.has(key)) continue;
      // Noted before the load starts, so that a second line with the same product, or a basket
      // that arrives meanwhile, doesn't start another. The callback below forgets the id on
      // failure, and the next basket tries again.
      this._prewarmedProductIds.add(key);
      this.warm(store, product, () => this._prewarmedProductIds.delete(key));
    }
  }

  // --- Rewards ---

  refreshAppliedRewardReferences(basket: Basket): void {
    // Rebuilt as a whole, so a reward that has left the basket leaves the set too. A basket
    // without applied rewards gives an empty set.
    this._appliedRewardReferences = new Set(basket.appliedrewards?.map(({ reference }) => reference));
  }

  override rewardIsApplied({ reference }: LoyaltyReward): boolean {
    // An applied reward without a reference puts undefined into the set; without the first test,
    // every offered reward that lacks one would then look applied.
    return !!reference && this._appliedRewardReferences.has(reference);
  }

  override async selectReward(reward: LoyaltyReward): Promise<void> {
    // Kept from before the change, because the basket that follows no longer holds the removed
    // reward or its discount.
    const { appliedrewards, discount } = this.basket ?? {};
    const wasApplied = this.rewardIsApplied(reward);
    await super.selectReward(reward);
    // Both checks read the set that followBasket() refreshes, so the event depends on the new
    // basket having arrived while super.selectReward() ran. Applying a reward, or failing to
    // remove one, sends nothing.
    if (wasApplied && !this.rewardIsApplied(reward)) this.removeRewardEvent(appliedrewards![0], discount);
  }

  removeRewardEvent(reward: LoyaltyReward, discountAmount: number | undefined): void {
    this.customAnalyticsService.discountRemoved(
      new DiscountAddedEvent({
        discount_event: 'reward_removed',
        discount_name: reward.getName(),
        discount_amount: discountAmount,
        loyalty_value: reward.getId(),
      }),
    );
  }

  // --- How, where and when ---

  /** What the guest has settled in the order-setup dialog; rejects with null when they close it instead. */
  async showTimeModeSelectionModal(
    mode: OrderSetupStep = 'time',
    beginOrderFlow = false,
    errMessage?: string,
    component?: Type<ModeSelectionBase>,
    neededPrepTimerHrs: number | null = null,
  ): Promise<unknown> {
    const inputs = {
      errMessage,
      currentMode: mode,
      beginOrderFlow,
      neededPrepTimerHrs,
      confirmDetails: mode === 'confirmDetails',
      modeSelected: this.basket?.deliverymode,
      cateringCheckoutClicked: this.needsNotice,
      changeLocation: this.changeLocation,
    };
    // The dialog's script is loaded when it is first needed, unless the caller brings a component
    // of its own.
    const dialog =
      component ??
      (await dialogScript(import('../order-setup/custom-mode-selection-component')))?.CustomModeSelectionComponent;
    // The null matters: setUp() logs any other reason as a failure, but takes this one as a closed
    // dialog.
    if (!dialog) return Promise.reject(null); // as if they had closed it
    return this.sharedComponentService.showOrderSetup(inputs, dialog);
  }

  override async showTimeModeSelection(mode?: OrderSetupStep): Promise<boolean> {
    return !!(await this.setUp(mode));
  }

  /** The guest wants to see, or change, where the order comes from. */
  async confirmLocation(): Promise<void> {
    // Set before the dialog opens, because its inputs are read at that moment. detailsConfirmed()
    // clears it again at the next checkout.
    this.changeLocation = true;
    this.noteSeen();
    if (await this.setUp('confirmDetails')) await this.validateBasket();
  }

  async selectTimeFromSummary(mode: OrderSetupStep): Promise<void> {
    // Worked out before the dialog opens, with a missing basket counting as 0. The dialog hears of
    // the hours for catering stores alone, but they are kept for either kind once the guest has
    // settled something; a closed dialog keeps nothing.
    const hours = this.calculatePrepTime(this.basket?.subtotal ?? 0);
    if (await this.setUp(mode, this.needsNotice ? hours : null)) keepPrepTime(hours);
  }

  /** Another way than delivery means choosing a store first. */
  async routeToLocationFinder(): Promise<void> {
    const agreed = await this.appStateActions.ask({
      title: 'Confirm Details',
      subTitle: 'You are ordering for Delivery. Do you want to switch to Carry-Out?',
      button: 'Switch to Carry-Out',
      closeButton: 'Cancel',
    });
    if (agreed) await this.router.navigateByUrl('/order/finder');
  }

  override async openCurbsideModal(show: boolean, goToCheckout = false): Promise<void> {
    // Where the script can't be had, the method ends here and the dialog stays closed.
    const script = await dialogScript(import('../curbside/custom-curbside-info-component'));
    if (!script) return;
    await this.bagService.openCurbsideModal(show, goToCheckout, script.CustomCurbsideInfoComponent);
  }

  // --- To the checkout ---

  async checkout(): Promise<void> {
    // A dialog gives the focus back to this button; a second Enter then meets it while the first one leads on.
    if (this.paused || !this.router.url.includes('my-bag')) return;
    this.noteSeen();
    await (this.needsNotice ? this.cateringCheckoutClick() : this.checkoutClick());
  }

  async checkoutClick(): Promise<void> {
    // Without a basket, or when the guest closes the dialog, detailsConfirmed() gives false and
    // the checks don't start.
    if (await this.detailsConfirmed()) await this.validateBasket();
  }

  async cateringCheckoutClick(): Promise<void> {
    if (await this.detailsConfirmed()) await this.cateringTimeModal();
  }

  calculatePrepTime(subtotal: number): number {
    return prepHours(subtotal);
  }

  /** Leads on once the kitchen has the time that an order of this size needs; else the guest chooses another time. */
  async cateringTimeModal(): Promise<void> {
    const { basket } = this;
    if (!this.needsNotice || !basket) return;
    // Measured against the hours kept from an earlier choice as well as the basket and its store.
    // Anything falsy means that there is time enough.
    const hours = missingNotice(basket, this.selectedLocation, keptPrepTime());
    // That method comes back here after a choice, so the new time is measured again. The round
    // ends when the time suffices or the guest closes the dialog.
    if (hours) return this.triggerTimeModeSelectionModal(hours);
    // Started first and awaited last, so that the analytics event doesn't wait for the checks to
    // end. It reports the basket taken at the top, even if another has replaced it since.
    const checks = this.validateBasket();
    // The notice depends on the store, the report on the site: a catering store's order placed
    // elsewhere is checked but not reported.
    if (this.isCateringMenu) this.reportCatering('catering_begin_checkout', basket);
    await checks;
  }

  async triggerTimeModeSelectionModal(hours: number): Promise<void> {
    const result = await this.setUp('time', hours);
    // A closed dialog ends the round and leaves the guest on the bag.
    if (!result) return;
    // Has to come before the next round, which reads the kept hours back when it asks
    // missingNotice() again.
    if (valueAt(result, 'confirmed')) keepPrepTime(hours);
    await this.cateringTimeModal();
  }

  protected override async showBasket(basket: Basket | null): Promise<void> {
    // While the page is paused, or without a basket, costs and hasProducts keep their last values;
    // the base class still gets the basket below.
    if (basket && !this.paused) {
      this.costs = costLines(basket);
      const isFood = (line: BasketProduct) => !isHiddenInBag(line, line.categoryProduct?.category ?? null);
      // linesKnown() comes first, so a bag whose lines are still being read counts as having no
      // products. Utensils alone give false where isHiddenInBag() hides them; one visible line
      // beside them gives true.
      this.hasProducts = linesKnown(basket) && basket.products.some(isFood);
    }
    await super.showBasket(basket);
  }

  protected override showRewards(rewards: LoyaltyReward[]): void {
    // Rewritten before the base class takes them over: with the symbol "CA$", "$5 off" arrives
    // there as "CA$5 off". The given rewards stay unchanged, as the rewrite works on copies.
    super.showRewards(this.isSelectedStoreCanadian() ? rewriteDollarSigns(rewards) : rewards);
  }

  /** From the cache where it has them; the product pages look there, too. */
  protected override loadOptions(store: Restaurant, product: Product): Promise<OptionGroup[]> {
    // The cache is keyed by product id, so the product must have one. The inner function does the
    // real loading and is left to the cache to call.
    return this.modifierCache.load(product.id!, () => super.loadOptions(store, product));
  }

  /** An added suggestion makes room for the next one. */
  private leaveTile(tile: Element): void {
    const heading = document.getElementById('crosssells-heading');
    // The focus moves if the card has gone and the focus has fallen back to the body. A guest who
    // has already moved on to another control keeps their place.
    if (heading && !tile.isConnected && document.activeElement === document.body) focusText(heading);
  }

  private warm(store: Restaurant, product: Product, failed?: () => void): void {
    // Nobody waits for this load, so a rejection has to end here or it would surface as an
    // unhandled one.
    this.loadOptions(store, product).catch(() => failed?.()); // the product's page asks again
  }

  /** The kitchen needs hours or days for what is in the bag, on whatever site it is ordered. */
  private get needsNotice(): boolean {
    // The basket's store goes before the selected one, the reverse of isSelectedStoreCanadian():
    // the notice concerns the kitchen that holds the order.
    return isCateringStore(this.basket?.restaurant ?? this.selectedLocation);
  }

  private followBasket(basket: Basket): void {
    this.prewarmModifiersForBasket();
    this.refreshAppliedRewardReferences(basket);
    this.laterTime = this.sharedOrderingService.getLaterTime(this.selectedLocation, basket);
  }

  /** What the order will bring a signed-in guest, whenever its amount changes. */
  private followPoints(): void {
    const { basket, authentication } = this.appStateSelectors;
    // Amounts of 12, 12 and 14 make two requests, as the repeated one is dropped. switchMap lets
    // go of an answer still on its way when the amount changes, so an old estimate can't overwrite
    // a newer one.
    const amounts = combineLatest([authentication, basket]).pipe(
      filter(([user, current]) => !!user && !!current),
      map(([, current]) => current!.subtotal),
      distinctUntilChanged(),
      switchMap(() =>
        this.punchhApiService.getEstimatedPointsPunchh().catch((failure: unknown) => {
          this.loggerService.error('Error fetching estimated points:', failure);
          return undefined;
        }),
      ),
    );
    this.whileShown.add(amounts.subscribe((points) => (this.estimatedPoints = points)));
  }

  /** Deliveries have their address already; other guests confirm where they will come, and how. */
  private async detailsConfirmed(): Promise<boolean> {
    // Clears what confirmLocation() may have left behind, so that the dialog opens for a plain
    // confirmation.
    this.changeLocation = false;
    // The order of the tests matters: a delivery passes before setUp() is reached and so sees no
    // dialog.
    return !!this.basket && (this.basket.isDelivery() || !!(await this.setUp('confirmDetails')));
  }

  /** What the guest has settled; null when they closed the dialog, which leaves them on the bag. */
  private async setUp(mode?: OrderSetupStep, hours: number | null = null): Promise<unknown> {
    // Tested and set with no wait in between, so two calls in a row can't both get past it. The
    // second one gets the same null as a closed dialog.
    if (this.isSettingUp) return null; // a key was pressed twice
    this.isSettingUp = true;
    try {
      // An undefined mode falls back to "time" there, and an undefined component to the standard
      // dialog.
      const result = await this.showTimeModeSelectionModal(mode, false, undefined, undefined, hours);
      this.refreshWaitTime();
      return result;
    } catch (failure) {
      // A closed dialog rejects with null and is no error; other reasons are logged. Callers get
      // null for both, and stop.
      if (failure) this.loggerService.error('The order-setup dialog did not open', failure);
      return null;
    } finally {
      // In finally, because a lock left behind by a failure would keep the dialog shut for as long
      // as the page lives.
      this.isSettingUp = false;
    }
  }

  private reportCatering(name: 'catering_view_cart' | 'catering_begin_checkout', basket: Basket): void {
    const store = this.appStateSelectors.snapshot.selectedLocation ?? null;
    const currency = this.storeCurrencyService.currencyCode;
    this.eventStateActions.genericEvent(cateringBagEvent(name, basket, store, currency));
  }
}

/**
 * ("cross-sell", "products") gives "Cross-sell carousel controls" and "Show next cross-sell
 * products"; "rewards" alone gives "Show next rewards". The text for a page ends in a space
 * because the row adds the number. The name needs at least one character, as its first one is made
 * a capital.
 */
function rowTexts(name: string, items = ''): SlideRowTexts {
  const what = [name, items].filter(Boolean).join(' ');
  const title = name[0].toUpperCase() + name.slice(1);
  return {
    controls: `${title} carousel controls`,
    pages: `${title} carousel pages`,
    previous: `Show previous ${what}`,
    next: `Show next ${what}`,
    page: `Go to ${name} page `,
    movedBack: `Previous ${what}`,
    movedOn: `Next ${what}`,
  };
}
