import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { PunchhRedeemable } from '../../core/models/loyalty/punchh-redeemable';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { AppStateActions } from '../../core/state/actions/app-state-actions';

/** Gets the code by which the till takes a reward: a held reward has one only after it was redeemed. */
@Injectable({ providedIn: 'root' })
export class RewardCodeService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly translateService = inject(TranslateService);

  /** Gives the redemption with its code, or null when the service refused; the guest has been told by then. */
  async redeem(reward: WalletReward): Promise<WalletReward | null> {
    const redeemable_image_url = reward.getImageUri(); // the redemption takes its picture from there
    try {
      return await this.appStateActions.purchaseReward(
        new PunchhRedeemable({ ...reward, redeemable_image_url, redeemable_id: reward.getId() }),
      );
    } catch (failure) {
      const errors = (failure as { error?: unknown } | null)?.error;
      this.appStateActions.openAlertModalWith(
        'Oops',
        (Array.isArray(errors) && errors[0]) || 'Sorry we were unable to process this request, please try again later.',
        this.translateService.instant('Alert_Action.punchh_too_many_attempts.button_label'),
      );
      return null;
    }
  }
}
