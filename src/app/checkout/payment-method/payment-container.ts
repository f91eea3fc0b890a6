import type { PaymentMethodBase } from './payment-method-base';
import { BaseModel, type Source } from '../../core/models/base-model';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { BillingSchemeAccount } from '../../core/models/payment/billing-scheme-account';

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
