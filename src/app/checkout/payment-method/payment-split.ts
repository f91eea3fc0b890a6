import type { Restaurant } from '../../core/models/stores/restaurant';
import { toUSD } from '../../core/util/numbers';
import { PaymentType } from './payment-type';

// How the payments of one order share its total and its tip, and which of them go together.

export interface Share {
  amount: number;
  /** The part of `amount` that is tip. */
  tip: number;
}

export interface PaymentSplit {
  /** Of the gift cards, in the order of their balances as given. */
  shares: Share[];
  /** What is left for a card, a wallet or the counter. */
  rest: Share;
  /** The gift cards pay for everything. */
  covered: boolean;
}

/** Gift cards pay first, the smallest balance before the others. */
export function splitPayment(bill: { total?: number; tip?: number }, balances: number[]): PaymentSplit {
  const rest = { amount: bill.total ?? 0, tip: bill.tip ?? 0 };
  const shares: Share[] = [];
  for (const [place, balance] of [...balances.entries()].sort(([, one], [, other]) => one - other)) {
    const share = { amount: Math.min(balance, rest.amount), tip: Math.min(balance, rest.tip) };
    rest.amount = toUSD(rest.amount - share.amount);
    rest.tip = toUSD(rest.tip - share.tip);
    shares[place] = share;
  }
  return { shares, rest, covered: rest.amount <= 0 };
}

/** Whether one order may have several payments there; a store that doesn't say allows it. */
export function splitsPayments(store: Restaurant | null | undefined): boolean {
  return store?.supportssplitpayments !== false;
}

export interface PaymentKind {
  type: string | null | undefined;
  /** The balance of a chosen gift card, once it is known; null for every other payment. */
  chosenBalance: number | null;
}

/** What may pay the rest of an order beside gift cards. */
const BESIDE_GIFT_CARDS = [PaymentType.GiftCard, PaymentType.CreditCard, PaymentType.External, PaymentType.Prepaid];

/** Whether another payment gives way to the one that the guest has just chosen. A kind that isn't named here pays alone. */
export function givesWay(
  other: PaymentKind,
  chosen: PaymentKind,
  { covered, maySplit }: { covered: boolean; maySplit: boolean },
): boolean {
  if (!maySplit) return true;
  if (chosen.type === PaymentType.External) return false; // its sheet can still be closed
  if (chosen.type === PaymentType.CreditCard) return covered || other.type !== PaymentType.GiftCard;
  if (chosen.type !== PaymentType.GiftCard) return true;
  return (covered && other.chosenBalance === null) || !BESIDE_GIFT_CARDS.some((type) => type === other.type);
}
