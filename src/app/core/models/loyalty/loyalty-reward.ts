import type { Source } from '../base-model';
import { HeldReward, type WalletReward } from './wallet-reward';

/** A reward of the ordering service's loyalty programme, for a basket. */
export class LoyaltyReward extends HeldReward {
  rewardid!: number;
  membershipid?: string | number;
  reference?: string;
  label?: string;
  fineprint?: string;
  imageurl?: string | null;
  expirationdate?: string | null;
  applied?: boolean;
  /** How many units of it the guest holds. */
  quantityavailable?: number;
  meta_data?: string;
  /** Image of the same reward at the loyalty service. */
  loyaltyProviderImageUrl?: string | null;

  constructor(source?: Source<LoyaltyReward>) {
    super();
    this.initialize(source);
  }

  getId(): number {
    return this.rewardid;
  }

  override getName(): string | undefined {
    return this.label;
  }

  getImageUri(): string | null | undefined {
    return this.imageurl;
  }

  getExpirationDate(): string | null | undefined {
    return this.expirationdate;
  }

  override getTerms(): string | undefined {
    return this.fineprint;
  }

  override isApplied(): boolean {
    return !!this.applied;
  }

  override getMemebershipId(): string | number | undefined {
    return this.membershipid;
  }

  override getReference(): string | null {
    return this.reference ?? null;
  }

  getMetaData(): string | undefined {
    return this.meta_data;
  }

  /** Takes image and expiry date from the loyalty service's record of the same reward. */
  setLoyaltyData(reward: WalletReward): void {
    this.imageurl = reward.getImageUri();
    this.expirationdate = reward.getExpirationDate();
  }
}
