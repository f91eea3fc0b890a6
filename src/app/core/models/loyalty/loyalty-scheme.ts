/*
 * Wraps a basket's programme in two levels, a scheme with its membership and a membership with its
 * rewards, each constructor naming the model class for the level below.
 */
import { BaseModel, type Source } from '../base-model';
import { LoyaltyReward } from './loyalty-reward';
import { withModels } from '../model-conversion';

/** The ordering service's loyalty programme for a basket. */
export class LoyaltyScheme extends BaseModel {
  id?: number;
  membership?: LoyaltyMembership;

  constructor(source?: Source<LoyaltyScheme>) {
    super();
    // `LoyaltyMembership` is declared further down, so no scheme may be built before this module
    // has finished loading.
    this.initialize(withModels(source, { membership: LoyaltyMembership }));
  }
}

export class LoyaltyMembership extends BaseModel {
  membershipnumber?: string;
  rewards?: LoyaltyReward[];

  constructor(source?: Source<LoyaltyMembership>) {
    super();
    this.initialize(withModels(source, { rewards: LoyaltyReward }));
  }
}
