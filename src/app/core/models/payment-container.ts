import type { PaymentMethodBase } from '../../checkout/payment-method/payment-method-base';
import { BaseModel, type Source } from './base-model';
import type { BillingScheme } from './billing-scheme';
import type { BillingSchemeAccount } from './billing-scheme-account';

/** One place on the checkout page for a payment method. */
export class PaymentContainer extends BaseModel {
  type?: string;
  billingScheme?: BillingScheme | null;
  billingSchemeAccount?: BillingSchemeAccount | null;
  selected = false;
  added = false;
  /** The place's payment component. */
  instance?: PaymentMethodBase;

  constructor(source?: Source<PaymentContainer>) {
    super();
    this.initialize(source);
  }
}
