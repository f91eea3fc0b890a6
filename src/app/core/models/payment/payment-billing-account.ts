import { BaseModel, type Source } from '../base-model';
import { BillingField } from './billing-field';
import { withModels } from '../model-conversion';

/** One payment of an order. */
export class PaymentBillingAccount extends BaseModel {
  billingmethod = 'creditcard';
  billingschemeid?: number;
  billingfields: BillingField[] = [];
  amount?: number;
  tipportion = 0;
  cardnumber?: string;
  expiryyear?: number;
  expirymonth?: number;
  cvv?: string;
  zip?: string;
  streetaddress = '';
  streetaddress2 = '';
  city = '';
  state = '';
  country?: string;
  saveonfile: boolean | 'false' = false;
  transactionid?: string;
  /** Of a card that the card fields have turned into a token. */
  token?: string;
  cardtype?: string;
  cardlastfour?: string;
  /** Of a saved account. */
  billingaccountid?: string | number;
  digitalwallet?: { cardtype?: string; cardlastfour?: string };

  constructor(source?: Source<PaymentBillingAccount>) {
    super();
    this.initialize(withModels(source, { billingfields: BillingField }));
  }
}
