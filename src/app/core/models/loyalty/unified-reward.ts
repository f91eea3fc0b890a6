import type { RewardSourceType } from '../enumerations';
import type { PurchasableReward } from './purchasable-reward';
import type { WalletReward } from './wallet-reward';

/** A reward at the till, held or to be bought with points. Made by `UnifiedRewardsConverter`. */
export interface UnifiedReward {
  id: string | number;
  type: RewardSourceType;
  name: string | null | undefined;
  description: string | null | undefined;
  image_url: string | null | undefined;
  /** Its price, or what a reward in use has cost. */
  points: number | null | undefined;
  /** Rewards of the points store don't expire: theirs is the day from which they are sold. */
  expiry_date: string | null | undefined;
  /** The very record that it was made from. */
  originalData: WalletReward | PurchasableReward;
}
