/*
 * Gathers the payer, the card and the billing scheme of a wallet payment. The constructor passes
 * the source on without `withModels`, so `digitalwallet` has no model class of its own.
 */
import { BaseModel, type Source } from '../base-model';

/** Payer and card of a wallet payment. */
export class DigitalWalletPayment extends BaseModel {
  firstname?: string;
  lastname?: string;
  emailaddress?: string;
  usertype?: string;
  authtoken?: string | null;
  contactnumber?: string;
  cardnumber?: string;
  billingmethod?: string;
  digitalwallet?: { cardtype?: string; cardlastfour?: string };
  billingschemeid?: number;
  zip?: string;

  constructor(source?: Source<DigitalWalletPayment>) {
    super();
    this.initialize(source);
  }
}
