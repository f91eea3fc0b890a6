/*
 * Checks the banner's two decisions as plain functions: which of several orders is picked, and at
 * what moment a single order leaves. The current time is passed in as a fixed number, so no clock
 * is faked and no service is built. The second test feeds `secondsUntilReady` into
 * `bannerEndTime`, the same chain that the service runs.
 */
import { ActiveOrder } from '../../core/models/orders/active-order';
import { Order } from '../../core/models/orders/order';
import { bannerEndTime, priorityOrder, secondsUntilReady } from './banner-rules';

describe('the order in the status banner', () => {
  const asap = new ActiveOrder({ orderId: 'asap', deliveryMode: 'pickup', timeMode: 'asap' });
  const later = new ActiveOrder({ orderId: 'later', deliveryMode: 'curbside', timeMode: 'advance' });
  // Differs from `later` only in the flag without which `priorityPickup` passes over an order for
  // later.
  const laterShown = new ActiveOrder({ ...later, isBannerVisible: true });
  const waiting = new ActiveOrder({
    orderId: 'table',
    deliveryMode: 'dinein',
    timeMode: 'manualfire',
    status: 'Pending Manual Fire',
  });
  const released = new ActiveOrder({ ...waiting, status: 'In Progress' });

  it.each<[string, ActiveOrder[], boolean, string | undefined]>([
    ['what is made now before what is wanted later', [laterShown, asap], false, 'asap'],
    ['an order for later once its time comes', [laterShown], false, 'later'],
    ['none for later before', [later], false, undefined],
    ['what is made now, while the table waits for its guest', [waiting, asap], false, 'asap'],
    ['the table, once its guest is there', [asap, waiting], true, 'table'],
    ['the table, once its meal is made', [asap, released], false, 'table'],
    ['the waiting table without anything else', [later, waiting], false, 'table'],
  ])('is %s', (_, orders, inGeofence, chosen) => {
    expect(priorityOrder(orders, inGeofence)?.orderId).toBe(chosen);
  });

  const noon = Date.parse('2025-03-04T12:00:00-05:00');
  // Pickup for 12:05 gets the minimum: max(480, 300) + 300 = 780 seconds, 13 minutes. For 12:30
  // the ready time wins: 1800 + 300 is 35 minutes. Dine-in adds 15 minutes to its ready time, even
  // one that has passed.
  it.each([
    ['pickup', 'asap', '12:05', 13],
    ['curbside', 'asap', '12:30', 35],
    ['dinein', 'manualfire', '12:05', 20],
    ['dinein', 'manualfire', '11:55', 10],
    ['pickup', 'advance', '14:00', 125],
    ['dispatch', 'asap', '12:40', 45],
    ['delivery', 'asap', '11:50', -5],
    ['drivethru', 'asap', '12:10', null],
    ['pickup', 'later', '12:10', null],
  ])('ordered at noon, %s (%s) for %s, leaves after %s minutes', (deliverymode, timemode, ready, minutes) => {
    const restaurant = { utcoffset: -5 };
    const order = new Order({ deliverymode, timemode, readytime: `20250304 ${ready}`, restaurant });
    const end = bannerEndTime(secondsUntilReady(order, noon), order, noon);
    // A null end goes through as null; without the `end &&` it would count as zero and give a
    // large negative number.
    expect(end && (end - noon) / 60_000).toBe(minutes);
  });
});
