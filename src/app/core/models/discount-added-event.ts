import { BaseModel, type Source } from './base-model';

export class DiscountAddedEvent extends BaseModel {
  /** "promo_applied" or "reward_applied". */
  discount_event?: string;
  discount_name?: string;
  discount_amount?: number;
  /** A coupon's description or a reward's metadata. */
  loyalty_value?: any;

  constructor(source?: Source<DiscountAddedEvent>) {
    super();
    this.initialize(source);
  }
}
