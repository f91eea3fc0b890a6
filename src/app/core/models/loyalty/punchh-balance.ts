/*
 * Gathers the guest's rewards, open redemptions, points and messages in one model. The constructor
 * names a class for each nested part that has one, so that their getters can be used.
 */
import type { AppMessage } from './app-message';
import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { PunchhRedemption } from './punchh-redemption';
import { PunchhReward } from './punchh-reward';

/** What the guest holds at the loyalty service. */
export class PunchhBalance extends BaseModel {
  active_redemptions?: PunchhRedemption[];
  rewards?: PunchhReward[];
  account_balance?: PunchhAccountBalance;
  messages?: AppMessage[];

  constructor(source?: Source<PunchhBalance>) {
    super();
    this.initialize(
      withModels(source, {
        active_redemptions: PunchhRedemption,
        rewards: PunchhReward,
        account_balance: PunchhAccountBalance,
      }),
    );
  }
}

export class PunchhAccountBalance extends BaseModel {
  redeemable_points?: number;
  lifetime_points?: number;

  constructor(source?: Source<PunchhAccountBalance>) {
    super();
    this.initialize(source);
  }
}
