import type { Order } from '../../core/models/order';
import { clockOffset } from '../../core/models/store-clock';
import { OffsetDate } from '../../core/util/offset-date';

export const MODE_DINE_IN = 'dinein';
/** Of dine-in orders: the kitchen waits until the guest is there. */
export const STATUS_RECEIVED = 'Pending Manual Fire';
export const STATUS_PREPPING = 'In Progress';
export const STATUS_READY = 'Completed';
export const STATUS_CANCELED = 'Canceled';
/** Only of followed orders: the guest has set out. */
export const STATUS_ON_THE_WAY = 'On The Way';

/** As guests see it; other statuses, such as "Scheduled", have none. */
export type OrderStage = 'received' | 'prepping' | 'ready';

/** In minutes. */
export const ConfirmationDelays = { CARRYOUT_DELAY: 8, READY_STATE_DELAY: 5 } as const;

export const MINUTE = 60_000;

/** When the page takes the order to be ready, in milliseconds since the epoch; null when nobody can say. */
export function readyEnd(order: Order, now: number): number | null {
  const { CARRYOUT_DELAY, READY_STATE_DELAY } = ConfirmationDelays;
  if (order.deliverymode === MODE_DINE_IN) return now + READY_STATE_DELAY * MINUTE;
  if (order.inASAPMode()) return instant(order.timeplaced, order, CARRYOUT_DELAY);
  return order.inLaterMode() ? instant(order.readytime, order) : null;
}

/** Orders that are made while the guest looks on; a canceled one is never ready. */
export function isCountedDown({ deliverymode, status }: Order): boolean {
  if (deliverymode === MODE_DINE_IN) return status === STATUS_PREPPING;
  const isCollected = deliverymode === 'pickup' || deliverymode === 'curbside';
  return isCollected && status !== STATUS_READY && status !== STATUS_CANCELED;
}

function instant(time: unknown, { restaurant }: Order, minutesLater = 0): number | null {
  const date = OffsetDate.from(time, clockOffset(restaurant));
  return date?.isValid() ? date.valueOf() + minutesLater * MINUTE : null;
}
