import { toUSD } from '../../core/util/numbers';

/** What the chosen payments leave open. */
export function openAmount(total: number, paid: number[]): number {
  return toUSD(total - toUSD(paid.reduce((sum, amount) => sum + amount, 0)));
}

/** Payment providers count in cents. */
export function inCents(amount: number | null | undefined): number {
  return Math.round((amount ?? 0) * 100);
}
