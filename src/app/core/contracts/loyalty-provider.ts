import type { LoyaltyHistoryEvent } from '../models/loyalty/loyalty-history-event';
import type { ProviderProfile } from '../models/providers/provider-profile';
import type { PunchhRedemption } from '../models/loyalty/punchh-redemption';
import type { PurchasableReward } from '../models/loyalty/purchasable-reward';
import type { WalletReward } from '../models/loyalty/wallet-reward';

/** A `ttl` that asks the server anew and, unlike "0", leaves all other kept answers alone. */
export const ANEW = 'anew';

/**
 * The guest's loyalty programme, reached through `QuorvaLoyaltyProvider`. What a provider reads it also stores in the
 * state, where the pages listen. Without a programme every read answers null.
 *
 * `ttl` is for how many seconds (as text) an answer may serve again; "0" asks the server anew, absent leaves it to the
 * provider.
 */
export interface LoyaltyProvider {
  /** The provider's own record of the guest; without a user, of the one who is signed in. */
  getLoyaltyProfile(user?: ProviderProfile | null, ttl?: string): Promise<ProviderProfile | null>;
  /** The rewards that the guest holds. Read the profile first: part of them comes with it. */
  getLoyaltyRewards(ttl?: string): Promise<WalletReward[] | null>;
  /** Stores the rewards that points can buy. */
  getPurchasableRewards(ttl?: string): Promise<{ type: string; payload: PurchasableReward[] } | null>;
  /** Stores the rewards that the guest holds. */
  getWalletRewards(ttl?: string): Promise<{ type: string; payload: WalletReward[] | null } | null>;
  /** Whether the value is this provider's own profile record. */
  checkProfileInstance(profile: unknown): boolean;
  /** Spends the points. Once the purchase is done, nothing that is read afterwards makes it fail, nor does a lost answer. */
  purchaseReward(reward: PurchasableReward): Promise<PunchhRedemption | null>;
  getLoyaltyHistory(): Promise<LoyaltyHistoryEvent[] | null>;
}
