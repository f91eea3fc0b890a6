import { BaseModel, type Source } from '../base-model';

/** The guest's points. */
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
