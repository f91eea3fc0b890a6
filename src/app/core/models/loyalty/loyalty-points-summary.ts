import { BaseModel, type Source } from '../base-model';

/** The guest's points. Punchh fills `currentPoints` and `lifetimePoints`; the others are for a provider with tiers. */
export class LoyaltyPointsSummary extends BaseModel {
  currentPoints?: number;
  currentTierPoints?: number;
  currentTierName?: string;
  nextTierPoints?: number;
  nextTierName?: string;
  nextTierTotal?: number;
  lifetimePoints?: number;
  loyaltyId?: string;

  constructor(source?: Source<LoyaltyPointsSummary>) {
    super();
    this.initialize(source);
  }
}
