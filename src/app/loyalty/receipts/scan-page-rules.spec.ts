/*
 * Checks that expiry counts before preference: a valid card is taken even where an expired one is
 * marked as preferred.
 */
import { ParPaymentCard } from '../../core/models/loyalty/par-payment-card';
import { validPreferredCard } from './scan-page-rules';

it('pays with the preferred card, and never with an expired one', () => {
  const card = (uuid: string, preferred: boolean, expiry_year: string) =>
    new ParPaymentCard({ uuid, preferred, card_details: { expiry_month: '01', expiry_year } });
  const [old, first, second] = [card('old', true, '20'), card('first', false, '98'), card('second', true, '98')];
  expect(validPreferredCard([old, first, second])).toBe(second);
  // `old` is preferred but ends in '20', so the filter leaves `first`, which is taken without
  // being preferred.
  expect(validPreferredCard([old, first])).toBe(first);
  expect(validPreferredCard([old])).toBeNull();
});
