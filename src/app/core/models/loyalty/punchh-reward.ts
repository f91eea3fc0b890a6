/*
 * Answers for a reward from its own id, image and expiry fields, and leaves name and description
 * to the base class. A nested redemption is kept as a model of its own.
 */
import type { Source } from '../base-model';
import { withModels } from '../model-conversion';
import { PunchhRedemption } from './punchh-redemption';
import { HeldReward } from './wallet-reward';

/** A reward or offer that the guest can redeem. */
export class PunchhReward extends HeldReward {
  reward_id!: number;
  reward_image_url?: string | null;
  expiring_at?: string;
  redemption_tracking_code?: string;
  redemption_details?: PunchhRedemption;

  constructor(source?: Source<PunchhReward>) {
    super();
    this.initialize(withModels(source, { redemption_details: PunchhRedemption }));
  }

  getId(): number {
    return this.reward_id;
  }

  getImageUri(): string | null | undefined {
    return this.reward_image_url;
  }

  getExpirationDate(): string | undefined {
    return this.expiring_at;
  }

  /**
   * An empty code counts as none. The code inside `redemption_details` is not consulted.
   */
  override getBarcode(): string | null {
    return this.redemption_tracking_code || null;
  }
}
