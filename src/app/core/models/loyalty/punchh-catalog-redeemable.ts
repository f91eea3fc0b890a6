import type { Source } from '../base-model';
import { PointsRedeemable } from './purchasable-reward';

/** A reward of the points store. */
export class PunchhCatalogRedeemable extends PointsRedeemable {
  constructor(source?: Source<PunchhCatalogRedeemable>) {
    super();
    this.initialize(source);
  }
}
