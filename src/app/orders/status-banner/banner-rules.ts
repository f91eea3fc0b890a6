import type { ActiveOrder } from '../../core/models/orders/active-order';
import type { Order } from '../../core/models/orders/order';
import { STATUS_RECEIVED } from '../../core/models/orders/order-status';
import { clockOffset } from '../../core/models/stores/store-clock';
import { settingsStore } from '../../core/settings/settings-store';
import { OffsetDate } from '../../core/util/time/offset-date';
import { readyEnd } from '../confirmation/order-stages';

/** In seconds. */
export const StatusBannerTimes = {
  ASAP_TIME: 480,
  /** Before its end, an order for later comes into the banner. */
  SCHEDULED_TIME: 1800,
  /** For the guest who is late. */
  BUFFER_TIME: 300,
  /** After the five minutes that a dine-in order takes. */
  DINE_IN_EXTRA_TIME: 900,
} as const;

const HOUR = 3_600_000;

/** In the phone app, a device of one's own, nothing but the banner leads back to what was ordered without an account. */
export function isWithoutAccount({ authId }: ActiveOrder): boolean {
  return !!settingsStore.isMobileApp && !authId;
}

/** When such an order leaves the banner. Kitchen, driver or guest may be late, and it takes its number and the call along. */
export function endWithoutAccount(order: Order, now: number): number {
  if (order.status !== STATUS_RECEIVED) return (readyEnd(order, now) ?? now) + HOUR;
  const placed = OffsetDate.from(order.timeplaced, clockOffset(order.restaurant));
  return (placed?.valueOf() ?? now) + 24 * HOUR;
}

/** Negative once the order is ready; no number while nobody knows when that will be. */
export function secondsUntilReady(order: Order, now: number): number {
  const ready = OffsetDate.from(order.readytime, clockOffset(order.restaurant));
  return ready ? Math.trunc((ready.valueOf() - now) / 1000) : NaN;
}

/** When the order leaves the banner, never before it is ready; null for orders that aren't followed there. */
export function bannerEndTime(untilReady: number, order: Order, now: number): number | null {
  const { ASAP_TIME, BUFFER_TIME, DINE_IN_EXTRA_TIME } = StatusBannerTimes;
  const after = (seconds: number) => now + seconds * 1000;
  const { timemode } = order;
  const mode = order.deliverymode ?? '';
  if (mode === 'dinein') return readyEnd(order, now)! + DINE_IN_EXTRA_TIME * 1000;
  if (timemode === 'asap' && order.isPickup()) return after(Math.max(ASAP_TIME, untilReady || 0) + BUFFER_TIME);
  if (timemode !== 'advance' && !['delivery', 'dispatch'].includes(mode)) return null;
  return Number.isNaN(untilReady) ? null : after(untilReady + BUFFER_TIME);
}

/**
 * The order that matters most to the guest now. At the restaurant that is the one for the table; while its guest is away, it
 * comes after what is being prepared.
 */
export function priorityOrder(orders: ActiveOrder[], inGeofence: boolean): ActiveOrder | undefined {
  const dineIn = orders.filter(({ deliveryMode }) => deliveryMode === 'dinein');
  const awaited = inGeofence ? dineIn[0] : dineIn.find(({ status }) => status !== STATUS_RECEIVED);
  return awaited ?? priorityPickup(orders) ?? dineIn[0];
}

export function priorityPickup(orders: ActiveOrder[]): ActiveOrder | undefined {
  return (
    orders.find(({ timeMode }) => timeMode === 'asap') ??
    orders.find(({ timeMode, isBannerVisible }) => timeMode === 'advance' && isBannerVisible)
  );
}
