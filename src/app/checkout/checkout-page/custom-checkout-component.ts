/*
 * Runs the checkout page: it gathers contact, instructions and payments, decides when the order
 * button works, and adds wallets, catering, dine-in and the mailing list to the steps of its base
 * class. A press goes through doSubmit() to the inherited submit(), which relies on the overrides
 * here to check, prepare, report and follow up the order. Whether a wallet pays is told by
 * wallets.activeDigitalSubmission, which mayOrder() and prepareOrder() read and doSubmit() clears
 * at the end. The amounts and times on screen are worked out anew in showBasket() whenever the
 * base shows a basket.
 */
import { NgTemplateOutlet } from '@angular/common';
import { HttpClient } from '@angular/common/http';
import { Component, type DoCheck, ElementRef, inject } from '@angular/core';
import { FormControl, type FormGroup, ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { AccountFieldComponent } from '../../account/fields/account-field-component';
import { focusFirstInvalid } from '../../account/fields/form-elements';
import type { CostLine } from '../../bag/bag-page/cost-lines';
import { CustomBasketCardComponent } from '../../bag/basket-card/custom-basket-card-component';
import { DineInPermissionService } from '../../bag/order-setup/dine-in-permission-service';
import type { OrderSetupStep } from '../../bag/order-setup/mode-selection-base';
import { SharedOrderingService } from '../../bag/order-setup/shared-ordering-service';
import { BillComponent } from '../../bag/receipt/bill-component';
import { OrderSummaryComponent } from '../../bag/receipt/order-summary-component';
import { ReceiptComponent } from '../../bag/receipt/receipt-component';
import type { Basket } from '../../core/models/basket/basket';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import { GiftCardBalance } from '../../core/models/payment/gift-card-balance';
import type { Order } from '../../core/models/orders/order';
import type { PaymentContainer } from '../payment-method/payment-container';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { addressText } from '../../core/util/addresses/address-text';
import { deviceStorage } from '../../core/util/browser-storage';
import { onCateringSite } from '../../core/util/addresses/catering-site';
import { failureMessage } from '../../core/util/failures';
import { RadarTripService } from '../../orders/arrival/radar-trip-service';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CustomDefaultBusyComponent } from '../../ui/busy/custom-default-busy-component';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { StickyColumnDirective } from '../../ui/layout/sticky-column-directive';
import { CustomPaymentMethodComponent } from '../payment-method/custom-payment-method-component';
import { isCardFilledIn } from '../payment-method/payment-forms';
import type { PaymentMethodBase } from '../payment-method/payment-method-base';
import { PaymentType } from '../payment-method/payment-type';
import type { PciValidation } from '../payment-method/secure-fields/pci-proxy-fields';
import { storeCountry } from '../payment-method/store-country';
import type { ApplePayPayer } from '../wallets/apple-pay-service';
import { applePayWindow } from '../wallets/apple-pay-session';
import { offersApplePay } from '../wallets/offers-apple-pay';
import { cateringPurchaseEvent } from './catering-purchase-event';
import { checkoutCosts } from './checkout-costs';
import { CheckoutPageBase, type OrderAttempt } from './checkout-page-base';
import { CONTACT_FIELDS, INSTRUCTION_FIELDS } from './contact-fields';
import { DigitalWallets } from './digital-wallets';
import { EnteredContact } from './entered-contact';
import { hasPhoneWallet } from './olo-pay-plugin';
import { withFirst, withoutExcluded } from './payment-places';

/** Milliseconds for which a press waits for a guest who is in the phone's settings: the food is for now. */
const PRESS_HOLDS = 5 * 60_000;

/** Read when the guest arrives: how long they were on their way. */
const PLACED_KEY = 'dineInOrderPlacedTime';

/** The checkout page at "/order/checkout". */
@Component({
  selector: 'app-custom-checkout',
  imports: [
    AccountFieldComponent,
    BillComponent,
    BusyDirective,
    CustomBasketCardComponent,
    CustomDefaultBusyComponent,
    CustomFooterComponent,
    CustomPaymentMethodComponent,
    IonContent,
    NgTemplateOutlet,
    OrderSummaryComponent,
    ReactiveFormsModule,
    ReceiptComponent,
    RouterLink,
    ShowFooterDirective,
    StickyColumnDirective,
    StoreCurrencyPipe,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-checkout-component.html',
  styleUrls: ['../../bag/order-page.scss', './custom-checkout-component.scss'],
})
export class CustomCheckoutComponent extends CheckoutPageBase implements DoCheck {
  protected readonly dineInPermissionService = inject(DineInPermissionService);
  protected readonly radarTripService = inject(RadarTripService);
  protected readonly sharedOrderingService = inject(SharedOrderingService);
  protected readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  protected readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly httpClient = inject(HttpClient);
  private readonly enteredContact = inject(EnteredContact);
  /**
   * The host element bounds the search for the first invalid field in showFormErrors().
   */
  readonly screen = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * The wallets get the page itself and hold on to it, so they have to be released with it, in
   * release() and ngOnDestroy().
   */
  readonly wallets = new DigitalWallets(this);

  protected readonly contactFields = CONTACT_FIELDS;
  protected readonly instructionFields = INSTRUCTION_FIELDS;
  protected readonly privacyPath = '/privacy-policy';
  protected readonly noticePath = '/privacy-policy/#collect';
  /** Whether the page stands in one column. */
  protected readonly inOneColumn = matchMedia('(max-width: 1023px)');

  /**
   * Once true it stays true for the life of this component; ionViewWillEnter() can set it but not
   * take it back.
   */
  isCateringMenu = false;
  canApplePay = false;
  /**
   * The two flags say whether the form for a new gift card or credit card is unfolded; both begin
   * folded at every entry.
   */
  giftCardPaymentContainerToggled = false;
  creditCardPaymentContainerToggled = false;
  /** When a later order is ready. */
  laterTime = '';
  /**
   * Kept as a field and filled in showBasket(), so the template needn't build the lines at each
   * change detection.
   */
  costs: CostLine[] = [];

  /** Taps that wait for the guest's permissions: only the last one counts. */
  private dineInTaps = 0;

  /**
   * Ionic may keep the page alive between visits, so whatever belongs to one visit is set here and
   * not in the constructor. The flags are reset before the base begins its own entry.
   */
  override ionViewWillEnter(): void {
    this.isCateringMenu ||= onCateringSite();
    this.giftCardPaymentContainerToggled = false;
    this.creditCardPaymentContainerToggled = false;
    super.ionViewWillEnter();
    this.canApplePay = offersApplePay(this.localAppStateSelectors.snapshot.adminOptions);
    if (settingsStore.isMobileApp) this.followPermissions();
    if (settingsStore.debugAlertCheckoutVendorId) this.showVendorId();
  }

  /** Any click may change what a wallet has to pay. */
  ngDoCheck(): void {
    // Angular calls this at each change detection that reaches the page, so refresh() has to stay
    // cheap when nothing has changed.
    this.wallets.refresh();
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    this.wallets.release();
  }

  // --- Placing the order ---

  /** Every way to place the order begins here. */
  async doSubmit(payload?: unknown, payer?: ApplePayPayer | null, method?: PaymentMethodBase): Promise<void> {
    // A press during a running wallet payment or order ends here quietly. Two dine-in taps can
    // both pass this line while they wait for permissions; mayFollowGuest() then picks the last
    // one.
    if (this.wallets.digitalWalletInProgress || this.submitted) return;
    const needsPermissions = settingsStore.isMobileApp && this.basket?.deliverymode === 'dinein';
    if (needsPermissions && !(await this.mayFollowGuest())) {
      // The flag must not outlive a tap that places no order, or the next press on the ordinary
      // button would be treated as a wallet's payment.
      this.wallets.activeDigitalSubmission = null;
      return;
    }
    const attempt = this.submit(payload, payer, method);
    // The busy display gets the attempt itself, so it lasts exactly as long as the order is under
    // way.
    this.checkoutBusy = attempt;
    // Failures end here: doSubmit() resolves even when the order was refused, and callers must
    // look at the page's state for the outcome.
    await attempt.catch(() => {
      // the page shows why
    });
    this.wallets.activeDigitalSubmission = null;
  }

  /** Shows what is missing for following a dine-in guest, and waits until they come back from the phone's settings. */
  async dineinPermissionChecks(): Promise<void> {
    try {
      // This call logs its own failures and doesn't throw, so the page goes on to wait for the
      // guest's return even if a permission dialog was refused.
      await this.requestLocationPermission();
      await this.nativeShellService.waitForResume();
    } catch (failure) {
      this.loggerService.error('Error in checking permissions in app:', failure);
    }
  }

  async requestLocationPermission(): Promise<void> {
    try {
      await this.dineInPermissionService.requiredDineInConditionalChecks();
    } catch (failure) {
      this.loggerService.error('Error requesting location permission:', failure);
    }
  }

  /** Takes the guest into the mailing list that they agreed to. Nobody waits for it. */
  async sendeClubSignUp(): Promise<void> {
    // Missing contact fields become empty strings, because the request needs a text for each
    // parameter.
    const { emailaddress: email = '', firstname = '', lastname = '' } = this.getPaymentUserInfo(null, false);
    // The bag's own restaurant goes first; the selected one is a fallback for a bag that doesn't
    // carry it.
    const restaurant = this.basket?.restaurant?.extref ?? this.selectedLocation?.extref ?? '';
    const params = { email, first_name: firstname, last_name: lastname, restaurant_extref: restaurant };
    const problem = 'sendeClubSignUp() exception:';
    try {
      const address = `${settingsStore.apiBaseUrl}/punchh/eclub-guest-signup`;
      // HttpClient sends the request when it is subscribed to, which firstValueFrom() does.
      const answer = await firstValueFrom(this.httpClient.get<{ statusCode?: number }>(address, { params }));
      // The service can answer with a failure inside a successful HTTP response, so the status in
      // the body is checked too. Both kinds of failure are logged and go no further, since the
      // order doesn't depend on them.
      if (answer?.statusCode !== 200) this.loggerService.error(problem, answer);
    } catch (failure) {
      this.loggerService.error(problem, failure);
    }
  }

  override getRemainingBalance(): number | null {
    // Null means that the amount isn't known; the two checks below count it as 0.
    return this.openAmountBeside(this.payments.chosen);
  }

  /**
   * One usable method is enough here. Whether the methods together cover the total is a separate
   * question, which shouldDisableOrderButton() settles through the remaining balance.
   */
  paymentContainersAreValid(): boolean {
    // Before the containers exist there is nothing to judge, so the payment counts as valid when
    // nothing is left to pay.
    if (!this.payments.containers) return (this.getRemainingBalance() ?? 0) <= 0;
    return this.payments.methods.some((method) => {
      const { creditCardForm, savedCreditCardForm, giftCardForm, savedGiftCardForm } = method;
      // A saved card's form may be valid without being picked, so both are asked for.
      const isChosen = (saved: FormGroup | null) => !!saved?.valid && saved.value.selected;
      // If there is a form for a new card, it alone decides, and the saved card isn't looked at. A
      // gift card is accepted through either form.
      if (method.isCreditCard()) return creditCardForm ? isCardFilledIn(creditCardForm) : isChosen(savedCreditCardForm);
      if (method.giftCardTypes.includes(method.type ?? '')) return !!giftCardForm?.valid || isChosen(savedGiftCardForm);
      return method.isSelected && !method.isApplePay() && !method.isPrepaid(); // these two have buttons of their own
    });
  }

  shouldDisableOrderButton(): boolean {
    // With a total of 30 and payments of 25, 5 stay open and the button is off. A rest of 0 or
    // below passes this line.
    if ((this.getRemainingBalance() ?? 0) > 0 || !this.formIsValid()) return true;
    // A total of exactly 0 needs no payment method. Without a basket the total is undefined, which
    // is not 0, so the payments are still checked.
    return this.basket?.total !== 0 && !this.paymentContainersAreValid();
  }

  getStoreCountryCode(): string {
    return storeCountry(this.selectedLocation, this.basket);
  }

  getStoreCurrencyCode(): string {
    // A country other than 'US' gets the Canadian currency if the settings name one; without that
    // setting the result is 'USD' as well.
    const isCanadian = this.getStoreCountryCode() !== 'US';
    return (isCanadian && settingsStore.canadianCurrency) || 'USD';
  }

  override bringElementIntoView(id: string): void {
    if (this.content) this.utilService.scrollElementIntoView(this.content, id, 'checkout-page');
  }

  // --- Forms ---

  override createForm(): void {
    // Signed-in guests keep the form of the base class. Others get the mailing list box, ticked at
    // first. Outside a kiosk a form kept from an earlier visit then replaces the new one, so what
    // they had typed comes back; if none was kept, the new form is stored for the next visit.
    super.createForm();
    if (this.authentication) return;
    const form = this.checkoutForm!;
    const eClub = new FormControl(true);
    form.addControl('eClub', eClub);
    eClub.valueChanges.subscribe((guestoptin) => form.patchValue({ guestoptin })); // one box for both lists
    // Not at a kiosk, where the next guest may go on with this bag.
    if (!settingsStore.isKiosk) this.checkoutForm = this.enteredContact.form ??= form;
  }

  override createDispatchForm(): void {
    this.dispatchForm = this.newInstructionsForm();
  }

  formIsValid(): boolean {
    // A form that hasn't been built yet counts as invalid, so the order can't go ahead without it.
    return !!this.checkoutForm?.valid;
  }

  override showFormErrors(): void {
    // The base marks the errors first; after that the focus moves to the first field that has one.
    super.showFormErrors();
    if (this.checkoutForm) focusFirstInvalid(this.screen, this.checkoutForm);
  }

  /** A click on a wallet's button that the contact form doesn't allow yet. */
  digitalClick(event: Event): void {
    // With a valid form the click is left alone and reaches the wallet. Otherwise it is stopped on
    // its way and its default action cancelled, and the guest sees the errors instead of a payment
    // sheet.
    if (this.formIsValid()) return;
    event.stopPropagation();
    event.preventDefault();
    this.showFormErrors();
  }

  protected controlOf(form: FormGroup, name: string): FormControl {
    // The template needs the concrete type. The name must exist in the form, since get() gives
    // null for an unknown one and the cast hides that.
    return form.get(name) as FormControl;
  }

  // --- Payment methods ---

  override getValidBillingSchemes(schemes: BillingScheme[]): BillingScheme[] {
    // Excluded schemes go first, then Apple Pay moves to the front and the rest keep their order:
    // Card, Apple Pay, Gift becomes Apple Pay, Card, Gift.
    const valid = withFirst(withoutExcluded(schemes), 'Apple Pay');
    // Not awaited: the list goes back at once, and a wallet that can't be offered leaves a log
    // entry without holding up the other methods.
    this.wallets.offer(valid).catch((failure: unknown) => this.loggerService.error('error:', failure));
    return valid;
  }

  get giftCardPaymentSelected(): boolean {
    return this.payments.giftCards.length > 0;
  }

  /** A gift card that was taken stays in sight, since it pays; only the form for a new one folds away. */
  protected showsGiftCard = ({ instance }: PaymentContainer): boolean =>
    this.giftCardPaymentContainerToggled || !!instance?.isSubmitted;

  toggleCreditCardForm(): void {
    this.creditCardPaymentContainerToggled = !this.creditCardPaymentContainerToggled;
  }

  /** Opens a form for a new gift card, or the one that is still unfinished; or folds it away. */
  async toggleGiftCardPaymentContainer(): Promise<void> {
    // The flag is turned before the payment methods change, so it already has its new value while
    // the form is added.
    this.giftCardPaymentContainerToggled = !this.giftCardPaymentContainerToggled;
    if (this.giftCardPaymentContainerToggled) return this.addPaymentMethod(PaymentType.GiftCard);
    this.leaveOutGiftCards(({ isSubmitted }) => !isSubmitted); // they would stop the order from out of sight
  }

  platformSupportsApplePay(): boolean {
    return this.platform.is('ios') && hasPhoneWallet();
  }

  override applePayExists(): boolean {
    // The device and settings check made at entry and the payment methods of the base must both
    // agree.
    return this.canApplePay && super.applePayExists();
  }

  override triggerApplePay(): void {
    // One chosen method of another kind makes it a split payment, such as a gift card of 5 beside
    // Apple Pay for the rest.
    const isSplit = this.payments.chosen.some((method) => !this.payments.isApplePaymentContainer(method));
    if (isSplit) {
      this.appStateActions.openAlertModalWith(
        'Please Note',
        'Apple Pay does not support split payments. Please update payment method to Apple Pay only.',
        'Ok',
      );
      return;
    }
    // Currency and country travel through properties of the window, so they have to be set before
    // the base starts the payment.
    const shared = applePayWindow();
    shared.__APPLE_PAY_CURRENCY__ = this.getStoreCurrencyCode();
    shared.__APPLE_PAY_COUNTRY__ = this.getStoreCountryCode();
    super.triggerApplePay();
  }

  async showDigitalWalletsApp(event: Event): Promise<void> {
    if (!this.formIsValid()) return this.digitalClick(event);
    // While an order is under way the press does nothing, so no second payment sheet opens.
    if (!this.submitted) await this.wallets.showDigitalWalletsApp();
  }

  payByWallet(): Promise<void> {
    // A wallet's payment takes the same path as the button. It brings no payload, since
    // prepareOrder() asks the wallets for the submission.
    return this.doSubmit();
  }

  walletFailed(message: string): void {
    this.error = message;
  }

  // --- What the screen shows ---

  get menuLink(): string {
    return `/location/${this.selectedLocation?.slug}/menu`;
  }

  get deliveryAddress(): string {
    // The building is blanked for this text because it has an input of its own among the
    // instruction fields.
    return addressText({ ...this.basket?.deliveryaddress, building: null });
  }

  /** Why the bag can't be ordered. */
  get refusal(): string {
    return failureMessage(this.validateError);
  }

  launchBrowser(event: Event, path: string): void {
    // Keeps the link from replacing the checkout page, so the form and the payments stay as they
    // are behind the opened browser.
    event.preventDefault();
    void this.browserLauncherService.launchBrowser(this.brandPage(path));
  }

  protected brandPage(path: string): string {
    return `${settingsStore.baseUrl ?? ''}${path}`;
  }

  protected override async openOrderSetup(mode: OrderSetupStep = 'time', hours?: number): Promise<unknown> {
    this.wallets.closeSheet('fail'); // it would lie over the dialog
    // The dialog's code is loaded when it is first needed, which keeps it out of the page's own
    // bundle.
    const script = await dialogScript(import('../../bag/order-setup/custom-mode-selection-component'));
    if (!script) return Promise.reject(null); // as if they had closed it
    // The hours of preparation also mark the question as one from a catering checkout: 24 gives
    // true, while 0 or undefined gives false.
    const inputs = { currentMode: mode, neededPrepTimerHrs: hours, cateringCheckoutClicked: !!hours };
    return this.sharedComponentService.showOrderSetup(inputs, script.CustomModeSelectionComponent);
  }

  protected override showBasket(basket: Basket): void {
    // The base goes first, so the later time below is worked out with the location as it stands
    // after that.
    super.showBasket(basket);
    this.laterTime = this.sharedOrderingService.getLaterTime(this.selectedLocation, basket);
    this.costs = checkoutCosts(basket);
  }

  protected override mayOrder(payer: ApplePayPayer | null | undefined): boolean {
    // The wallet's own path skips the base's checks and asks just for a valid contact form and for
    // instructions that stand.
    if (!this.wallets.activeDigitalSubmission) return super.mayOrder(payer);
    return this.formIsValid() && this.instructionsStand();
  }

  /** A wallet has checked its payment itself. */
  protected override async prepareOrder(
    payload?: unknown,
    _payer?: unknown,
    method?: PaymentMethodBase,
  ): Promise<OrderAttempt> {
    if (!this.wallets.activeDigitalSubmission) {
      this.leaveOutGiftCards(({ giftCardForm }) => !giftCardForm?.value.cardNumber); // the guest has only had a look
      return super.prepareOrder(payload, null, method);
    }
    // The submission is complete before this method returns, but nothing is sent yet. The order
    // goes out when the caller runs place(), so the base can still stop in between.
    const submission = await this.wallets.digitalCheckout(this.formDetails(), this.authentication);
    return { submission, place: () => this.oloOrderingService.submitBasket(this.basket!.id!, submission) };
  }

  protected override attemptEnded(): void {
    // Signed-in guests have no eClub control, so the value is undefined for them and nothing is
    // sent.
    if (this.checkoutForm?.valid && this.checkoutForm.value.eClub) void this.sendeClubSignUp();
  }

  /** The kitchen begins a dine-in order when the guest comes near. */
  protected override async afterOrder(order: Order, submission: PaymentSubmission, ordered: Basket): Promise<void> {
    // The sheet closes first, so the wallet shows success without waiting for the trip or the
    // steps of the base.
    this.wallets.closeSheet('success');
    // The checkout frame answers with a record of its own, which may lack what an order has.
    if ((order.deliverymode ?? ordered.deliverymode) === 'dinein') {
      // The two ids are taken as a pair: if the order lacks either, the basket's id stands for
      // both. An order with oloid '51' but no id thus gives the basket's id twice, not a mix.
      const [tripId, orderId] = order.oloid && order.id ? [order.oloid, order.id] : [ordered.id!, ordered.id!];
      // Started but not awaited, so a slow trip can't keep the guest from the confirmation.
      void this.onward('arrival trip not started', async () => {
        // The time is stored after the trip has started; if startTrip() fails, no time is left
        // behind for a trip that doesn't exist.
        await this.radarTripService.startTrip(tripId, orderId);
        const placed = { timePlaced: Date.now(), storeName: order.vendorname, storeId: order.vendorid };
        deviceStorage.setJson(PLACED_KEY, placed);
      });
    }
    await super.afterOrder(order, submission, ordered);
  }

  protected override async reportOrder(submission: PaymentSubmission): Promise<void> {
    // A catering order is reported by its own event in place of the base's report, so it isn't
    // counted twice.
    if (this.isCateringMenu) this.cateringPurchaseEvent();
    else await super.reportOrder(submission);
  }

  cateringPurchaseEvent(): void {
    // The method is public and may be called directly, so it checks the catering flag itself and
    // doesn't lean on reportOrder().
    if (!this.isCateringMenu || settingsStore.isMobileApp) return;
    const order = this.appStateSelectors.snapshot.lastSessionOrder?.orderResponse;
    const currency = this.getStoreCurrencyCode();
    this.eventStateActions.genericEvent(
      cateringPurchaseEvent(this.basket!, this.selectedLocation, currency, order, this.payments.getPaymentType()),
    );
  }

  /** In the phone app too: the guest stays at this store. */
  protected override async renewBasket(): Promise<void> {
    await this.appStateActions.createBasket(this.selectedLocation!);
  }

  /** The message stands beside the buttons: the page needn't move. */
  protected override showFailure(failure: unknown): void {
    const text = (key: string): string => this.translateService.instant(key);
    // A GiftCardBalance can arrive as the failure itself. When its success is true, the card was
    // read properly, so the refusal is about the money left on it.
    const isEmptyGiftCard = failure instanceof GiftCardBalance && failure.success; // refused without words
    // A bare false or a validation result with errors carries no message to show, so the guest is
    // pointed to the form. Other failures go through extractErrorMessage().
    const formTells = failure === false || !!(failure as PciValidation | null | undefined)?.hasErrors;
    if (isEmptyGiftCard) this.error = text('Error.gift_card.fully_redeemed');
    else this.error = formTells ? text('Error.card.check_details') : this.utilService.extractErrorMessage(failure);
  }

  protected override release(): void {
    // The wallets let go first, while the base's state is still there.
    this.wallets.release();
    super.release();
  }

  /**
   * Goes through the containers for new gift cards and deselects those the given test calls
   * unfinished. A container whose component isn't on screen yet has no instance and is skipped.
   * Callers choose the test: not submitted when the form is folded away, no card number when an
   * order is prepared.
   */
  private leaveOutGiftCards(isUnfinished: (method: PaymentMethodBase) => boolean): void {
    for (const { instance } of this.payments.fresh(PaymentType.GiftCard)) {
      if (instance && isUnfinished(instance)) instance.deselect();
    }
  }

  /** Whether the phone may tell the restaurant that the guest comes. */
  private async mayFollowGuest(): Promise<boolean> {
    // Visit, tap and time are noted before the first await, so they describe the moment of the
    // press. The visit's subscription closes when the guest leaves, even if they return and a new
    // visit begins.
    const visit = this.whileShown;
    // With two waiting taps numbered 1 and 2 the counter stands at 2, so when both wake up, only
    // the second still holds.
    const tap = ++this.dineInTaps;
    const pressed = Date.now();
    if (await this.dineInPermissionService.allPermissionsGranted()) return true;
    await this.dineinPermissionChecks();
    // Asked a second time because the guest may come back from the settings without having allowed
    // anything.
    const granted = await this.dineInPermissionService.allPermissionsGranted();
    // Meanwhile the guest may have left, tapped again, changed to carry-out or lost their appetite: then this tap no longer orders.
    const holds = tap === this.dineInTaps && Date.now() - pressed < PRESS_HOLDS;
    return granted && holds && !visit.closed && this.basket?.deliverymode === 'dinein';
  }

  private followPermissions(): void {
    // Nobody waits for the check; it runs once at entry and again after each return to the app,
    // since permissions can be changed outside it.
    const check = () => void this.dineInPermissionService.performLocAndNotificationCheck();
    check();
    // Tied to the visit, so the rechecks end with it and don't pile up over several entries.
    this.whileShown.add(
      this.platform.resume.subscribe(() => {
        this.loggerService.log('App is active, rechecking permissions...');
        check();
      }),
    );
  }

  private showVendorId(): void {
    // The snapshot may hold no basket; then there is no id and no alert.
    const { vendorid } = this.appStateSelectors.snapshot.basket ?? {};
    if (vendorid) window.alert(`Vendor ID (copy):\n\n${vendorid}`);
  }
}
