import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { SingleScanToken } from './single-scan-token';

type Id = string | number | null | undefined;

/** The last code of each kind: for a card, for a reward, and for both together. None answers for another kind. */
export class ScanCodeCache extends BaseModel {
  paymentOnly: SingleScanToken | null = null;
  /** The card's `uuid`. */
  paymentOnlyId: Id = null;
  rewardOnly: SingleScanToken | null = null;
  rewardOnlyId: Id = null;
  paymentPlusReward: SingleScanToken | null = null;
  paymentPlusRewardIds: { paymentId: Id; rewardId: Id } | null = null;

  constructor(source?: Source<ScanCodeCache>) {
    super();
    this.initialize(
      withModels(source, {
        paymentOnly: SingleScanToken,
        rewardOnly: SingleScanToken,
        paymentPlusReward: SingleScanToken,
      }),
    );
  }

  /** The code for exactly this choice, as long as it can still be used. */
  getCachedToken(paymentId: Id, rewardId: Id): string | null {
    const token = this.tokenFor(paymentId, rewardId);
    return token && !token.isExpired() ? token.single_scan_code : null;
  }

  setCachedScanCode(paymentId: Id, rewardId: Id, token: SingleScanToken): void {
    if (paymentId && rewardId) {
      this.paymentPlusReward = token;
      this.paymentPlusRewardIds = { paymentId, rewardId };
    } else if (paymentId) {
      this.paymentOnly = token;
      this.paymentOnlyId = paymentId;
    } else if (rewardId) {
      this.rewardOnly = token;
      this.rewardOnlyId = rewardId;
    }
  }

  private tokenFor(paymentId: Id, rewardId: Id): SingleScanToken | null {
    if (paymentId && rewardId) {
      const ids = this.paymentPlusRewardIds;
      return ids?.paymentId === paymentId && ids.rewardId === rewardId ? this.paymentPlusReward : null;
    }
    if (paymentId) return this.paymentOnlyId === paymentId ? this.paymentOnly : null;
    return rewardId && this.rewardOnlyId === rewardId ? this.rewardOnly : null;
  }
}
