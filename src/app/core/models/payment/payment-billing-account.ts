import { BaseModel, type Source } from '../base-model';
import { BillingField } from './billing-field';
import { withModels } from '../model-conversion';

/** One payment of an order. */
export class PaymentBillingAccount extends BaseModel {
  billingmethod = 'creditcard';
  billingschemeid: number | null = null;
  billingfields: BillingField[] = [];
  amount: number | null = null;
  tipportion = 0;
  cardnumber: string | null = null;
  expiryyear: number | null = null;
  expirymonth: number | null = null;
  cvv: string | null = null;
  zip: string | null = null;
  streetaddress = '';
  streetaddress2 = '';
  city = '';
  state = '';
  country: string | null = null;
  saveonfile: boolean | 'false' = false;
  transactionid: string | null = null;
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
