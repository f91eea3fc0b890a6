import type { ElementRef } from '@angular/core';
import { Directive, EventEmitter, Input, type OnDestroy, type OnInit, Output, ViewChild, inject } from '@angular/core';
import { type FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute, type Params } from '@angular/router';
import { type Observable, Subscription, distinctUntilChanged, skip, startWith } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { ApplePayServiceDIToken } from '../../core/contracts/tokens';
import type { Basket } from '../../core/models/basket/basket';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { BillingSchemeAccount } from '../../core/models/payment/billing-scheme-account';
import type { DigitalWalletPayment } from '../../core/models/payment/digital-wallet-payment';
import { DigitalWalletType } from '../../core/models/enumerations';
import type { GiftCardBalance } from '../../core/models/payment/gift-card-balance';
import type { Order } from '../../core/models/orders/order';
import type { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import type { PaymentContainer } from './payment-container';
import type { PaymentMethodsChange } from './payment-methods-change';
import type { User } from '../../core/models/guests/user';
import { TemplateService } from '../../core/services/page/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { GuestError } from '../../core/util/failures';
import { invalidCharValidator } from '../../core/util/forms/form-validators';
import { toUSD } from '../../core/util/numbers';
import type { ApplePayPayer, ApplePayService } from '../wallets/apple-pay-service';
import { applePayEntry, payInStoreEntry, prepaidBody, savedAccountEntry, walletPayment } from './billing-entries';
import { DefaultOloPayRef } from './default-payment-references';
import { type Captcha, GiftCardCheck } from './gift-card-check';
import { type CardHolder, NewCard } from './new-card';
import { giftCardForm, newCardForm, plainForm, prepaidForm, walletForm } from './payment-forms';
import type { GooglePayRef, OloPayRef, PrepaidRef } from './payment-references';
import { type PaymentSplit, type Share, givesWay, splitPayment, splitsPayments } from './payment-split';
import { PaymentType } from './payment-type';
import type { OloFrameConfiguration } from './secure-fields/olo-checkout-frame';
import type { PciProxyFields, PciValidation } from './secure-fields/pci-proxy-fields';
import { type CardProduct, SecureCardFields } from './secure-fields/secure-card-fields';
import { storeCountry } from './store-country';

/** Five digits, or two groups of three letters or digits. */
const ZIP_PATTERN = /^(\d{5}|[a-z\d]{3}[- |]?[a-z\d]{3})$/i;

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
  private readonly newCard = new NewCard();
  private readonly giftCardCheck = new GiftCardCheck();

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
  /** A gift card that the guest has typed in counts from now on. */
  @Output() readonly acceptedEvent = new EventEmitter<PaymentMethodBase>();
  /** Why a gift card was not taken. */
  @Output() readonly refusedEvent = new EventEmitter<unknown>();
  @Output() readonly submitEvent = new EventEmitter<PaymentMethodBase>();

  /** Sets the element ids of the methods of a page apart. */
  readonly id = Math.random().toString(36).slice(2, 10);
  readonly oloPay = Boolean(settingsStore.olopay && settingsStore.oloPayAdapter);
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

  olopayLoaded = false;
  oloPayRef: OloPayRef = DefaultOloPayRef;
  captcha?: Captcha;
  captchaValue: string | null = null;
  /** While a card is looked at. */
  ccProxyValidateBusy: Promise<unknown> | null = null;

  /** A removed method stays in the page's list until the page has heard of it, and pays no more. */
  removed = false;
  private readonly subscriptions = new Subscription();
  private readonly secureFields = new SecureCardFields(this.id, {
    basketId: () => this.basket!.id!,
    authtoken: () => this.authentication?.authtoken ?? null,
    failsOnPurpose: () => this.queryParams['forcedOloIframeFailure'] === 'true',
    startFallback: () => this.initializePciProxy(),
  });

  @ViewChild('cardPlaceholder') set cardPlaceholder(element: ElementRef<HTMLElement> | undefined) {
    if (element) this.useHolder('card', element.nativeElement);
  }

  @ViewChild('cvvPlaceholder') set cvvPlaceholder(element: ElementRef<HTMLElement> | undefined) {
    if (element) this.useHolder('cvv', element.nativeElement);
  }

  /** The same for all methods at any moment: with bags of their own, two of them would undo each other's choice for ever. */
  get basket(): Basket | null {
    return this.appStateSelectors.snapshot.basket ?? null;
  }

  ngOnInit(): void {
    const { authentication, basket } = this.appStateSelectors;
    const follow = <T>(stream: Observable<T> | undefined, then: (value: T) => void): void =>
      void this.subscriptions.add(stream?.subscribe(then));
    follow(authentication, (user) => (this.authentication = user ?? null));
    follow(this.route.queryParams, (params) => (this.queryParams = params));
    if (this.paymentContainer) this.paymentContainer.instance = this;
    this.createForm();
    follow(basket, () => this.calculatePayments());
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

  /** What this gift card holds, once it is chosen and that is known. */
  get chosenBalance(): number | null {
    return this.isGiftCard() && this.isSelected && this.giftCardData ? this.giftCardData.balance : null;
  }

  /** The chosen gift cards with a known balance, the smallest first. */
  getGiftCards(): PaymentContainer[] {
    return this.records
      .filter(({ instance }) => instance && instance.chosenBalance !== null)
      .sort((one, other) => one.instance!.chosenBalance! - other.instance!.chosenBalance!);
  }

  getGiftCardTotal(cards: PaymentContainer[]): number {
    return toUSD(cards.reduce((sum, { instance }) => sum + (instance?.getGiftCardData()?.balance ?? 0), 0));
  }

  /**
   * Shares total and tip between the chosen methods of the page. True when the gift cards pay for everything; the other
   * methods are then switched off.
   */
  calculatePayments(): boolean {
    const { basket, methods } = this;
    if (!basket || !methods.length) return false;
    const { giftCards, shares, rest, covered } = this.split();
    for (const method of methods) {
      if (!method.isCreditCard() && !method.isGiftCard()) method.setAmount(basket.total ?? 0);
      if (!covered) method.enable();
      else if (!giftCards.includes(method) && !method.isPayInStore()) {
        method.deselect();
        method.disable();
      }
    }
    giftCards.forEach((card, place) => card.takeShare(shares[place]));
    const chosen = methods.filter(({ isSelected }) => isSelected);
    (chosen.find((method) => method.isCreditCard()) ?? chosen.find((method) => method.isPayInStore()))?.takeShare(rest);
    return covered;
  }

  // --- Checking ---

  /**
   * Whether the order may be placed with this method, or, `adding`, whether another of that kind may join: an unfinished gift
   * card comes first. Rejects otherwise, with what the vendor or the back end said, or with false when the form tells.
   */
  async valid(adding = false, kind?: string): Promise<unknown> {
    if (adding && this.type !== kind) return true;
    if (this.creditCardForm && this.isSelected)
      return (this.ccProxyValidateBusy = this.checkNewCard(this.creditCardForm));
    if (this.giftCardForm && this.isSelected) return (this.ccProxyValidateBusy = this.checkGiftCard(this.giftCardForm));
    if (this.giftCardForm && adding && !this.isSubmitted) {
      this.select();
      return Promise.reject(false);
    }
    return true;
  }

  async validateBalance(): Promise<void> {
    try {
      await this.valid();
    } catch (failure) {
      this.refusedEvent.emit(failure); // the form shows what is wrong with the card
    } finally {
      this.resetCaptcha();
    }
  }

  async updateCaptcha(answer: string): Promise<void> {
    this.captchaValue = answer;
    this.giftCardCheck.continue(answer);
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

  private async checkNewCard(form: FormGroup): Promise<true> {
    const holder = this.cardHolder;
    this.isSubmitted = false;
    if (await this.newCard.check(form, holder)) this.accept(this.newCard.entry(form, holder, this.billingScheme));
    return true;
  }

  private async checkGiftCard(form: FormGroup): Promise<unknown> {
    if (this.isSubmitted) return this.billingAccount;
    const giftCards = this.methods.filter((method) => method.isGiftCard());
    const { balance, entry } = await this.giftCardCheck.run({
      form,
      scheme: this.billingScheme!,
      basketId: this.basket?.id ?? '',
      user: this.authentication,
      typedNumbers: giftCards.map(({ billingAccount }) => billingAccount?.billingfields[0]?.value),
      saved: giftCards.flatMap(({ billingSchemeAccount }) => billingSchemeAccount ?? []),
      captcha: this.captcha,
      captchaValue: this.captchaValue,
    });
    this.giftCardData = balance;
    this.accept(entry);
    this.acceptedEvent.emit(this);
    return true;
  }

  // --- Paying ---

  /**
   * This method's part of the order; null when it has none. A wallet hands in its payment, and who pays.
   */
  async submit(payload?: unknown, payer?: ApplePayPayer | null): Promise<PaymentBillingAccount | null> {
    if (!this.isSelected || !this.paymentForm || this.prepaidForm) return null;
    const values = this.paymentForm.value;
    const { billingScheme, billingSchemeAccount } = this;
    if (this.creditCardForm)
      this.billingAccount = this.newCard.entry(this.creditCardForm, this.cardHolder, billingScheme);
    else if (this.savedCreditCardForm) {
      this.billingAccount = savedAccountEntry(values, billingSchemeAccount!, billingScheme);
    } else if (this.giftCardForm) {
      if (!this.billingAccount) throw new GuestError('The balance of the gift card is not known yet.');
      const { amount, tipportion, saveonfile } = values;
      Object.assign(this.billingAccount, { amount, tipportion, saveonfile });
    } else if (this.savedGiftCardForm) this.billingAccount = savedAccountEntry(values, billingSchemeAccount!);
    else if (this.payInStoreForm) this.billingAccount = payInStoreEntry(values);
    else if (this.applePayForm)
      return applePayEntry(values, billingScheme, payload ?? {}, payer, this.isApplePayForIOS());
    else throw new Error(`Unknown payment type: ${this.type}`);
    return this.billingAccount;
  }

  /** What places the order in place of the usual submission; null for the methods that leave it to that. */
  getCheckoutOverrideFunc(submission: PaymentSubmission): (() => Promise<Order>) | null {
    if (this.creditCardForm && this.currentPCI === 'OLO_CHECKOUT_JS') {
      return () => this.secureFields.placeOrder(submission);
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

  get currentPCI(): CardProduct | null {
    return this.secureFields.currentPCI;
  }

  /** While the card fields are being made. */
  get ccProxyInitBusy(): Promise<unknown> | null {
    return this.secureFields.starting;
  }

  get cardFieldsFailed(): boolean {
    return this.secureFields.failed;
  }

  /** The address may name a product, then the store, then the settings. */
  getPCIProvider(): string | undefined {
    return (
      this.queryParams['pci_payment_override'] ??
      this.appStateSelectors.snapshot.selectedLocation?.quorva?.primary_pci_provider ??
      settingsStore.activePciCheckoutProduct
    );
  }

  initPCIByEnvironment(): void {
    this.startCardProduct(settingsStore.activePciCheckoutProduct);
  }

  initializeOloCheckoutJs(configuration?: OloFrameConfiguration): Promise<unknown> | null {
    return this.secureFields.startOloCheckout(configuration);
  }

  initializePciProxy(style?: (fields: PciProxyFields) => void): Promise<unknown> | null {
    return this.secureFields.startPciProxy(style);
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

  private useHolder(field: 'card' | 'cvv', element: HTMLElement): void {
    if (!this.secureFields.useHolder(field, element) || !settingsStore.requirePCI || this.oloPay) return;
    // Not while the view is being drawn: the busy overlay above has been drawn already.
    queueMicrotask(() => {
      if (!this.currentPCI) this.startCardFields();
    });
  }

  protected startCardFields(): void {
    if (!this.startCardProduct(this.getPCIProvider())) this.initPCIByEnvironment();
  }

  /** False for a product that we don't know. */
  private startCardProduct(product: string | undefined): boolean {
    if (product === 'OLO_CHECKOUT_JS') void this.initializeOloCheckoutJs();
    else if (product === 'PCI_PROXY') void this.initializePciProxy();
    else return false;
    return true;
  }

  private get cardHolder(): CardHolder {
    if (this.oloPay) return { product: 'OLO_PAY', elements: this.oloPayRef };
    const readCard = () =>
      this.secureFields.readCard((result, reject) => this.handlePciProxyCcValidation(result, reject));
    return { product: this.currentPCI, readCard };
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
      this.followPinRule(this.giftCardForm);
    } else if (account && this.giftCardTypes.includes(this.type ?? '')) {
      this.type = PaymentType.GiftCard;
      this.giftCardData = account.balance ?? null;
      this.use((this.savedGiftCardForm = plainForm()));
    } else if (this.isPayInStore()) this.use((this.payInStoreForm = plainForm(total)));
    else if (this.isApplePay()) this.use((this.applePayForm = walletForm(total)));
    else if (this.isPrepaid()) void this.startPrepaid(total);
  }

  /** The rule counts from the next check of the form. */
  private followPinRule(form: FormGroup): void {
    const rules = this.giftCardCheck.needsPin(form.get('cardNumber')!.valueChanges, this.billingScheme!.id!);
    this.subscriptions.add(
      rules.subscribe((needsPin) => {
        this.pin = needsPin;
        form.get('pin')!.setValidators(needsPin ? Validators.required : null);
      }),
    );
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
      for (const other of this.rivals()) other.deselect();
    }
    this.calculatePayments();
  }

  /** The methods that don't go with this one. */
  protected rivals(): PaymentMethodBase[] {
    const maySplit = splitsPayments(this.appStateSelectors.snapshot.selectedLocation);
    const { covered } = this.split();
    return this.methods.filter((other) => other !== this && givesWay(other, this, { covered, maySplit }));
  }

  private split(): PaymentSplit & { giftCards: PaymentMethodBase[] } {
    const giftCards = this.methods.filter(({ chosenBalance }) => chosenBalance !== null);
    const balances = giftCards.map(({ chosenBalance }) => chosenBalance!);
    return { giftCards, ...splitPayment(this.basket ?? {}, balances) };
  }

  private takeShare({ amount, tip }: Share): void {
    this.setAmount(amount);
    this.setTip(tip);
  }

  private get methods(): PaymentMethodBase[] {
    return this.records.flatMap(({ instance }) => instance ?? []);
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
