import { Injectable, type OnDestroy, inject } from '@angular/core';
import { Subscription } from 'rxjs';
import { RewardSourceType } from '../../../core/models/enumerations';
import { ScanCodeCache } from '../../../core/models/loyalty/scan-code-cache';
import { ScanCodePaymentType, ScanCodeRequest } from '../../../core/models/loyalty/scan-code-request';
import type { UnifiedReward } from '../../../core/models/loyalty/unified-reward';
import { settingsStore } from '../../../core/settings/settings-store';
import { LocalAppStateActions } from '../../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../../core/state/local-app-state-selectors';
import { SessionIdentity } from '../../../core/state/session-identity';
import { LoggerService } from '../../../core/util/logger-service';
import { ParPaymentApiService } from '../cards/par-payment-api-service';

/** Gives the code that the guest shows at the till, and the same one again as long as it can be used. */
@Injectable({ providedIn: 'root' })
export class ScanCodeService implements OnDestroy {
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly parPaymentApiService = inject(ParPaymentApiService);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly loggerService = inject(LoggerService).for('ScanCodeService');

  private scanCodeCache = new ScanCodeCache();
  private subscriptions = Subscription.EMPTY;

  /**
   * The code for a card (its `uuid`), a reward, or both; null without either, and when it comes after the guest has signed out.
   * Rejects with a `PaymentError`.
   */
  async getScanCode(card?: string | null, reward?: UnifiedReward | null): Promise<string | null> {
    if (!card && !reward) {
      this.loggerService.error('We need either selected payment card or reward to generate scan code');
      return null;
    }
    this.followState();
    const known = this.scanCodeCache.getCachedToken(card, reward?.id);
    if (known) return known;

    const session = this.sessionIdentity.current;
    const token = await this.parPaymentApiService.generateSingleScanCode(requestFor(card, reward));
    if (this.sessionIdentity.current !== session) return null;
    this.scanCodeCache.setCachedScanCode(card, reward?.id, token);
    this.localAppStateActions.setScanCode(new ScanCodeCache(this.scanCodeCache));
    return token.single_scan_code;
  }

  /** Until when a code that was given may be shown. */
  usableUntil(code: string | null): number | undefined {
    const { paymentOnly, rewardOnly, paymentPlusReward } = this.scanCodeCache;
    return [paymentOnly, rewardOnly, paymentPlusReward]
      .find((token) => token?.single_scan_code === code)
      ?.usableUntil();
  }

  /** The till has taken a reward: its code is dead, however young. */
  forgetRewardCodes(): void {
    this.followState();
    this.localAppStateActions.setScanCode(
      new ScanCodeCache({ ...this.scanCodeCache, rewardOnly: null, paymentPlusReward: null }),
    );
  }

  cleanup(): void {
    this.subscriptions.unsubscribe();
  }

  ngOnDestroy(): void {
    this.cleanup();
  }

  /** Signing out empties the state, also while no page is open that listens: so each question catches up first. */
  private followState(): void {
    if (!this.subscriptions.closed) return;
    this.subscriptions = this.localAppStateSelectors.scanCode.subscribe((cache) => {
      this.scanCodeCache = new ScanCodeCache(cache); // restored state holds a plain record
    });
  }
}

function requestFor(card?: string | null, reward?: UnifiedReward | null): ScanCodeRequest {
  const request = new ScanCodeRequest({ client: settingsStore.apiClientId });
  if (card) {
    request.payment_type = ScanCodePaymentType.RECURRING;
    request.transaction_token = card;
  }
  if (reward?.type === RewardSourceType.PUNCHH_REWARD) request.reward_id = reward.id;
  if (reward?.type === RewardSourceType.PURCHASABLE_REWARD) request.redeemable_id = reward.id;
  return request;
}
