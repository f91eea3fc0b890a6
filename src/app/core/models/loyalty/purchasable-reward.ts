import { BaseModel } from '../base-model';
import { type RewardId, withLineBreaks } from './wallet-reward';

/** A reward that the guest can buy with points. */
export interface PurchasableReward {
  getImageUri(): string | null | undefined;
  getPurchaseId(): RewardId;
  getStoreId(): string | null | undefined;
  getStartDate(): string | null | undefined;
  getPrice(): number | undefined;
  getPriceName(): string;
  getName(): string | null | undefined;
  getDescription(): string | null | undefined;
  /** The description as markup, with its line breaks. Bind it with `[innerHTML]`, which cleans it. */
  getDescriptionPretty(): string | null | undefined;
  getTerms(): string | null | undefined;
}

/** The two kinds of points rewards below share everything but the name under which their purchase sends the id. */
export abstract class PointsRedeemable extends BaseModel implements PurchasableReward {
  redeemable_id?: RewardId;
  name?: string;
  description?: string;
  redeemable_image_url?: string | null;
  points_required_to_redeem?: number;

  getImageUri(): string | null | undefined {
    return this.redeemable_image_url;
  }

  getPurchaseId(): string {
    return String(this.redeemable_id);
  }

  getStoreId(): string | null {
    return null;
  }

  getStartDate(): string | null {
    return null;
  }

  getPrice(): number | undefined {
    return this.points_required_to_redeem;
  }

  getPriceName(): string {
    return `${this.getPrice()} Glints`;
  }

  getName(): string | undefined {
    return this.name;
  }

  getDescription(): string | undefined {
    return this.description;
  }

  getDescriptionPretty(): string | undefined {
    return withLineBreaks(this.description);
  }

  getTerms(): string | null {
    return null;
  }
}
