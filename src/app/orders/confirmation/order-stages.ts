import type { Order } from '../../core/models/orders/order';
import {
  STATUS_CANCELED,
  STATUS_ON_THE_WAY,
  STATUS_PREPPING,
  STATUS_READY,
  STATUS_RECEIVED,
  STATUS_SCHEDULED,
} from '../../core/models/orders/order-status';
import { clockOffset } from '../../core/models/stores/store-clock';
import { OffsetDate } from '../../core/util/time/offset-date';

export const MODE_DINE_IN = 'dinein';

/** As guests see it; other statuses, such as "Scheduled", have none. */
export type OrderStage = 'received' | 'prepping' | 'ready';

/** In minutes. */
export const ConfirmationDelays = { CARRYOUT_DELAY: 8, READY_STATE_DELAY: 5 } as const;

export const MINUTE = 60_000;

/** What is known of an order beside its last read. */
export interface OrderNews {
  /** Of its record in the banner, which another tab may have moved on. */
  status?: string;
  userIsOnTheWay?: boolean;
  /** The end that was reckoned when the order was first seen in preparation. */
  readyAt?: number | null;
}

/**
 * How far an order is, as one of the statuses above or the service's own. Page, tracker and banner all ask here. The order
 * is read only now and then, so the time moves it on between two reads.
 */
export function orderProgress(order: Order, news: OrderNews, now: number): string | null {
  if (order.status === STATUS_RECEIVED) {
    if (news.status === STATUS_PREPPING || news.status === STATUS_READY) return news.status;
    return news.userIsOnTheWay ? STATUS_ON_THE_WAY : STATUS_RECEIVED;
  }
  const end = isCountedDown(order) ? (news.readyAt ?? readyEnd(order, now)) : null;
  if (end === null) return order.status;
  if (now >= end) return STATUS_READY;
  return isBeingMade(order, end - now) ? STATUS_PREPPING : order.status;
}

export function orderStage(progress: string | null): OrderStage | null {
  if (progress === STATUS_READY) return 'ready';
  if (progress === STATUS_PREPPING) return 'prepping';
  return progress === STATUS_RECEIVED || progress === STATUS_ON_THE_WAY ? 'received' : null;
}

const KNOWN = [
  ...[STATUS_SCHEDULED, STATUS_RECEIVED, STATUS_PREPPING],
  ...[STATUS_ON_THE_WAY, STATUS_READY, STATUS_CANCELED],
];

/** Another word of the ordering service, perhaps for a refusal: the guest reads it as it is, and is promised nothing. */
export function isUnknown(status: string | null | undefined): boolean {
  return !!status && !KNOWN.includes(status);
}

/** Nothing more will happen to an order with this status. */
export function isOver(status: string | null | undefined): boolean {
  return status === STATUS_READY || status === STATUS_CANCELED;
}

/** An order for later is taken to be in preparation shortly before its time. */
export function isBeingMade(order: Order, remaining: number): boolean {
  return order.inLaterMode() && remaining <= ConfirmationDelays.CARRYOUT_DELAY * MINUTE;
}

/**
 * When the order is taken to be ready, in milliseconds since the epoch: never before the kitchen's own time. Null when nobody
 * can say.
 */
export function readyEnd(order: Order, now: number): number | null {
  const { CARRYOUT_DELAY, READY_STATE_DELAY } = ConfirmationDelays;
  const ready = instant(order.readytime, order);
  if (order.deliverymode === MODE_DINE_IN) {
    // The time that was wished for, or the next night's under which the store holds the order, says nothing of its start.
    const isKitchens = ready !== null && !order.manualFireAsScheduledTime && ready < now + 60 * MINUTE;
    return isKitchens ? ready : now + READY_STATE_DELAY * MINUTE;
  }
  if (!order.inASAPMode()) return order.inLaterMode() ? ready : null;
  return Math.max(instant(order.timeplaced, order, CARRYOUT_DELAY) ?? 0, ready ?? 0) || null;
}

/** Orders that are made while the guest looks on; a canceled one is never ready. */
export function isCountedDown(order: Order): boolean {
  if (isUnknown(order.status)) return false;
  if (order.deliverymode === MODE_DINE_IN) return order.status === STATUS_PREPPING;
  return (order.isPickup() || order.isDriveThru()) && !isOver(order.status) && order.status !== STATUS_RECEIVED;
}

function instant(time: unknown, { restaurant }: Order, minutesLater = 0): number | null {
  const date = OffsetDate.from(time, clockOffset(restaurant));
  return date?.isValid() ? date.valueOf() + minutesLater * MINUTE : null;
}

/** The lists of orders offer to change or cancel it. */
export function isChangeable(order: Order | null | undefined): boolean {
  return !!order?.iseditable && order.status !== STATUS_READY && order.timemode !== 'asap';
}
