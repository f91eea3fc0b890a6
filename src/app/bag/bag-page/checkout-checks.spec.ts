/*
 * Tries the delivery minimum and the catering times at their limits, with a fixed clock so that
 * the result doesn't hang on when the tests run.
 */
import { Basket } from '../../core/models/basket/basket';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { OffsetDate } from '../../core/util/time/offset-date';
import { cateringTimeStands, missedDeliveryMinimum, prepHours } from './checkout-checks';

it.each([
  ['dispatch', 14.99, 15],
  ['delivery', 15, null],
  ['pickup', 5, null],
])('a %s of $%d misses the minimum of %s', (deliverymode, subtotal, missed) => {
  // With this setting off the check gives null for every basket, and the 14.99 row would fail.
  settingsStore.validateMinimumDelivery = true;
  const store = new Restaurant({ id: 1, minimumdeliveryorder: 15 });
  expect(missedDeliveryMinimum(new Basket({ deliverymode, subtotal }), store)).toBe(missed);
});

it('gives large catering orders more time', () => {
  expect([499.99, 500, 1500, 1500.01].map(prepHours)).toEqual([2, 20, 20, 68]);
});

// In the last row 30 hours would cover the 20 now needed, but the time was chosen when 2 were
// enough, so it no longer stands.
it.each([
  ['no time was chosen', null, 2, null, false],
  ['the kitchen has its time', 3, 2, 2, true],
  ['to the minute', 2, 2, null, true],
  ['the time is too early', 1, 2, 2, false],
  ['the order has grown since', 30, 20, 2, false],
])('catering: %s', (_, hoursAhead, hours, hoursWhenChosen, stands) => {
  const now = OffsetDate.parse('20250304 12:10', -5);
  const wanted = hoursAhead === null ? null : now.add(hoursAhead, 'hour');
  expect(cateringTimeStands(wanted, hours, hoursWhenChosen, now)).toBe(stands);
});
