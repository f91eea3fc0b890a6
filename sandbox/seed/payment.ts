/*
 * Supplies coupons, gift cards and card tokens, and decides how a card payment ends. The outcome
 * is written into the token's own text, so `cardAnswer` needs no table.
 */
import { cents } from '../rules/money.ts';

export interface Coupon {
  description: string;
  expired?: boolean;
  minimum?: number;
  /**
   * Returns the amount to take off, not the new total, and checks neither `expired` nor `minimum`;
   * the caller must. TEN15 gives 1.5 on 15.
   */
  off: (subtotal: number) => number;
}

export const COUPONS: Record<string, Coupon> = {
  SAVE5: { description: '$5 off your order', off: () => 5 },
  SAVE2: { description: '$2 off your order', off: () => 2 },
  TEN15: { description: '10% off orders of $15 or more', minimum: 15, off: (subtotal) => cents(subtotal * 0.1) },
  SUMMER: { description: 'Summer special', expired: true, off: () => 0 },
};

export interface GiftCard {
  number: string;
  pin: string;
  balance: number;
}

/**
 * A function, so that each call starts with full balances even after an earlier list was spent
 * from.
 */
export const giftCards = (): GiftCard[] => [
  { number: '6006111122220100', pin: '1234', balance: 100 },
  { number: '6006111122220020', pin: '1234', balance: 20 },
  { number: '6006111122220005', pin: '1234', balance: 5 },
  { number: '6006111122220000', pin: '1234', balance: 0 },
  { number: '6007111122220025', pin: '', balance: 25 },
];

export const SCHEMES = { creditCard: 11, giftCard: 12, payInStore: 13, wallet: 14 };

/** What the payment service's fields make of the test cards. */
export const CARD_TOKENS: Record<string, string> = {
  '4111111111111111': 'pm_ok_visa_1111',
  '5555555555554444': 'pm_ok_mastercard_4444',
  '378282246310005': 'pm_slow_amex_0005',
  '4000000000000002': 'pm_declined_visa_0002',
};

/** What the processor does with a card token: "pm_ok_visa_1111" is taken, "slow" after a while, all else refused. */
export function cardAnswer(token: unknown): { accepted: boolean; delay: number } {
  // A missing token becomes an empty text and is refused. Wallet tokens are accepted without
  // delay.
  const behaviour = /^pm_(ok|slow|wallet)_[a-z]+_\d{4}$/.exec(String(token ?? ''))?.[1];
  return { accepted: Boolean(behaviour), delay: behaviour === 'slow' ? 10_000 : 0 };
}
