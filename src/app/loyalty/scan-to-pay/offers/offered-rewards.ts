import type { UnifiedReward } from '../../../core/models/loyalty/unified-reward';

/**
 * What the guest can use at the till: first what never ends and costs nothing, then what ends soonest, then what costs
 * the fewest points.
 */
export function offeredRewards(rewards: UnifiedReward[], points: number): UnifiedReward[] {
  return rewards
    .filter((reward) => (reward.points ?? 0) <= points)
    .map((reward) => ({ reward, place: placeOf(reward) }))
    .sort(({ place: [rank, value] }, { place: [otherRank, other] }) => rank - otherRank || value - other || 0)
    .map(({ reward }) => reward);
}

function placeOf({ expiry_date, points }: UnifiedReward): [rank: number, value: number] {
  if (expiry_date) return [1, Date.parse(expiry_date) || Number.MAX_VALUE]; // an unreadable date comes last
  return points ? [2, points] : [0, 0];
}
