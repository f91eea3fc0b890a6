import { settingsStore } from '../../settings/settings-store';

/** What the order of rewards goes by; which of it a reward has depends on the loyalty service. */
export interface RankedReward {
  points_required_to_redeem?: number;
  price?: number | string;
  expiration_date?: string | number | Date | null;
  getPrice?(): number | undefined;
}

export function sortRewards<T extends RankedReward>(rewards: T[], byPrice: boolean): T[] {
  if (settingsStore.sessionm) {
    return byPrice
      ? ascending(rewards, (reward) => Number(reward.price ?? 0))
      : ascending(rewards, (reward) => new Date(reward.expiration_date ?? 0).valueOf());
  }
  if (!byPrice || !(settingsStore.punchh || settingsStore.par)) return rewards;
  return ascending(rewards, (reward) => reward.points_required_to_redeem ?? 0).filter((reward) => reward.getPrice?.());
}

/** The cost of the first reward that the balance doesn't pay for; null when it pays for all. */
export function nextRewardLevel(byPrice: RankedReward[], balance: number): number | null {
  return byPrice.map((reward) => reward.points_required_to_redeem ?? 0).find((cost) => cost > balance) ?? null;
}

function ascending<T>(list: T[], value: (entry: T) => number): T[] {
  return [...list].sort((a, b) => value(a) - value(b));
}
