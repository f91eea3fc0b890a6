import { Directive, Input, inject } from '@angular/core';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import { PunchhService } from '../punchh/punchh-service';

/** A reward of the points store, as far away as the guest's points are from its price. */
@Directive()
export abstract class RewardCardBase {
  protected readonly punchhService = inject(PunchhService);

  @Input() reward?: PurchasableReward | null;
  @Input() loyaltyPoints = 0;

  getRewardImage(): string {
    return this.punchhService.getRewardImage(this.reward!);
  }

  isUnlocked(): boolean {
    return this.getPointsNeeded() <= 0;
  }

  getPointsNeeded(): number {
    return (this.reward?.getPrice() ?? 0) - this.loyaltyPoints;
  }
}
