import { BehaviorSubject } from 'rxjs';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { Order } from '../../core/models/orders/order';
import type { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import { PaymentContainer } from '../payment-method/payment-container';
import { PaymentMethodsChange } from '../payment-method/payment-methods-change';
import { settingsStore } from '../../core/settings/settings-store';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import type { PaymentMethodBase } from '../payment-method/payment-method-base';
import { PaymentType } from '../payment-method/payment-type';
import type { ApplePayPayer } from '../wallets/apple-pay-service';

/**
 * The payment methods of the page: a container for each, and the component that the screen has made for it. The components hear
 * of each other's changes through the three streams, and agree on who pays what.
 */
export class PaymentList {
  /** Null until the page is first shown. */
  containers: PaymentContainer[] | null = null;
  added = noChange();
  selected = noChange();
  deleted = noChange();

  resetContainers(): void {
    this.containers = [];
    this.added = noChange();
    this.selected = noChange();
    this.deleted = noChange();
  }

  get methods(): PaymentMethodBase[] {
    return (this.containers ?? []).flatMap(({ instance }) => instance ?? []);
  }

  /** Those that the guest pays with. */
  get chosen(): PaymentMethodBase[] {
    return this.methods.filter(({ isSelected }) => isSelected);
  }

  /** The chosen gift cards; one whose balance isn't known yet pays nothing. */
  get giftCards(): PaymentMethodBase[] {
    return this.methods.filter(({ chosenBalance }) => typeof chosenBalance === 'number');
  }

  get saved(): PaymentContainer[] {
    return (this.containers ?? []).filter(({ billingSchemeAccount }) => billingSchemeAccount);
  }

  /** For a new payment of one of these kinds. */
  fresh(...types: string[]): PaymentContainer[] {
    return (this.containers ?? []).filter((one) => !one.billingSchemeAccount && types.includes(one.type ?? ''));
  }

  setDefaultPayment(): void {
    for (const { billingSchemeAccount, instance } of this.containers ?? []) {
      if (billingSchemeAccount?.isdefault) instance?.select();
    }
    if (!settingsStore.addCreditCardViaButton && !this.chosen.length) this.containers?.[0]?.instance?.select();
  }

  add(type: string, billingScheme: BillingScheme): void {
    const record = { type, billingScheme, billingSchemeAccount: null, selected: true, added: true };
    this.containers = [...(this.containers ?? []), new PaymentContainer(record)];
  }

  addedMethod(method: PaymentMethodBase): void {
    this.added.next(this.changeOf(method));
  }

  selectedMethod(method: PaymentMethodBase): void {
    this.selected.next(this.changeOf(method));
  }

  deletedMethod(method: PaymentMethodBase): void {
    this.deleted.next(this.changeOf(method));
    this.containers = (this.containers ?? []).filter(({ instance }) => instance !== method);
  }

  /** Whether each method may be used, or whether another one of a kind may join them. */
  validPayments(adding = false, kind?: string, method?: PaymentMethodBase): Promise<unknown>[] {
    if (method) return [method.valid(adding, kind)];
    return this.methods.map((each) => each.valid(adding, kind).finally(() => each.resetCaptcha()));
  }

  submitPayments(
    payload?: unknown,
    method?: PaymentMethodBase,
    payer?: ApplePayPayer | null,
  ): Promise<PaymentBillingAccount | null>[] {
    return (method ? [method] : this.methods).map((each) => each.submit(payload, payer));
  }

  /** What places the order in place of the usual submission, where a method does so itself. */
  getCheckoutOverrideFuncFromPaymentContainer(submission: PaymentSubmission): (() => Promise<Order>) | null {
    for (const method of this.chosen) {
      const place = method.paymentForm && method.getCheckoutOverrideFunc(submission);
      if (place) return place;
    }
    return null;
  }

  toggleNewCCForm(showErrors: (form: NonNullable<PaymentMethodBase['creditCardForm']>) => void): void {
    const card = this.methods.find(({ creditCardForm }) => creditCardForm);
    if (card?.isSelected) showErrors(card.creditCardForm!);
    else card?.select();
  }

  hasSavedCC(): boolean {
    return this.methods.some(({ savedCreditCardForm }) => savedCreditCardForm);
  }

  isApplePaymentContainer({ type, billingScheme }: Pick<PaymentMethodBase, 'type' | 'billingScheme'>): boolean {
    return type === PaymentType.External && billingScheme?.name === 'Apple Pay';
  }

  /** The names of the chosen methods, for analytics. */
  getPaymentType(): string {
    const names = this.chosen.map((method) => {
      return method.isPrepaid() ? method.prepaidForm?.value.prepaiddescription : method.billingScheme?.name;
    });
    return names.sort().join(', ');
  }

  private changeOf(changed: PaymentMethodBase): PaymentMethodsChange {
    return new PaymentMethodsChange({ changed, list: (this.containers ?? []).map(({ instance }) => instance) });
  }
}

function noChange(): BehaviorSubject<PaymentMethodsChange> {
  return new BehaviorSubject(new PaymentMethodsChange());
}
