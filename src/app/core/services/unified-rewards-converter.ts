/*
 * Copies a reward into a common record through its getters, without keeping any state. There is
 * one conversion for rewards a guest holds and one for rewards still to be bought; the type
 * records which was used, and originalData keeps the source object within reach.
 */
import { Injectable } from '@angular/core';
import { RewardSourceType } from '../models/enumerations';
import type { PurchasableReward } from '../models/loyalty/purchasable-reward';
import type { UnifiedReward } from '../models/loyalty/unified-reward';
import type { WalletReward } from '../models/loyalty/wallet-reward';

/** Brings the rewards of every service into one form for paying at the till. */
@Injectable({ providedIn: 'root' })
export class UnifiedRewardsConverter {
  convertWalletReward(reward: WalletReward): UnifiedReward {
    return {
      id: reward.getId(),
      type: RewardSourceType.PUNCHH_REWARD,
      name: reward.getName(),
      description: reward.getDescription(),
      image_url: reward.getImageUri(),
      points: reward.getRedeemedValue(),
      expiry_date: reward.getExpirationDate(),
      originalData: reward,
    };
  }

  /**
   * Here points is the price and expiry_date the start date, so the meaning of both fields depends
   * on the type.
   */
  convertPurchasbleReward(reward: PurchasableReward): UnifiedReward {
    return {
      id: reward.getPurchaseId(),
      type: RewardSourceType.PURCHASABLE_REWARD,
      name: reward.getName(),
      description: reward.getDescription(),
      image_url: reward.getImageUri(),
      points: reward.getPrice(),
      expiry_date: reward.getStartDate(),
      originalData: reward,
    };
  }
}
