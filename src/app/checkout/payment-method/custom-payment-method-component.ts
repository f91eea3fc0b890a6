import { NgTemplateOutlet } from '@angular/common';
import { Component, ElementRef, Input, type OnChanges, type OnDestroy, type OnInit, inject } from '@angular/core';
import { type FormControl, type FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import type { AccountField } from '../../account/fields/account-field';
import { AccountFieldComponent } from '../../account/fields/account-field-component';
import { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import { FocusMonitorService } from '../../core/services/page/focus-monitor-service';
import { settingsStore } from '../../core/settings/settings-store';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { digitsIn, formatExpiry, formatField } from '../../core/util/forms/field-formats';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { CustomFormErrorComponent } from '../../ui/form-error/custom-form-error-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { ApplePayPayer } from '../wallets/apple-pay-service';
import { offersApplePay } from '../wallets/offers-apple-pay';
import { OloPayCardElementsRef } from './card-elements/olo-pay-card-elements-ref';
import { CustomZipCodeDirective } from './custom-zip-code-directive';
import { newCardForm } from './payment-forms';
import { PaymentMethodBase } from './payment-method-base';
import { BRAND_FRAME_STYLES, BRAND_PROXY_LOOK } from './secure-fields/brand-look';
import type { OloFrameConfiguration } from './secure-fields/olo-checkout-frame';
import { type PciProxyFields, applyLook } from './secure-fields/pci-proxy-fields';

const CANADIAN_TEXTS = {
  label: 'Postal Code',
  required: 'Postal code is required.',
  pattern: 'Invalid postal code format.',
  maxLength: 7,
  inputMode: 'text',
};
const US_TEXTS = {
  label: 'Zip',
  required: 'Zip is required.',
  pattern: 'Invalid zip format.',
  maxLength: 10,
  inputMode: 'numeric',
};

/** The brand's payment method. */
@Component({
  selector: 'app-custom-payment-method',
  imports: [
    AccountFieldComponent,
    BusyDirective,
    CustomFormErrorComponent,
    CustomZipCodeDirective,
    NgTemplateOutlet,
    ReactiveFormsModule,
    StoreCurrencyPipe,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-payment-method-component.html',
  styleUrl: './custom-payment-method-component.scss',
  host: { '(window:blur)': 'followFocus()' },
})
export class CustomPaymentMethodComponent extends PaymentMethodBase implements OnInit, OnChanges, OnDestroy {
  static readonly ZIP_PATTERN_US = /^\d{5}(-?\d{4})?$/;
  static readonly POSTAL_CODE_PATTERN_CA = /^[a-z]\d[a-z][ -]?\d[a-z]\d$/i;

  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly focusMonitor = inject(FocusMonitorService);

  /** Whether the page's "Credit Card" section is open: opening it chooses the new card, closing it gives it up. */
  @Input() toggleCreditCardForm = false;
  @Input() giftCardPaymentContainerToggled = false;

  readonly stateChoices = Object.entries(this.states).sort(); // by code
  creditCardPaymentContainerToggled = false;
  canApplePay = false;
  /** The card elements work in the phone app as well. */
  override isMobileApp = false;
  private readonly screen = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  override readonly oloPayRef = new OloPayCardElementsRef(this.screen);

  protected readonly addressFields = [
    this.addressField('streetaddress', 'Street Address', 'street-address', 'Street address is required.'),
    this.addressField('city', 'City', 'address-level2', 'City is required.'),
  ];

  override ngOnInit(): void {
    super.ngOnInit();
    this.followSection();
    this.canApplePay = offersApplePay(this.localAppStateSelectors.snapshot.adminOptions);
  }

  ngOnChanges(): void {
    this.followSection();
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    this.oloPayRef.release();
  }

  get zipFieldLabel(): string {
    return this.zipTexts.label;
  }

  get zipFieldPlaceholder(): string {
    return `${this.zipTexts.label}*`;
  }

  get zipRequiredError(): string {
    return this.zipTexts.required;
  }

  get zipPatternError(): string {
    return this.zipTexts.pattern;
  }

  get zipMaxLength(): number {
    return this.zipTexts.maxLength;
  }

  get zipInputMode(): string {
    return this.zipTexts.inputMode;
  }

  protected get needsPin(): boolean {
    return Boolean(this.giftCardForm?.get('pin')!.hasValidator(Validators.required));
  }

  /** With the last digits of a saved card, or of the one that was taken: the field may hold another number by now. */
  protected get giftCardName(): string {
    const number: unknown = this.billingSchemeAccount?.cardsuffix ?? this.billingAccount?.billingfields[0]?.value ?? '';
    const ending = String(number).slice(-4).trim();
    return ending ? `Gift Card (Ending in ${ending})` : 'Gift Card';
  }

  override initializePciProxy(
    style = (fields: PciProxyFields) => applyLook(fields, BRAND_PROXY_LOOK),
  ): Promise<unknown> | null {
    return super.initializePciProxy(style);
  }

  override initializeOloCheckoutJs(
    configuration: OloFrameConfiguration = {
      brandAccessId: settingsStore.oloCheckoutBrandAccessId,
      styles: BRAND_FRAME_STYLES,
      cardNumber: { placeholder: 'Card Number*' },
      cvv: { placeholder: 'CVV*' },
    },
  ): Promise<unknown> | null {
    return super.initializeOloCheckoutJs(configuration);
  }

  override async submit(payload?: unknown, payer?: ApplePayPayer | null): Promise<PaymentBillingAccount | null> {
    const entry = await super.submit(payload, payer);
    const isNewCard = entry?.billingmethod === 'creditcard' || entry?.billingmethod === 'creditcardtoken';
    if (!isNewCard || entry.billingschemeid || !this.billingScheme) return entry;
    return new PaymentBillingAccount({ ...entry, billingschemeid: this.billingScheme.id });
  }

  /** A new card shows no tick: with its section open it pays whenever nothing else that the guest has chosen is in the way. */
  override calculatePayments(): boolean {
    const covered = super.calculatePayments();
    const isIdle = this.creditCardPaymentContainerToggled && !this.isSelected && !covered;
    if (isIdle && !this.rivals().some(({ isSelected }) => isSelected)) this.select();
    return covered;
  }

  giftCardNumberChanged(event: Event): void {
    this.keepDigits(event, 'cardNumber', 19);
  }

  giftCardPinChanged(event: Event): void {
    this.keepDigits(event, 'pin', 4);
  }

  protected expiryChanged(event: Event): void {
    formatField(event, this.creditCardForm?.get('expiration'), formatExpiry);
  }

  /** Who applies a gift card wants to pay with it. Once it is taken, its fields give way to the card. */
  protected async applyGiftCard(): Promise<void> {
    this.select();
    await this.validateBalance();
    if (this.isSubmitted) setTimeout(() => this.screen.querySelector<HTMLElement>('.taken input')?.focus());
  }

  protected controlOf(form: FormGroup, name: string): FormControl {
    return form.get(name) as FormControl;
  }

  protected toggle(): void {
    if (this.isSelected) this.deselect();
    else this.select();
  }

  /** Whoever types a new card wants to pay with it, also when another one was chosen since the section was opened. */
  protected useNewCard(): void {
    if (!this.disabled) this.select();
  }

  /** No typing is heard from the payment service's frames, only that the focus goes there. The Tab key may just pass through. */
  protected followFocus(): void {
    if (this.focusMonitor.origin === 'keyboard') return;
    setTimeout(() => {
      const holder = document.activeElement?.closest('.secure') ?? null; // some browsers know it only now
      if (this.screen.contains(holder)) this.useNewCard();
    });
  }

  /** Whether a field shows a message, which its input then names for screen readers. */
  protected shows(form: FormGroup, name: string, error?: string): boolean {
    const control = form.get(name);
    return Boolean(control?.dirty && (error ? control.hasError(error) : control.invalid));
  }

  protected expiryError(form: FormGroup): string {
    if (this.shows(form, 'expiration', 'required')) return 'expiry_required';
    return this.shows(form, 'expiration', 'expired') ? 'expiry_past' : 'expiry_invalid';
  }

  protected override createCreditCardForm(): FormGroup {
    this.startOloPay();
    const { ZIP_PATTERN_US, POSTAL_CODE_PATTERN_CA } = CustomPaymentMethodComponent;
    return newCardForm({
      ...this.cardFormKind,
      zipPattern: this.isCanadianStore ? POSTAL_CODE_PATTERN_CA : ZIP_PATTERN_US,
    });
  }

  /** A PIN is asked for until the number tells otherwise. */
  protected override createGiftCardForm(): FormGroup {
    const form = super.createGiftCardForm();
    form.get('pin')!.setValidators(Validators.required);
    form.get('pin')!.updateValueAndValidity();
    return form;
  }

  private addressField(name: string, label: string, autocomplete: string, error: string) {
    const [id, errorsId] = [`${name}_${this.id}`, `${name}-error-${this.id}`];
    const errors: AccountField['errors'] = [['required', error]];
    return { name, id, errorsId, label, errors, autocomplete: `billing ${autocomplete}`, required: true };
  }

  private get zipTexts(): typeof US_TEXTS {
    return this.isCanadianStore ? CANADIAN_TEXTS : US_TEXTS;
  }

  private followSection(): void {
    if (!this.creditCardForm || this.creditCardPaymentContainerToggled === this.toggleCreditCardForm) return;
    const open = (this.creditCardPaymentContainerToggled = this.toggleCreditCardForm);
    // The page is being drawn: what follows from the choice changes parts that are drawn already.
    queueMicrotask(() => (open ? this.select() : this.deselect()));
  }

  private keepDigits(event: Event, name: string, length: number): void {
    formatField(event, this.giftCardForm?.get(name), (...parts) => digitsIn(parts.join('')).slice(0, length));
  }
}
