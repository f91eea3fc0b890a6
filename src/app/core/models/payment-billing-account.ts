/*
 * Describes one payment by method, amount, card and address; it starts as a credit card payment
 * without a tip that isn't to be saved. The constructor rebuilds the entries of `billingfields` as
 * BillingField models and passes the other fields on unconverted.
 */
import { BaseModel, type Source } from './base-model';
import { BillingField } from './billing-field';
import { withModels } from './model-conversion';

/** One payment of an order. */
export class PaymentBillingAccount extends BaseModel {
  billingmethod = 'creditcard';
  billingschemeid?: number;
  billingfields: BillingField[] = [];
  amount?: number;
  tipportion = 0;
  cardnumber?: string;
  expiryyear?: any;
  expirymonth?: any;
  cvv?: string;
  zip?: string;
  streetaddress = '';
  streetaddress2 = '';
  city = '';
  state = '';
  country?: string;
  saveonfile: any = false;
  transactionid?: string;

  constructor(source?: Source<PaymentBillingAccount>) {
    super();
    this.initialize(withModels(source, { billingfields: BillingField }));
  }
}
