import { BaseModel, type Source } from '../base-model';

/** What pays at the till. */
export enum ScanCodePaymentType {
  CREDIT_CARD = 'CreditCard',
  GIFT_CARD = 'GiftCard',
  /** A saved card. */
  RECURRING = 'recurring',
}

/** Asks for one code to scan at the till. What nobody sets stays out of the request. */
export class ScanCodeRequest extends BaseModel {
  client?: string;
  payment_type?: ScanCodePaymentType;
  /** The saved card's `uuid`. */
  transaction_token?: string;
  /** A reward that the guest holds; never together with `redeemable_id`. */
  reward_id?: string | number;
  /** A reward to be bought with points. */
  redeemable_id?: string | number;

  constructor(source?: Source<ScanCodeRequest>) {
    super();
    this.initialize(source);
  }
}
