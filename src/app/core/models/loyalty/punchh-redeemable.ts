import type { Source } from '../base-model';
import { PointsRedeemable } from './purchasable-reward';

/** A reward that the guest already holds, about to be redeemed; `redeemable_id` is that reward's id. */
export class PunchhRedeemable extends PointsRedeemable {
  constructor(source?: Source<PunchhRedeemable>) {
    super();
    this.initialize(source);
  }
}
