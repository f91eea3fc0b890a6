/*
 * Gathers the guest's contact data, the card data and the list of payments into one record, with
 * defaults for a guest who saves nothing. withModels turns the entries of billingaccounts into
 * PaymentBillingAccount models before initialize takes them over.
 */
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { PaymentBillingAccount } from './payment-billing-account';

/** What the checkout sends to place an order. */
export class OrderSubmission extends BaseModel {
  firstname?: string;
  lastname?: string;
  emailaddress?: string;
  contactnumber?: string;
  reference = '';
  orderref = '';
  usertype = 'guest';
  authtoken: string | null = null;
  guestoptin = false;
  /**
   * May be the text 'false', which is truthy: compare it explicitly instead of testing it as a
   * condition.
   */
  saveonfile: boolean | 'false' = false;
  token = '';
  billingmethod = '';
  billingschemeid: number | null = null;
  cardtype = '';
  cardlastfour = '';
  expiryyear: number | null = null;
  expirymonth: number | null = null;
  zip = '';
  billingaccounts: PaymentBillingAccount[] = [];

  constructor(source?: Source<OrderSubmission>) {
    super();
    this.initialize(withModels(source, { billingaccounts: PaymentBillingAccount }));
  }
}
