import { ChangeDetectorRef, Directive, type OnDestroy, ViewChild, inject } from '@angular/core';
import type { FormGroup, ValidatorFn } from '@angular/forms';
import { DomSanitizer, type SafeResourceUrl } from '@angular/platform-browser';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, distinctUntilChanged, filter, from, map, of, switchMap, tap } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { keepPrepTime, lacksTime, missingNotice } from '../../bag/bag-page/checkout-checks';
import type { OrderSetupStep } from '../../bag/order-setup/mode-selection-base';
import { SharedComponentService } from '../../bag/order-setup/shared-component-service';
import { isWithin, rangesOf } from '../../bag/order-setup/time-slots';
import { TipService } from '../../bag/tips/tip-service';
import { DigitalWalletServiceDIToken } from '../../core/contracts/tokens';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { OrderService } from '../../core/flows/orders/order-service';
import { AlertContent } from '../../core/models/screens/alert-content';
import type { Basket } from '../../core/models/basket/basket';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { Category } from '../../core/models/menu/category';
import { CheckoutEvent } from '../../core/models/events/checkout-event';
import type { ContactDetails } from '../../core/models/guests/contact-details';
import { DeliveryAddress } from '../../core/models/places/delivery-address';
import type { Fee } from '../../core/models/basket/fee';
import { linesKnown } from '../../core/models/basket/lines-known';
import type { Menu } from '../../core/models/menu/menu';
import type { Order } from '../../core/models/orders/order';
import { OrderSubmission } from '../../core/models/payment/order-submission';
import type { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import type { Product } from '../../core/models/menu/product';
import { ProductPair } from '../../core/models/menu/product-pair';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { GlobalService } from '../../core/services/global-service';
import { PhoneFormatterService } from '../../core/services/phone-formatter-service';
import { ProductService } from '../../core/services/product-service';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { bagStateOf } from '../../core/state/actions/basket/basket-operations';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import { OrderInDoubt } from '../../core/state/actions/basket/order-in-doubt';
import { sentPayment } from '../../core/state/actions/basket/sent-payment';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { tabStorage } from '../../core/util/browser-storage';
import { GuestError, failureBody, failureKind, failureMessage, failureStatus } from '../../core/util/failures';
import { FormService } from '../../core/util/forms/form-service';
import { invalidCharValidator } from '../../core/util/forms/form-validators';
import { PATIENCE, inTime } from '../../core/util/in-time';
import { LoggerService } from '../../core/util/logger-service';
import { valueAt } from '../../core/util/outside-data';
import { UtilService } from '../../core/util/util-service';
import { HimService } from '../../shell/services/kiosk/him-service';
import { receiptHtml } from '../../shell/services/kiosk/receipt';
import { SeoPageBase } from '../../ui/seo-page-base';
import { DefaultGooglePayRef, DefaultPrepaidRef } from '../payment-method/default-payment-references';
import type { PaymentMethodBase } from '../payment-method/payment-method-base';
import { PaymentType } from '../payment-method/payment-type';
import type { ApplePayPayer } from '../wallets/apple-pay-service';
import { ApplePayService } from '../wallets/apple-pay-service';
import { openAmount } from './amounts';
import { contactForm, instructionsForm } from './checkout-forms';
import { campaignEvents, newCardEvents } from './order-events';
import { PaymentList } from './payment-list';
import { mayPayInStore, paymentPlaces, withFirst, withoutExcluded } from './payment-places';

/** What is sent, and what sends it where a payment method does so itself. */
export interface OrderAttempt {
  submission: PaymentSubmission;
  place?: (() => Promise<Order>) | null;
}

/** A wallet that a brand may bind to `DigitalWalletServiceDIToken`. */
interface DigitalWalletService {
  isGooglePaySupported(): boolean;
}

/** How the phone's sheet says that the guest has closed it. */
const NOT_COMPLETED = 'Payment not completed.';
/** The tab's key for the bag and the restaurant where the guest knows it to be. Back may load the page anew. */
const KNOWN_PLACE = 'checkoutPlace';
/** Milliseconds for which a reload still leads to the order that was just paid. */
const JUST_NOW = 10 * 60_000;

type Place = Pick<Basket, 'id' | 'vendorid'>;

/** Where a guest says who they are and how they pay, and places the order. */
@Directive()
export abstract class CheckoutPageBase extends SeoPageBase implements OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly oloOrderingService = inject(OloOrderingService);
  protected readonly applePayService = inject(ApplePayService);
  protected readonly tipService = inject(TipService);
  protected readonly orderService = inject(OrderService);
  protected readonly sharedComponentService = inject(SharedComponentService);
  protected readonly globalService = inject(GlobalService);
  protected readonly nativeShellService = inject(NativeShellService);
  protected readonly phoneFormatterService = inject(PhoneFormatterService);
  protected readonly formService = inject(FormService);
  protected readonly utilService = inject(UtilService);
  protected readonly himService = inject(HimService);
  protected readonly translateService = inject(TranslateService);
  protected readonly platform = inject(Platform);
  protected readonly router = inject(Router);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);
  protected readonly loggerService = inject(LoggerService).for('CheckoutPageBase');
  private readonly sanitizer = inject(DomSanitizer);
  private readonly digitalWalletService = inject(DigitalWalletServiceDIToken, {
    optional: true,
  }) as DigitalWalletService | null;

  @ViewChild(IonContent) protected readonly content?: IonContent;

  readonly prepaidRef = new DefaultPrepaidRef();
  readonly googlePayRef = new DefaultGooglePayRef();
  readonly buildingInstructionsLength = 128;
  readonly specialInstructionsLength = 128;

  authentication: User | null = null;
  contactDetails: ContactDetails | null = null;
  basket: Basket | null = null;
  selectedLocation: Restaurant | null = null;
  selectedMenu: Menu | null = null;
  billingSchemes: BillingScheme[] = [];
  readonly payments = new PaymentList();
  checkoutForm: FormGroup | null = null;
  /** Only for deliveries. */
  dispatchForm: FormGroup | null = null;

  /** An order is being placed. */
  submitted = false;
  checkoutBusy: Promise<unknown> | null = null;
  error: string | null = null;
  /** Why this bag can't be ordered at all. */
  validateError: unknown = null;
  /** Why the driver can't be told what the guest has written. */
  dispatchError: { message?: string } | null = null;

  loaded = false;
  loading = false;
  waitTimeLabel: [kind: string, time: string] | null = null;
  kountSessionUrl: SafeResourceUrl | null = null;
  softKeyboardVisible = false;
  showFeesDropdown = false;
  contactlessDelivery = false;

  protected whileShown = new Subscription();
  private attempt: Promise<boolean> | null = null;
  /** A payment has gone out, and nobody could tell what has become of it. */
  private isInDoubt = false;
  /** The site was opened with this page, be it by a reload. */
  private isFirstPage = !this.router.navigated;
  /** The guest has come through the browser's history. */
  private readonly isReturn = this.router.currentNavigation()?.trigger === 'popstate';
  private schemesRequests = 0;

  constructor() {
    super();
    this.tipService.watchBasket();
  }

  override ionViewWillEnter(): void {
    this.whileShown.unsubscribe();
    this.whileShown = new Subscription();
    this.resetContainers();
    super.ionViewWillEnter();
    if (settingsStore.kountDeviceIdUrl) this.followKount(settingsStore.kountDeviceIdUrl);
    if (settingsStore.isMobileApp && this.platform.is('hybrid')) this.subscribeToKeyboard();
    const { basket, basketWasValidated } = this.appStateSelectors.snapshot;
    if (basketWasValidated) tabStorage.remove(KNOWN_PLACE); // they come from the bag's page, which names the restaurant
    if (!basket || this.isBagEmpty()) {
      // Back after an order: the pages on either side in the history are the empty bag already.
      void this.leaveWithoutFood(basket && !this.isReturn ? '/order/my-bag' : '/');
      return;
    }
    this.followGuest();
    void this.runBasketValidation();
  }

  ionViewDidLeave(): void {
    this.isFirstPage = false;
    this.release();
  }

  ngOnDestroy(): void {
    this.whileShown.unsubscribe();
  }

  subscribeToKeyboard(): void {
    this.whileShown.add(this.nativeShellService.keyboardOpen.subscribe((open) => (this.softKeyboardVisible = open)));
  }

  resetContainers(): void {
    this.error = null;
    this.validateError = null;
    this.dispatchForm = null;
    this.billingSchemes = [];
    this.payments.resetContainers();
  }

  async runBasketValidation(isUnpaid = false): Promise<void> {
    const visit = this.whileShown;
    const { basket, basketWasValidated, redirect } = this.appStateSelectors.snapshot;
    const isDue =
      !basketWasValidated || !redirect || redirect.startsWith('my-bag') || (!!basket && !linesKnown(basket));
    try {
      await this.appStateActions.validateBasket(isDue);
    } catch (failure) {
      if (!isUnpaid && sentPayment(basket, bagStateOf(failure) === 'placed')) return this.awaitOutcome(basket!);
      if (!visit.closed && !this.appStateSelectors.snapshot.basket)
        return this.leaveGoneBag(failure, !sentPayment(basket, true));
      this.onValidationError(failure);
      // A bag restored from storage shows only now that it is empty.
      if (!visit.closed && this.isBagEmpty()) await this.leaveWithoutFood('/order/my-bag');
      return;
    }
    if (visit.closed) return;
    this.followBasket(visit);
    if (!sentPayment(basket)) await this.settleTime(); // else the press tells of the payment first
  }

  /** The page was loaded anew while a payment was under way. */
  private async awaitOutcome(basket: Basket): Promise<void> {
    this.selectedLocation = this.appStateSelectors.snapshot.selectedLocation ?? null;
    if (await this.isOpen(basket)) await this.runBasketValidation(true);
  }

  /** The bag refuses everything once a payment has arrived that was under way when the page was loaded anew. */
  lookForOrder(refusal: unknown): void {
    const tellsOfBag = failureKind(refusal) === 'refusal' && failureStatus(refusal) !== 401; // which tells of the session
    const { basket } = this.appStateSelectors.snapshot; // a guest who has left the page may have begun another one
    if (this.attempt || !tellsOfBag || !sentPayment(basket)) return;
    this.checkoutBusy = this.attempt = this.isOpen(basket!)
      .then(() => false)
      .finally(() => (this.attempt = null)); // whoever presses Enter twice would be led there twice
  }

  /** Otherwise this leads to the order, or tells the doubt. */
  private async isOpen(basket: Basket): Promise<boolean> {
    try {
      return !(await this.confirmPlaced(basket));
    } catch (failure) {
      this.onValidationError(this.withoutButton(failure));
      return false;
    }
  }

  /** A doubt's own text says that it is safe to try again, which a guest without a button would take for a new order. */
  private withoutButton(failure: unknown): unknown {
    const isInDoubt = failure instanceof OrderInDoubt;
    return isInDoubt ? new OrderInDoubt(this.translateService.instant('Error.order_unheard')) : failure;
  }

  protected get mayLookAgain(): boolean {
    return this.validateError instanceof OrderInDoubt;
  }

  protected lookAgain(): void {
    this.validateError = null;
    void this.runBasketValidation();
  }

  onValidationError(error: unknown): void {
    this.validateError = error;
  }

  // --- Forms ---

  createForm(): void {
    const phone = this.phoneFormatterService.format(this.contactDetails?.contactdetails) ?? '';
    this.checkoutForm = contactForm(this.authentication, phone, this.getCustomEmailValidator());
  }

  createDispatchForm(): void {
    this.dispatchForm = this.newInstructionsForm(invalidCharValidator());
  }

  /** A brand may be choosier. */
  getCustomEmailValidator(): ValidatorFn {
    return () => null;
  }

  onPhoneChange(value: string): void {
    const formatted = this.phoneFormatterService.format(value) ?? '';
    if (formatted !== value) this.checkoutForm?.get('phone')?.setValue(formatted);
  }

  showFormErrors(): void {
    if (this.checkoutForm) this.formService.dirtyForm(this.checkoutForm);
    this.submitted = false;
    this.bringElementIntoView('colTop');
  }

  enabled(): true | 'disabled' {
    return this.checkoutForm?.valid && !this.submitted ? true : 'disabled';
  }

  isMaxCharacterLimit(control: string, length: number): boolean {
    return this.dispatchForm?.get(control)?.value?.length === length;
  }

  toggleContactlessDelivery(): void {
    this.contactlessDelivery = !this.contactlessDelivery;
    const instructions = this.dispatchForm?.get('specialInstructions');
    if (!this.contactlessDelivery) instructions?.setValue(null);
    else if (!instructions?.value) {
      instructions?.setValue(this.translateService.instant('Common.Labels.delivery_contactless_message'));
    }
  }

  // --- Payment methods ---

  /** Offers what the store accepts for this bag, with the guest's saved cards; `again` at the guest's own wish. */
  async initBillingSchemes(again = false): Promise<void> {
    const visit = this.whileShown;
    const request = ++this.schemesRequests;
    this.error = null;
    try {
      // Anew: the guest may have signed in or removed a card since.
      const schemes = await this.oloOrderingService.getBillingSchemes(this.basket!.id!, true);
      if (visit.closed || request !== this.schemesRequests) return;
      this.billingSchemes = this.getValidBillingSchemes(schemes);
    } catch (failure) {
      if (request !== this.schemesRequests) return;
      this.error = failureMessage(failure);
      this.billingSchemes = []; // those of another bag can't pay for this one
      this.payments.containers = []; // their section tells the failure and offers to try again
      if (again) this.lookForOrder(failure);
      return;
    }
    this.payments.containers = this.billingSchemes.flatMap((scheme) =>
      paymentPlaces(scheme, this.payInStoreMeetsRequirements(scheme)),
    );
    this.changeDetectorRef.detectChanges(); // each container's component exists only then
    this.payments.setDefaultPayment();
  }

  payInStoreMeetsRequirements(scheme: BillingScheme): boolean {
    return mayPayInStore(scheme, this.basket, this.selectedLocation);
  }

  getValidBillingSchemes(schemes: BillingScheme[]): BillingScheme[] {
    const { applePayService, digitalWalletService } = this;
    const isUsable = ({ name }: BillingScheme) => {
      if (name === 'Apple Pay') return applePayService.isAvailableForIOS() || applePayService.isAvailableForWEB();
      return name !== 'Google Pay' || !digitalWalletService || digitalWalletService.isGooglePaySupported();
    };
    return withFirst(withoutExcluded(schemes).filter(isUsable), 'Apple Pay', 'Google Pay');
  }

  async addPaymentMethod(type: string, name?: string): Promise<void> {
    try {
      await Promise.all(this.payments.validPayments(true, type));
    } catch (failure) {
      this.loggerService.log('error validating all payments ', failure);
      return;
    }
    const billingScheme = this.billingSchemes.find((scheme) => scheme.type === type && (!name || scheme.name === name));
    if (billingScheme) this.payments.add(type, billingScheme);
  }

  /** The pay button of a method that places the order itself. */
  async submitMethod(method: PaymentMethodBase): Promise<void> {
    if (!this.canCheckout(!this.appStateSelectors.snapshot.authentication)) return this.showFormErrors();
    try {
      if (method.type === PaymentType.External) {
        await this.applePayService.checkout(this.basket!, method, this.getApplePayCheckoutHandler(method));
      } else if (method.type === PaymentType.Prepaid) {
        await this.prepaidRef.checkout(this.basket, method, this.getPrepaidCheckoutHandler(method));
      }
    } catch (failure) {
      method.deselect();
      const isCancelled = failure === NOT_COMPLETED || (failure as { type?: string } | null)?.type === 'cancel';
      if (isCancelled) return;
      this.showFailure(failure);
      throw failure;
    }
  }

  getApplePayCheckoutHandler(method: PaymentMethodBase) {
    return this.handlerOf(method);
  }

  getPrepaidCheckoutHandler(method: PaymentMethodBase) {
    return this.handlerOf(method);
  }

  supportsGiftCard(): BillingScheme | undefined {
    return this.billingSchemes.find(({ type }) => type === PaymentType.GiftCard);
  }

  toggleNewCCForm(): void {
    this.payments.toggleNewCCForm((form) => this.formService.dirtyForm(form));
  }

  hasSavedCC(): boolean {
    return !!this.authentication && this.payments.hasSavedCC();
  }

  applePayExists(): boolean {
    return this.payments.methods.some(({ applePayForm }) => applePayForm);
  }

  triggerApplePay(): void {
    if (!this.applePayExists()) return;
    this.payments.methods.find((method) => this.payments.isApplePaymentContainer(method))?.triggerSubmitEvent();
  }

  // --- Placing the order ---

  /** What the guest has yet to find a payment for; null without a bag. */
  getRemainingBalance(): number | null {
    return this.openAmountBeside(this.payments.chosen.filter(({ paymentForm }) => paymentForm?.valid));
  }

  /** A wallet has told who a guest is: then only the money counts. */
  canCheckout(guestIsKnown = false): boolean {
    const isPaid = (this.getRemainingBalance() ?? 0) <= 0;
    if (guestIsKnown) return isPaid;
    return isPaid && this.instructionsStand() && !this.dispatchError && !!this.checkoutForm?.valid;
  }

  getPaymentUserInfo(payer: ApplePayPayer | null | undefined, isGuest: boolean): ApplePayPayer {
    if (isGuest && isFilled(payer)) return payer;
    const { firstName, lastName, email, phone } = this.checkoutForm!.value;
    return { firstname: firstName.trim(), lastname: lastName.trim(), emailaddress: email, contactnumber: phone };
  }

  /**
   * Places the order and leads on to its confirmation; rejects when it was refused. False when none was sent, since a form is
   * not filled in or the guest has left. Called again meanwhile, it gives the running attempt: nobody pays twice.
   */
  submit(payload?: unknown, payer?: ApplePayPayer | null, method?: PaymentMethodBase): Promise<boolean> {
    this.attempt ??= this.tryToOrder(payload, payer, method).finally(() => {
      this.attempt = null;
      this.submitted = false;
    });
    return this.attempt;
  }

  async registerEvents(entries: PaymentBillingAccount[]): Promise<void> {
    const { lastSessionOrder } = this.appStateSelectors.snapshot;
    const ordered = lastSessionOrder?.basket ?? this.basket;
    const products = (ordered?.products ?? []).map((basketProduct) => {
      return new ProductPair({ categoryProduct: this.getMenuProduct(basketProduct), basketProduct });
    });
    const paymentType = this.payments.getPaymentType();
    this.eventStateActions.checkout(
      new CheckoutEvent({ location: this.selectedLocation, lastSessionOrder, products, paymentType }),
    );
    const card = this.payments.chosen.find(({ creditCardForm }) => creditCardForm);
    for (const event of newCardEvents(entries, card, paymentType)) this.eventStateActions.genericEvent(event);
    for (const event of campaignEvents()) this.eventStateActions.genericEvent(event);
  }

  constructAndPrintReceipt(basket: Basket): void {
    const receipt = receiptHtml(basket);
    if (receipt) void this.himService.executePrint(receipt);
  }

  // --- What the screen shows ---

  async showTimeModeSelection(mode?: OrderSetupStep): Promise<void> {
    try {
      await this.openOrderSetup(mode);
    } catch {
      return; // closed without a change, or not opened
    }
    this.refreshWaitTime();
  }

  getTimeLabel(): string {
    const basket = this.basket!;
    if (basket.inLaterMode() && !basket.timewanted) return '---';
    if (basket.inASAPMode() && settingsStore.showTimeReadyRange) return 'ASAP';
    return this.globalService.getWaitTimeLabel(this.selectedLocation, basket, true)[1];
  }

  getMenuProduct({ productId }: BasketProduct): Product | null {
    return ProductService.findProductByProperty('id', productId, this.selectedMenu);
  }

  getCategoryByMeta(key: string, value: string): Category | undefined {
    return this.selectedMenu?.getCategoryByMeta(key, value)[0];
  }

  getFullAddress(): string {
    const { selectedLocation: store, basket } = this;
    return store && basket ? this.orderService.getFullAddress(store, basket) : '';
  }

  bringElementIntoView(id: string): void {
    if (this.content) this.utilService.scrollElementIntoView(this.content, id, 'checkoutPage');
  }

  errorsScroll(): void {
    setTimeout(() => document.querySelector('header.cart-header')?.scrollIntoView({ behavior: 'smooth' }));
  }

  setLoading(loading: boolean): void {
    this.loading = loading;
  }

  toggleFeesDropdown(): void {
    this.showFeesDropdown = !this.showFeesDropdown;
  }

  displayServiceFeeModal(fee?: Fee): void {
    const text = (key: string) => this.translateService.instant(key);
    this.appStateActions.openAlertModal(
      new AlertContent({
        title: text(fee?.description || 'Common.Labels.Information'),
        description: [text(fee?.note || 'Common.Labels.maintenance_fee_message')],
        button: 'Got It',
        systemAlert: true,
      }),
    );
  }

  async handleLogout(): Promise<void> {
    this.appStateActions.setRedirect('/account/login');
    await this.appStateActions.userLoggedOut();
    await this.router.navigateByUrl('/account/login');
  }

  // --- What a brand may do otherwise ---

  protected openOrderSetup(mode?: OrderSetupStep, _hours?: number): Promise<unknown> {
    return this.sharedComponentService.showTimeModeSelection(mode);
  }

  /** Asks for another time while the kitchen has too little; false when the guest closes the question. */
  protected async settleTime(): Promise<boolean> {
    if (!this.needsTime) return true;
    const hours = this.missingNotice;
    const result = await this.openOrderSetup('time', hours).catch(() => null);
    if (hours && valueAt(result, 'confirmed')) keepPrepTime(hours);
    return !!result && this.settleTime();
  }

  /** Whether the order may be sent; else the forms show why not. */
  protected mayOrder(payer: ApplePayPayer | null | undefined): boolean {
    return this.canCheckout(!this.appStateSelectors.snapshot.authentication && isFilled(payer));
  }

  /** Has every payment method checked, and collects what it contributes. */
  protected async prepareOrder(
    payload?: unknown,
    payer?: ApplePayPayer | null,
    method?: PaymentMethodBase,
  ): Promise<OrderAttempt> {
    await Promise.all(this.payments.validPayments(false, undefined, method));
    const entries = await Promise.all(this.payments.submitPayments(payload, method, payer));
    const amounts = entries.map((entry) => entry?.amount ?? 0);
    if (openAmount(this.basket!.total ?? 0, amounts) < 0)
      throw new GuestError(this.translateService.instant('Error.wallet.amount_changed'));
    const submission = new OrderSubmission({
      ...this.formDetails(payer),
      billingaccounts: entries.filter(Boolean),
    });
    return { submission, place: this.payments.getCheckoutOverrideFuncFromPaymentContainer(submission) };
  }

  /** What the contact form adds to an order, however that is paid. */
  protected formDetails(payer?: ApplePayPayer | null): ApplePayPayer & Pick<OrderSubmission, 'guestoptin'> {
    const contact = this.getPaymentUserInfo(payer, !this.appStateSelectors.snapshot.authentication);
    return { ...contact, guestoptin: this.checkoutForm!.value.guestoptin };
  }

  /** The order was placed or refused. */
  protected attemptEnded(): void {}

  protected async reportOrder({ billingaccounts }: PaymentSubmission): Promise<void> {
    await this.registerEvents(billingaccounts ?? []);
  }

  protected async renewBasket(): Promise<void> {
    if (!settingsStore.isMobileApp) await this.appStateActions.createBasket(this.selectedLocation!);
  }

  protected showFailure(failure: unknown): void {
    this.error = this.utilService.extractErrorMessage(failure);
    this.bringElementIntoView('colTop');
  }

  /** The order is placed, and the guest sees so at once. Whatever fails from here on is logged, and nothing is waited for. */
  protected async afterOrder(_order: Order, submission: PaymentSubmission, receipt: Basket): Promise<void> {
    await this.onward('order not reported', () => this.reportOrder(submission));
    this.release();
    if (settingsStore.isKiosk && settingsStore.supportsHIM) this.constructAndPrintReceipt(receipt);
    // At once: whoever reads the ordered bag in the background would tell the guest that it is "already placed".
    this.appStateActions.clearBasket();
    await this.leaveFor('/order/confirmation');
    if (this.appStateSelectors.snapshot.authentication) {
      void this.onward('recent orders not read', () => this.appStateActions.getRecentOrders(true));
    }
    void this.beginNextBasket();
  }

  private async beginNextBasket(): Promise<void> {
    await this.onward('no new basket', () => this.renewBasket());
    if (settingsStore.resetTipAfterCheckout) {
      await this.onward('unable to reset tip', () => this.tipService.applyDefaultTip());
    }
  }

  /** Ends what runs for the page only while it is shown. */
  protected release(): void {
    this.appStateActions.setBasketWasValidated(false);
    this.whileShown.unsubscribe();
  }

  protected async onward(problem: string, step: () => unknown): Promise<void> {
    try {
      await step();
    } catch (failure) {
      this.loggerService.error(problem, failure);
    }
  }

  protected openAmountBeside(methods: PaymentMethodBase[]): number | null {
    if (!this.basket) return null;
    return openAmount(
      this.basket.total ?? 0,
      methods.map((method) => method.getAmount()),
    );
  }

  protected newInstructionsForm(...textChecks: ValidatorFn[]): FormGroup {
    const { buildingInstructionsLength: building, specialInstructionsLength: specialInstructions } = this;
    return instructionsForm(this.basket?.deliveryaddress, { building, specialInstructions }, ...textChecks);
  }

  protected instructionsStand(): boolean {
    return !this.dispatchForm || this.dispatchForm.valid;
  }

  /** A sheet must not tell the guest of an order that was never sent. */
  private handlerOf(method: PaymentMethodBase) {
    return async (token: unknown, payer: ApplePayPayer): Promise<void> => {
      if (!(await this.submit(token, payer, method))) return Promise.reject(NOT_COMPLETED);
    };
  }

  private async tryToOrder(
    payload?: unknown,
    payer?: ApplePayPayer | null,
    method?: PaymentMethodBase,
  ): Promise<boolean> {
    const visit = this.whileShown;
    const known = tabStorage.getJson<Place>(KNOWN_PLACE);
    const shown = this.basket!;
    this.submitted = true;
    this.error = null;
    this.dispatchError = null;
    try {
      if (this.isInDoubt && (await this.confirmPlaced(this.basket!))) return true;
      if (!linesKnown(this.basket!)) {
        const read = await inTime(this.appStateActions.getBasket(true), PATIENCE, null).catch(() => null);
        const unread = new GuestError(this.translateService.instant('Error.wallet.amount_unknown'));
        // Looking for an order would read the bag after all, and the next press would pay for what the guest wasn't told.
        if (!read) return this.attemptFailed(unread, visit, !sentPayment(shown));
      }
      await this.sendInstructions();
      const news = newsOf(shown, this.basket!);
      if (news) throw new GuestError(this.translateService.instant(news));
    } catch (failure) {
      return this.attemptFailed(failure, visit, false);
    }
    if (!this.mayOrder(payer)) {
      this.showFormErrors();
      return false;
    }
    await this.readBeforeClosing();
    if (visit.closed) return false;
    if (this.needsTime) {
      const isSettled = await this.settleTime();
      if (isSettled) this.showFailure(new GuestError(this.translateService.instant('Error.time_changed')));
      return false; // they pay for a time that they have seen
    }
    const ordered = this.basket!;
    let submission: PaymentSubmission | undefined;
    let order: Order;
    try {
      const attempt = await this.prepareOrder(payload, payer, method);
      if (visit.closed) return false; // the guest has gone back, and may be changing the bag
      if (this.hasMovedFrom(known)) return false; // they are just being told
      submission = attempt.submission;
      order = await this.appStateActions.checkout(submission, attempt.place ?? undefined, shown.total);
    } catch (failure) {
      return this.attemptFailed(failure, visit, !!submission);
    } finally {
      this.attemptEnded();
    }
    await this.afterOrder(order, submission, ordered);
    return true;
  }

  /**
   * Tells the guest, and rejects with the failure. The facade has looked at the bag when a payment was sent; else that is done
   * here, since the bag may have been ordered before or in another tab: then this leads on to the order, and gives true.
   */
  private async attemptFailed(failure: unknown, visit: Subscription, wasSent: boolean): Promise<boolean> {
    this.isInDoubt = failure instanceof OrderInDoubt && !!sentPayment(this.basket); // else of an earlier bag's order
    const isLookedAt = wasSent || this.isInDoubt;
    if (!isLookedAt && (await this.confirmPlaced(this.basket!).catch(() => false))) return true;
    if (!this.appStateSelectors.snapshot.basket) {
      await this.leaveGoneBag(failure);
      return false;
    }
    this.showFailure(failure);
    if (visit.closed) this.tellAbsentGuest(failure);
    throw failure;
  }

  /** Leads to the confirmation when the bag turns out to be ordered; false when it is open. */
  private async confirmPlaced(basket: Basket): Promise<boolean> {
    const submission = this.checkoutForm?.valid ? this.getPaymentUserInfo(null, false) : {};
    const order = await this.appStateActions.findOrder(basket, submission);
    if (order) await this.afterOrder(order, submission, basket);
    return !!order;
  }

  /** A guest who has gone back doesn't see this page's message, and would wait for their food. */
  private tellAbsentGuest(failure: unknown): void {
    const isInDoubt = failure instanceof OrderInDoubt || sentPayment(this.basket);
    const title = isInDoubt ? 'Error.order_not_confirmed' : 'Error.order_not_placed';
    this.appStateActions.openAlertModalWith(this.translateService.instant(title), this.error ?? '');
  }

  private get needsTime(): boolean {
    return !!this.basket && (lacksTime(this.basket) || !!this.missingNotice);
  }

  /** The first time on offer can leave the kitchen just its notice: it holds while the guest fills in the form. */
  private get missingNotice(): number {
    return missingNotice(this.basket, this.selectedLocation, null, 15);
  }

  /** What was as soon as possible when the bag was read may be the next day's by now. */
  private async readBeforeClosing(): Promise<void> {
    const { basket, selectedLocation: store } = this;
    if (!store || basket?.timemode !== 'asap') return;
    const ready = basket.getCurrentTime().add((basket.leadtimeestimateminutes ?? 0) + 1, 'minute');
    if (isWithin(rangesOf(store, basket.getCalendarKey()), ready)) return;
    const read = this.appStateActions.getBasket(true);
    await inTime(read, PATIENCE, null).catch(() => null); // the payment tells of a line that is down
  }

  private async sendInstructions(): Promise<void> {
    if (!this.dispatchForm?.valid) return;
    const { building, specialInstructions } = this.dispatchForm.value;
    const address = new DeliveryAddress({
      ...this.basket!.deliveryaddress,
      id: 0,
      building,
      specialinstructions: specialInstructions,
    });
    try {
      const tooSlow = new GuestError(this.translateService.instant('Error.wallet.amount_unknown'));
      await inTime(this.appStateActions.setDeliveryInstructions(address), PATIENCE, tooSlow);
    } catch (failure) {
      this.dispatchError = { ...(failureBody(failure) as object), message: failureMessage(failure) };
      throw failure;
    }
  }

  /** The server no longer knows the bag. Said of one that was paid for long ago, it would invite a second order. */
  private async leaveGoneBag(failure: unknown, isTold = true): Promise<void> {
    this.release();
    const { openAlert, selectedLocation } = this.appStateSelectors.snapshot;
    if (isTold && !openAlert)
      this.appStateActions.openAlertModalWith("We're Sorry", failureMessage(this.withoutButton(failure)), 'Ok');
    const { slug } = this.selectedLocation ?? selectedLocation ?? {};
    await this.router.navigateByUrl(slug ? `/location/${slug}/menu` : '/');
  }

  /** Reloaded between the order and its confirmation, or while that came up, a guest would believe that nothing was ordered. */
  private async leaveWithoutFood(address: string): Promise<void> {
    const { lastSessionOrder, confirmationPageViewed } = this.appStateSelectors.snapshot;
    const payment = this.isFirstPage && sentPayment(lastSessionOrder?.basket);
    const isNew = payment && Date.now() - payment.at < JUST_NOW;
    const isUnseen = lastSessionOrder && !confirmationPageViewed;
    await this.leaveFor(isNew || isUnseen ? '/order/confirmation' : address);
  }

  /** In this page's place in the history: without food, going back to it leads nowhere. */
  private async leaveFor(address: string): Promise<void> {
    await this.router.navigateByUrl(address, { replaceUrl: true });
  }

  private isBagEmpty(): boolean {
    const { basket } = this.appStateSelectors.snapshot;
    return !!basket?.isEmpty();
  }

  private followKount(address: string): void {
    this.whileShown.add(
      this.appStateSelectors.kountSessionId.subscribe((session) => {
        this.kountSessionUrl = this.sanitizer.bypassSecurityTrustResourceUrl(`${address}${session}`);
      }),
    );
  }

  private followGuest(): void {
    const guests = this.appStateSelectors.authentication.pipe(
      map((user) => user ?? null),
      distinctUntilChanged((one, other) => one?.userguid === other?.userguid),
      tap((user) => this.showGuest(user)),
      switchMap((user) => (user ? from(this.readContactDetails()) : of(null))),
    );
    this.whileShown.add(
      guests.subscribe((details) => {
        this.contactDetails = details;
        this.createForm();
      }),
    );
  }

  /** Saved cards come and go with the guest. */
  private showGuest(user: User | null): void {
    if (this.authentication && !user) void this.tellSignedOut();
    this.authentication = user;
    if (!this.payments.containers?.length) return;
    this.payments.containers = [];
    void this.initBillingSchemes();
  }

  /** A session can end by itself, even at a press. The bag goes on as a copy that forgets how and when they wanted it. */
  private async tellSignedOut(): Promise<void> {
    const { attempt } = this;
    const basket = this.basket ?? this.appStateSelectors.snapshot.basket; // a page loaded anew gets its own later
    const isOrdered = await attempt?.catch((failure: unknown) => failure instanceof OrderInDoubt); // which may be
    if (isOrdered || this.appStateSelectors.snapshot.authentication) return; // or they have signed in again
    await this.appStateActions.clearAuthentication(); // waits for the copy; a bag that was ordered is given up
    const { basket: copy, logout } = this.appStateSelectors.snapshot;
    const payment = sentPayment(basket, copy?.id === basket?.id); // a copied bag was open: an old payment never reached it
    if (!copy || (payment && !payment.hasLeftOpen)) return;
    const atOwnWish = !attempt && logout;
    if (atOwnWish && basket?.isInStorePickup() && basket.inASAPMode()) return; // the copy is the same
    const text = (key: string): string => this.translateService.instant(key);
    const title = atOwnWish ? 'Common.Labels.heads_up' : 'Error.signed_out';
    const message = atOwnWish || payment ? 'Error.choose_again' : 'Error.signed_out_bag';
    this.appStateActions.openAlertModalWith(text(title), text(message));
  }

  private async readContactDetails(): Promise<ContactDetails | null> {
    try {
      return (await this.appStateActions.getContactDetails())?.payload ?? null;
    } catch {
      return null; // reported already; the guest types the number
    }
  }

  private followBasket(visit: Subscription): void {
    const baskets = this.appStateSelectors.basket.pipe(filter((basket): basket is Basket => !!basket));
    visit.add(baskets.subscribe((basket) => this.showBasket(basket)));
    // Signing in or another store brings another bag, with payment methods of its own.
    const others = baskets.pipe(
      distinctUntilChanged((one, other) => one.id === other.id && one.vendorid === other.vendorid),
    );
    visit.add(others.subscribe((basket) => void this.showStore(basket, visit)));
    visit.add(baskets.pipe(filter(linesKnown)).subscribe(() => void this.tellMoved()));
    const gone = this.appStateSelectors.basket.pipe(filter((basket) => !basket && !this.submitted)); // else the attempt tells
    visit.add(gone.subscribe(() => void this.leaveWithoutFood('/')));
  }

  protected showBasket(basket: Basket): void {
    this.basket = basket;
    this.refreshWaitTime();
    if (!basket.isDelivery()) this.dispatchForm = null;
    else if (!this.dispatchForm) this.createDispatchForm();
  }

  /** A look at another restaurant's menu, in another window or before the way back, has brought the bag there. */
  private async tellMoved(): Promise<void> {
    if (this.hasMovedFrom(tabStorage.getJson(KNOWN_PLACE))) {
      await this.appStateActions._tellMoved().catch(() => undefined); // the page itself names the restaurant
      await this.appStateActions.leftBehindRead();
    }
    const { id, vendorid } = this.basket!;
    tabStorage.setJson(KNOWN_PLACE, { id, vendorid } satisfies Place);
  }

  private hasMovedFrom(known: Place | null): boolean {
    return known?.id === this.basket?.id && known?.vendorid !== this.basket?.vendorid;
  }

  private async showStore(basket: Basket, visit: Subscription): Promise<void> {
    const known = await this.appStateActions.getLocation(basket.vendorid!, false).catch(() => null);
    if (visit.closed || this.basket?.vendorid !== basket.vendorid) return;
    const store = known ?? basket.restaurant;
    if (!store) return this.onValidationError(new GuestError('Failed to load location information.'));
    this.selectedLocation = store;
    this.refreshWaitTime();
    void this.showMenu(store, visit);
    void this.initBillingSchemes();
    this.loaded = true;
  }

  private async showMenu(store: Restaurant, visit: Subscription): Promise<void> {
    const action = await this.appStateActions.getMenu(store).catch(() => null); // reported already
    if (!visit.closed) this.selectedMenu = action?.payload ?? store.menu ?? null;
  }

  private refreshWaitTime(): void {
    if (!this.basket) return;
    this.waitTimeLabel = this.globalService.getWaitTimeLabel(this.selectedLocation, this.basket, true);
  }
}

/** The text for what the page has named otherwise until now: a change whose answer was lost may have been made. */
function newsOf(shown: Basket, now: Basket): string | null {
  if (now.total !== shown.total) return 'Error.wallet.amount_changed';
  if (now.deliverymode !== shown.deliverymode) return 'Order.bag_changed';
  return now.timewanted?.valueOf() === shown.timewanted?.valueOf() ? null : 'Error.time_changed';
}

function isFilled(payer: ApplePayPayer | null | undefined): payer is ApplePayPayer {
  return !!payer && Object.keys(payer).length > 0;
}
