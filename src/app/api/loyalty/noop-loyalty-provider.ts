/*
 * Answers loyalty questions with null and the profile check with false, without sending a request.
 * The promises resolve, so callers have to reckon with null where a list of rewards might be
 * expected, not with a rejection.
 */
import { Injectable } from '@angular/core';
import type { LoyaltyProvider } from '../../core/contracts/loyalty-provider';

/** For deployments without a loyalty programme. */
@Injectable({ providedIn: 'root' })
export class NoopLoyaltyProvider implements LoyaltyProvider {
  async getLoyaltyProfile(): Promise<null> {
    return null;
  }

  async getLoyaltyRewards(): Promise<null> {
    return null;
  }

  async getPurchasableRewards(): Promise<null> {
    return null;
  }

  async getWalletRewards(): Promise<null> {
    return null;
  }

  checkProfileInstance(): boolean {
    return false;
  }

  async purchaseReward(): Promise<null> {
    return null;
  }

  async getLoyaltyHistory(): Promise<null> {
    return null;
  }
}
