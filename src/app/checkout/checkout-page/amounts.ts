import { toUSD } from '../../core/util/numbers';

/** What the chosen payments leave open. */
export function openAmount(total: number, paid: number[]): number {
  return toUSD(total - toUSD(paid.reduce((sum, amount) => sum + amount, 0)));
}

/** What a wallet pays beside a gift card. One that would cover the whole order stays out of it, and the wallet pays all. */
export function walletAmount(total: number, giftCard: number | null | undefined): number {
  const rest = openAmount(total, [giftCard ?? 0]);
  return rest > 0 ? rest : total;
}

/** Payment providers count in cents. */
export function inCents(amount: number | null | undefined): number {
  return Math.round((amount ?? 0) * 100);
}
