/*
 * Base for components that show one reward: the parent binds the reward and the points, and the
 * Punchh service supplies the picture.
 */
import { Directive, Input, inject } from '@angular/core';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { PunchhService } from '../punchh/punchh-service';

/** A reward that the guest holds. */
@Directive()
export abstract class ScanRewardCardBase {
  protected readonly punchhService = inject(PunchhService);

  @Input() reward?: WalletReward | null;
  @Input() loyaltyPoints = 0;

  /**
   * Call it only once `reward` is set: the `!` checks nothing at run time.
   */
  getRewardImage(): string {
    return this.punchhService.getRewardImage(this.reward!);
  }
}
