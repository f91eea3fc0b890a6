/*
 * Moves a fake clock across New Year and checks that the same card's label follows it, since
 * expiry is worked out on each call.
 */
import { ParPaymentCard } from './par-payment-card';

afterEach(() => vi.useRealTimers());

it.each([
  ['12', '25', 'Expires 12/25', 'Expired 12/25'],
  ['1', '26', 'Expires 1/26', 'Expires 1/26'],
  ['12', '2025', 'Expires 12/2025', 'Expires 12/2025'],
])('can be used through its expiry month: %s/%s', (expiry_month, expiry_year, inDecember, inJanuary) => {
  const card = new ParPaymentCard({ card_details: { expiry_month, expiry_year } });
  // Months count from 0 here, so 11 is December.
  vi.useFakeTimers({ now: new Date(2025, 11, 31, 23) });
  expect(card.getExpiryDescription()).toBe(inDecember);
  vi.setSystemTime(new Date(2026, 0, 1, 1));
  expect(card.getExpiryDescription()).toBe(inJanuary);
});
