import { BaseModel, type Source } from '../base-model';

export class DiscountAddedEvent extends BaseModel {
  /** "promo_applied" or "reward_applied". */
  discount_event?: string;
  discount_name?: string;
  discount_amount?: number;
  /** A coupon's code. */
  discount_id?: string;
  /** A coupon's description or a reward's metadata. */
  loyalty_value?: string;

  constructor(source?: Source<DiscountAddedEvent>) {
    super();
    this.initialize(source);
  }
}
