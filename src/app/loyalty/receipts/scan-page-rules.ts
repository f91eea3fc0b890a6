import { RewardSourceType } from '../../core/models/enumerations';
import type { ParPaymentCard } from '../../core/models/loyalty/par-payment-card';
import type { PunchhReward } from '../../core/models/loyalty/punchh-reward';
import type { UnifiedReward } from '../../core/models/loyalty/unified-reward';
import { PaymentError } from '../scan-to-pay/cards/payment-error';

/** The card to pay with: the preferred one, else the first that is still valid. */
export function validPreferredCard(cards: ParPaymentCard[]): ParPaymentCard | null {
  const valid = cards.filter((card) => !card.isExpired());
  return valid.find(({ preferred }) => preferred) ?? valid[0] ?? null;
}

/** What a link to the scan page asks for: a reward by its own id, or a held one by that of its item. */
export interface WantedReward {
  rewardId: string | null;
  redeemableId: string | null;
}

/** A link picks only among the rewards that the guest holds: an item that costs points may have the same id. */
export function wantedReward(
  rewards: UnifiedReward[],
  { rewardId, redeemableId }: WantedReward,
): UnifiedReward | undefined {
  const held = rewards.filter(({ type }) => type === RewardSourceType.PUNCHH_REWARD);
  if (rewardId) return held.find(({ id }) => String(id) === rewardId);
  return held.find(
    ({ originalData }) => String((originalData as PunchhReward).redemption_details?.redeemable_id) === redeemableId,
  );
}

export function errorTexts(error: unknown): { title: string; message: string } {
  return error instanceof PaymentError
    ? { title: 'OOPS! Something went wrong', message: error.userMessage }
    : { title: 'Something went wrong', message: 'An unexpected error occurred. Please try again.' };
}
