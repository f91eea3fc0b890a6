/*
 * Shows a reward of the points store and sells it for points. A press asks the guest first, then
 * buys, then opens the details of what was bought; a failed purchase ends in an alert instead.
 * `isBuying` marks the time between the yes and the answer, and both the button and the guard
 * against a second purchase read it.
 */
import { Component, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { RewardCardBase } from './reward-card-base';

/**
 * For a price of 100, a guest with 60 points gets a disabled button saying "40 Points Away"; from
 * 100 points on it is enabled and says "View Details". `|| null` takes the `aria-busy` attribute
 * off instead of writing "false".
 */
@Component({
  selector: 'app-custom-purchasable-reward-card',
  imports: [SvgIconComponent],
  template: `
    @if (reward; as offered) {
      <span class="stage"><img [src]="getRewardImage()" alt="" /></span>
      @if (!isUnlocked()) {
        <span class="lock"><svg type="gray-corner-lock"></svg></span>
      }
      @if (offered.getName(); as name) {
        <h3>{{ name }}</h3>
      }
      @if (points) {
        <p>{{ points }} Points</p>
      }
      <button
        type="button"
        [class]="isUnlocked() ? 'btn--primary--sm' : 'btn--secondary--sm'"
        [disabled]="!isUnlocked()"
        [attr.aria-busy]="isBuying || null"
        (click)="redeemRewardDollarsInStore()"
      >
        @if (isBuying) {
          <span class="spinner"></span>
        }
        {{ isUnlocked() ? 'View Details' : getPointsNeeded() + ' Points Away' }}
      </button>
    }
  `,
  styleUrl: './reward-card.scss',
  host: { '[class.locked]': '!isUnlocked()' },
})
export class CustomPurchasableRewardCardComponent extends RewardCardBase {
  private readonly appStateActions = inject(AppStateActions);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly translateService = inject(TranslateService);

  protected isBuying = false;

  /** Spends the points, once the guest has agreed: the code to show at the till exists only after that. */
  async redeemRewardDollarsInStore(): Promise<void> {
    // Checked twice, because `isBuying` is still false while the question is open. Two quick
    // presses can both get a yes; the first then sets the flag with no wait in between, and the
    // second stops at the last check.
    if (this.isBuying || !(await this.agreesToBuy()) || this.isBuying) return;
    this.isBuying = true;
    let bought: WalletReward | null | undefined;
    try {
      bought = await this.appStateActions.purchaseReward(this.reward!);
    } catch (failure) {
      this.throwErrorModal(failure);
    } finally {
      // Reset after a failure too, so that the guest can try again, and before the details open,
      // so that the button isn't busy behind them.
      this.isBuying = false;
    }
    // Stays unset after a failure. Opening the details outside the `try` keeps a failure there
    // from being told as a failed purchase.
    if (bought) await this.showRewardDetailsModal(bought);
  }

  async showRewardDetailsModal(reward: WalletReward): Promise<void> {
    const script = await dialogScript(import('./custom-reward-redemption-modal-component'));
    if (!script) return;
    await this.dialogOpener.open({
      component: script.CustomRewardRedemptionModalComponent,
      componentProps: { reward },
      cssClass: 'sheet',
      canDismiss: true,
      htmlAttributes: { 'aria-label': reward.getName() || 'Reward' },
    });
  }

  /**
   * Takes the first entry when `error` is a list: `{ error: ['Sold out', 'No'] }` gives "Sold
   * out". Anything else, also a plain `Error`, null or an empty list, gets the general text.
   */
  throwErrorModal(failure: unknown): void {
    const errors = (failure as { error?: unknown } | null)?.error;
    this.appStateActions.openAlertModalWith(
      "Sorry Something's Wrong",
      (Array.isArray(errors) && errors[0]) || 'Sorry we were unable to process this request, please try again later.',
      'Ok',
    );
  }

  private agreesToBuy(): Promise<boolean> {
    const values = { name: this.reward!.getName(), points: this.points };
    const text = (name: string): string => this.translateService.instant(`Alert_Action.buy_reward.${name}`, values);
    return this.appStateActions.ask({
      title: text('title'),
      description: text('description'),
      button: text('buttonLabel'),
      closeButton: text('closeButton'),
    });
  }

  protected get points(): unknown {
    return (this.reward as { points_required_to_redeem?: unknown } | null | undefined)?.points_required_to_redeem;
  }
}
