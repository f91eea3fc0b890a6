import type { ElementRef } from '@angular/core';
import { Directive, EventEmitter, Input, type OnDestroy, type OnInit, Output, ViewChild, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { ActivatedRoute, type Params } from '@angular/router';
import { type Observable, Subscription, distinctUntilChanged, skip, startWith } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { ApplePayServiceDIToken } from '../../core/contracts/tokens';
import type { Basket } from '../../core/models/basket';
import type { BillingScheme } from '../../core/models/billing-scheme';
import type { BillingSchemeAccount } from '../../core/models/billing-scheme-account';
import type { DigitalWalletPayment } from '../../core/models/digital-wallet-payment';
import { DigitalWalletType } from '../../core/models/enumerations';
import type { GiftCardBalance } from '../../core/models/gift-card-balance';
import type { OloCheckoutToken } from '../../core/models/olo-checkout-token';
import type { PaymentBillingAccount } from '../../core/models/payment-billing-account';
import type { PaymentContainer } from '../../core/models/payment-container';
import type { PaymentMethodsChange } from '../../core/models/payment-methods-change';
import type { PciTokens } from '../../core/models/pci-tokens';
import type { User } from '../../core/models/user';
import { TemplateService } from '../../core/services/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import type { PaymentSubmission } from '../../core/state/actions/checkout-operations';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { GuestError } from '../../core/util/failures';
import { invalidCharValidator } from '../../core/util/form-validators';
import type { ApplePayPayer, ApplePayService } from '../wallets/apple-pay-service';
import { applePayEntry, payInStoreEntry, prepaidBody, savedAccountEntry, walletPayment } from './billing-entries';
import { DefaultOloPayRef } from './default-payment-references';
import { GiftCardCheck } from './gift-card-check';
import { NewCard } from './new-card';
import { giftCardForm, newCardForm, plainForm, prepaidForm, walletForm } from './payment-forms';
import type { GooglePayRef, OloPayPaymentMethod, OloPayRef, PrepaidRef } from './payment-references';
import { chosenGiftCards, replacedBy, sharePayments, totalBalance } from './payment-split';
import { PaymentType } from './payment-type';
import type { OloCheckoutFrame, OloFrameConfiguration } from './secure-fields/olo-checkout-frame';
import type { PciProxyFields, PciValidation } from './secure-fields/pci-proxy-fields';
import type { CardProduct } from './secure-fields/secure-card-fields';
import { storeCountry } from './store-country';

/** Five digits, or two groups of three letters or digits. */
const ZIP_PATTERN = /^(\d{5}|[a-z\d]{3}[- |]?[a-z\d]{3})$/i;

/** The screen's proof that a person types, where the brand has one. */
interface Captcha {
  execute(): void;
  reset(): void;
}

/**
 * One payment method on the checkout page: a new or saved card or gift card, paying at the restaurant, or a wallet. The methods
 * of a page share its list of records and three streams of changes, through which they agree on who is chosen and who pays what.
 */
@Directive()
export abstract class PaymentMethodBase implements OnInit, OnDestroy {
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly oloOrderingService = inject(OloOrderingService);
  protected readonly templateService = inject(TemplateService);
  protected readonly applePayService = inject(ApplePayServiceDIToken, { optional: true }) as ApplePayService | null;
  private readonly route = inject(ActivatedRoute);
  private readonly newCard = new NewCard(this);
  private readonly giftCardCheck = new GiftCardCheck(this);

  @Input() paymentContainer: PaymentContainer | null = null;
  /** The records of all payment methods of the page. */
  @Input() paymentList: PaymentContainer[] | null = null;
  @Input() type: string | null | undefined;
  @Input() billingScheme: BillingScheme | null | undefined;
  @Input() billingSchemeAccount: BillingSchemeAccount | null | undefined;
  @Input() addedSubject?: Observable<PaymentMethodsChange>;
  @Input() deletedSubject?: Observable<PaymentMethodsChange>;
  @Input() selectedSubject?: Observable<PaymentMethodsChange>;
  @Input() isAdded = false;
  @Input() isSelected = false;
  @Input() prepaidRef?: PrepaidRef;
  @Input() googlePayRef?: GooglePayRef;
  @Output() readonly addedEvent = new EventEmitter<PaymentMethodBase>();
  @Output() readonly deletedEvent = new EventEmitter<PaymentMethodBase>();
  @Output() readonly selectedEvent = new EventEmitter<PaymentMethodBase>();
  @Output() readonly submitEvent = new EventEmitter<PaymentMethodBase>();

  /** Sets the element ids of the methods of a page apart. */
  readonly id = Math.random().toString(36).slice(2, 10);
  readonly oloPay = Boolean(settingsStore.olopay);
  isMobileApp = Boolean(settingsStore.isMobileApp);
  readonly giftCardTypes = settingsStore.giftCardTypes ?? [];
  readonly states = settingsStore.states ?? {};

  /** Set while the chosen gift cards pay for everything. */
  disabled = false;
  /** True once the card or gift card has been taken. */
  isSubmitted: boolean | null = null;
  billingAccount: PaymentBillingAccount | null = null;
  giftCardData: GiftCardBalance | null = null;
  /** Whether the gift card needs a PIN. */
  pin = false;
  authentication: User | null = null;
  basket: Basket | null = null;
  queryParams: Params = {};

  creditCardForm: FormGroup | null = null;
  savedCreditCardForm: FormGroup | null = null;
  giftCardForm: FormGroup | null = null;
  savedGiftCardForm: FormGroup | null = null;
  payInStoreForm: FormGroup | null = null;
  applePayForm: FormGroup | null = null;
  prepaidForm: FormGroup | null = null;
  /** The one of these in use. */
  paymentForm: FormGroup | null = null;

  currentPCI: CardProduct | null = null;
  oloCheckoutJsInitialized = false;
  pciProxyInitialized = false;
  olopayLoaded = false;
  oloCheckoutFrame: OloCheckoutFrame | null = null;
  oloCheckoutPaymentToken: OloCheckoutToken | null = null;
  tokenizedTransaction: PciTokens | null = null;
  oloPayPayment: OloPayPaymentMethod | null = null;
  oloPayRef: OloPayRef = DefaultOloPayRef;
  captcha?: Captcha;
  captchaValue: string | null = null;
  /** While the card fields are being made, and while a card is looked at. */
  ccProxyInitBusy: Promise<unknown> | null = null;
  ccProxyValidateBusy: Promise<unknown> | null = null;

  /** A removed method stays in the page's list until the page has heard of it, and pays no more. */
  removed = false;
  private readonly subscriptions = new Subscription();

  @ViewChild('cardPlaceholder') set cardPlaceholder(element: ElementRef<HTMLElement> | undefined) {
    if (element) this.newCard.useHolder('card', element.nativeElement);
  }

  @ViewChild('cvvPlaceholder') set cvvPlaceholder(element: ElementRef<HTMLElement> | undefined) {
    if (element) this.newCard.useHolder('cvv', element.nativeElement);
  }

  ngOnInit(): void {
    const { authentication, basket } = this.appStateSelectors;
    const follow = <T>(stream: Observable<T> | undefined, then: (value: T) => void): void =>
      void this.subscriptions.add(stream?.subscribe(then));
    follow(authentication, (user) => (this.authentication = user ?? null));
    follow(this.route.queryParams, (params) => (this.queryParams = params));
    if (this.paymentContainer) this.paymentContainer.instance = this;
    this.createForm();
    follow(basket, (current) => {
      this.basket = current ?? null;
      this.calculatePayments();
    });
    follow(this.deletedSubject, () => this.calculatePayments());
    follow(this.selectedSubject, ({ changed }) => this.onSelection(changed));
    // The page draws this method right now: what it hears changes parts that it has drawn already.
    queueMicrotask(() => {
      if (this.subscriptions.closed) return;
      if (this.isAdded) this.addedEvent.emit(this);
      if (this.isSelected) this.selectedEvent.emit(this);
    });
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  // --- Choosing and removing ---

  select(): void {
    this.choose(true);
  }

  deselect(): void {
    this.choose(false);
  }

  disable(): void {
    this.disabled = true;
  }

  enable(): void {
    this.disabled = false;
  }

  isDisabled(): boolean {
    return this.disabled;
  }

  remove(): void {
    this.removed = true;
    this.deletedEvent.emit(this);
  }

  /** The method's own pay button. The page hears of the click once the other methods know of the choice. */
  triggerSubmitEvent(): void {
    this.select();
    setTimeout(() => this.submitEvent.emit(this), 50);
  }

  // --- What kind it is ---

  isCreditCard(): boolean {
    return this.type === PaymentType.CreditCard;
  }

  isGiftCard(): boolean {
    return this.type === PaymentType.GiftCard;
  }

  isPayInStore(): boolean {
    return this.type === PaymentType.PayInStore;
  }

  /** Every wallet of the ordering service counts as Apple Pay: it lists no other. */
  isApplePay(): boolean {
    return this.type === PaymentType.External;
  }

  isGooglePay(): boolean {
    return this.type === PaymentType.External;
  }

  isPrepaid(): boolean {
    return this.type === PaymentType.Prepaid;
  }

  isApplePayForIOS(): boolean {
    return this.isApplePay() && Boolean(this.applePayService?.isAvailableForIOS());
  }

  isApplePayForWEB(): boolean {
    return this.isApplePay() && Boolean(this.applePayService?.isAvailableForWEB());
  }

  isSavedPaymentMethod(): boolean {
    return Boolean(this.billingSchemeAccount);
  }

  // --- Amounts ---

  setAmount(amount: number): void {
    this.paymentForm?.get('amount')?.setValue(amount);
  }

  getAmount(): number {
    return this.paymentForm?.get('amount')?.value ?? 0;
  }

  setTip(tip: number): void {
    this.paymentForm?.get('tipportion')?.setValue(tip);
  }

  getTip(): number {
    return this.paymentForm?.get('tipportion')?.value ?? 0;
  }

  getPaymentForm(): FormGroup | null {
    return this.paymentForm;
  }

  getBillingSchemeAccount(): BillingSchemeAccount | null {
    return this.billingSchemeAccount ?? null;
  }

  getGiftCardData(): GiftCardBalance | null {
    return this.giftCardData;
  }

  /** The chosen gift cards with a known balance, the smallest first. */
  getGiftCards(): PaymentContainer[] {
    return chosenGiftCards(this.records);
  }

  getGiftCardTotal(cards: PaymentContainer[]): number {
    return totalBalance(cards);
  }

  /** Shares total and tip between the chosen methods of the page. True when the gift cards pay for everything. */
  calculatePayments(): boolean {
    return sharePayments(this.records, this.basket);
  }

  // --- Checking ---

  /**
   * Whether the order may be placed with this method, or, `adding`, whether another of that kind may join: an unfinished gift
   * card comes first. Rejects otherwise, with what the vendor or the back end said, or with false when the form tells.
   */
  async valid(adding = false, kind?: string): Promise<unknown> {
    if (adding && this.type !== kind) return true;
    if (this.creditCardForm && this.isSelected) return (this.ccProxyValidateBusy = this.newCard.check());
    if (this.giftCardForm && this.isSelected) return (this.ccProxyValidateBusy = this.giftCardCheck.run());
    if (this.giftCardForm && adding && !this.isSubmitted) {
      this.select();
      return Promise.reject(false);
    }
    return true;
  }

  async validateBalance(): Promise<void> {
    try {
      await this.valid();
    } catch {
      // the form shows what is wrong with the card
    } finally {
      this.resetCaptcha();
    }
  }

  async updateCaptcha(answer: string): Promise<void> {
    this.captchaValue = answer;
    this.giftCardCheck.continue();
    await this.validateBalance();
  }

  resetCaptcha(): void {
    this.captchaValue = null;
    this.captcha?.reset();
  }

  /** The card or gift card is taken: it counts from now on. */
  accept(entry: PaymentBillingAccount): void {
    this.billingAccount = entry;
    this.isSubmitted = true;
    this.calculatePayments();
  }

  // --- Paying ---

  /**
   * This method's part of the order; null when it has none. A wallet hands in its payment, and who pays.
   */
  async submit(payload?: any, payer?: ApplePayPayer | null): Promise<PaymentBillingAccount | null> {
    if (!this.isSelected || !this.paymentForm || this.prepaidForm) return null;
    const values = this.paymentForm.value;
    const { billingScheme, billingSchemeAccount } = this;
    if (this.creditCardForm) this.billingAccount = this.newCard.entry();
    else if (this.savedCreditCardForm) {
      this.billingAccount = savedAccountEntry(values, billingSchemeAccount!, billingScheme);
    } else if (this.giftCardForm) {
      if (!this.billingAccount) throw new GuestError('The balance of the gift card is not known yet.');
      const { amount, tipportion, saveonfile } = values;
      Object.assign(this.billingAccount, { amount, tipportion, saveonfile });
    } else if (this.savedGiftCardForm) this.billingAccount = savedAccountEntry(values, billingSchemeAccount!);
    else if (this.payInStoreForm) this.billingAccount = payInStoreEntry(values);
    else return applePayEntry(values, billingScheme, payload ?? {}, payer, this.isApplePayForIOS());
    return this.billingAccount;
  }

  /** What places the order in place of the usual submission; null for the methods that leave it to that. */
  getCheckoutOverrideFunc(submission: PaymentSubmission): (() => Promise<any>) | null {
    if (this.creditCardForm && this.currentPCI === 'OLO_CHECKOUT_JS') {
      return () => this.newCard.secureFields.placeOrder(submission);
    }
    if (this.applePayForm) {
      return () => {
        const entry = this.findDigitalWalletBillingAccount(submission.billingaccounts ?? []);
        return this.oloOrderingService.makeBasketPayment(
          this.basket!.id!,
          this.getDigitalWalletData(submission, entry!),
        );
      };
    }
    if (this.prepaidForm) {
      const body = prepaidBody(submission, this.prepaidForm.value, this.authentication);
      return () => this.oloOrderingService.submitBasket(this.basket!.id!, body);
    }
    return null;
  }

  getDigitalWalletData(submission: PaymentSubmission, entry: PaymentBillingAccount): DigitalWalletPayment {
    return walletPayment(submission, entry);
  }

  findDigitalWalletBillingAccount(entries: PaymentBillingAccount[]): PaymentBillingAccount | undefined {
    return entries.find(({ billingmethod, digitalwallet }) => billingmethod === 'digitalwallet' && digitalwallet);
  }

  // --- The fields of a new card ---

  /** The address may name a product, then the store, then the settings. */
  getPCIProvider(): string | undefined {
    return (
      this.queryParams['pci_payment_override'] ??
      this.appStateSelectors.snapshot.selectedLocation?.quorva?.primary_pci_provider ??
      settingsStore.activePciCheckoutProduct
    );
  }

  initPCIByEnvironment(): void {
    this.newCard.start(settingsStore.activePciCheckoutProduct);
  }

  initializeOloCheckoutJs(configuration?: OloFrameConfiguration): Promise<unknown> | null {
    return this.newCard.secureFields.startOloCheckout(configuration);
  }

  initializePciProxy(style?: (fields: PciProxyFields) => void): Promise<unknown> | null {
    return this.newCard.secureFields.startPciProxy(style);
  }

  /** Marks the fields that the PCI proxy refuses. */
  handlePciProxyCcValidation(result: PciValidation, reject: (failure: unknown) => void): void {
    if (!result.hasErrors) return;
    for (const [name, field] of Object.entries(result.fields ?? {})) {
      if (!field.valid) this.creditCardForm?.get(name)?.setErrors({ required: true });
    }
    reject(result);
  }

  get isCanadianStore(): boolean {
    return storeCountry(this.appStateSelectors.snapshot.selectedLocation, this.basket) !== 'US';
  }

  // --- Forms ---

  protected createCreditCardForm(): FormGroup {
    return newCardForm({ ...this.cardFormKind, zipPattern: ZIP_PATTERN, textValidators: [invalidCharValidator()] });
  }

  protected createGiftCardForm(): FormGroup {
    const fields = this.billingScheme?.fields ?? [];
    this.pin = fields.some(({ name, isMandatory }) => name === 'pin' && isMandatory);
    return giftCardForm(this.pin);
  }

  protected get cardFormKind(): { zipOnly: boolean; fullAddress: boolean } {
    return {
      zipOnly: this.oloPay && !this.isMobileApp,
      fullAddress: Boolean(this.billingScheme?.supportsfulladdresscollection),
    };
  }

  protected startOloPay(): void {
    if (!this.oloPay || this.olopayLoaded) return;
    this.olopayLoaded = true;
    void this.oloPayRef.initialize({ env: settingsStore.olopayEnv });
  }

  private createForm(): void {
    const account = this.billingSchemeAccount;
    const total = this.appStateSelectors.snapshot.basket?.total ?? 0;
    if (this.isCreditCard()) {
      if (account) this.use((this.savedCreditCardForm = plainForm()));
      else this.use((this.creditCardForm = this.createCreditCardForm()));
    } else if (this.isGiftCard() && !account) {
      this.giftCardForm = this.createGiftCardForm();
      this.giftCardForm.get('selected')!.setValue(this.isSelected);
      this.use(this.giftCardForm);
      this.subscriptions.add(this.giftCardCheck.followCardNumber());
    } else if (account && this.giftCardTypes.includes(this.type ?? '')) {
      this.type = PaymentType.GiftCard;
      this.giftCardData = account.balance ?? null;
      this.use((this.savedGiftCardForm = plainForm()));
    } else if (this.isPayInStore()) this.use((this.payInStoreForm = plainForm(total)));
    else if (this.isApplePay()) this.use((this.applePayForm = walletForm(total)));
    else if (this.isPrepaid()) void this.startPrepaid(total);
  }

  /** The page hears of each choice, and the other methods through it. */
  private use(form: FormGroup): void {
    this.paymentForm = form;
    const { valueChanges } = form.get('selected')!;
    this.subscriptions.add(
      valueChanges.pipe(startWith(form.value.selected), distinctUntilChanged(), skip(1)).subscribe((selected) => {
        this.isSelected = selected;
        if (selected && this.creditCardForm) this.startOloPay();
        this.selectedEvent.emit(this);
      }),
    );
  }

  private choose(selected: boolean): void {
    const control = this.paymentForm?.get('selected');
    if (control && control.value !== selected) control.setValue(selected);
  }

  private onSelection(changed: PaymentMethodBase | undefined): void {
    if (changed === this && this.paymentForm && this.isSelected) {
      const splits = this.appStateSelectors.snapshot.selectedLocation?.supportssplitpayments !== false;
      for (const other of replacedBy(this, this.records, this.basket?.total ?? 0, splits)) other.deselect();
    }
    this.calculatePayments();
  }

  private get records(): PaymentContainer[] {
    return (this.paymentList ?? []).filter(({ instance }) => !instance?.removed);
  }

  /** A provider that is paid before the order is placed, where the settings name one. */
  private async startPrepaid(total: number): Promise<void> {
    const provider = settingsStore.prepaidProvider;
    if (!provider || !this.appStateSelectors.snapshot.basket?.inASAPMode()) return;
    await this.prepaidRef?.initialize(this);
    await Promise.all((provider.scripts ?? []).map((script) => this.templateService.loadScript(script)));
    if (this.subscriptions.closed) return;
    this.use((this.prepaidForm = prepaidForm(total)));
    this.googlePayRef?.setUpGooglePay(this.googlePayHolders, () =>
      this.prepaidRef?.triggerPrepaid(DigitalWalletType.GooglePay),
    );
  }

  /** Where the screen shows the buttons of Google Pay. */
  protected get googlePayHolders(): HTMLElement[] {
    return [];
  }
}
