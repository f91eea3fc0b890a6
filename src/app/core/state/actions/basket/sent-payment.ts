import { Basket } from '../../../models/basket/basket';
import type { Order } from '../../../models/orders/order';
import { deviceStorage } from '../../../util/browser-storage';

/** The payment that this device has sent last, in whichever tab. It names no guest, and outlives their session. */
interface SentPayment {
  /** The id of the bag. */
  basket?: string;
  /** By the device's clock. */
  at: number;
  /** Its order is known to the page that has sent it. */
  isAnswered: boolean;
  /** The bag was open after it, though nobody knows that it was refused: it may still arrive. */
  hasLeftOpen?: boolean;
}

/** Milliseconds after which a payment without an answer places no order any more. */
const OVERDUE = 2 * 3_600_000;
const KEY = 'sentPayment';
const BEFORE = 'ordersBefore';

export function noteSentPayment({ id }: Basket, isAnswered = false): void {
  deviceStorage.setJson(KEY, { basket: id, at: Date.now(), isAnswered } satisfies SentPayment);
}

/**
 * The payment for a bag, unless it was refused: without one, a bag that is gone was not ordered. An old one without an answer
 * counts only for `evenOld`: where the bag is "already placed", or is yet to be asked.
 */
export function sentPayment(basket: Basket | null | undefined, evenOld = false): SentPayment | null {
  const sent = deviceStorage.getJson<SentPayment>(KEY);
  if (!sent || !basket?.id || sent.basket !== basket.id) return null;
  return !evenOld && !sent.isAnswered && Date.now() - sent.at > OVERDUE ? null : sent;
}

export function noteLeftOpen(basket: Basket, hasLeftOpen = true): void {
  const sent = sentPayment(basket);
  if (sent) deviceStorage.setJson(KEY, { ...sent, hasLeftOpen } satisfies SentPayment);
}

/** Another bag that was open after its payment, which may have arrived since. */
export function otherLeftOpen({ id }: Basket): Basket | null {
  const other = new Basket({ id: deviceStorage.getJson<SentPayment>(KEY)?.basket });
  return other.id !== id && sentPayment(other)?.hasLeftOpen ? other : null;
}

export function forgetSentPayment(): void {
  deviceStorage.remove(KEY);
  deviceStorage.remove(BEFORE);
}

/** To be called before the payment for a bag goes out. */
export function noteOrdersBefore({ id }: Basket, orders: Order['id'][]): void {
  deviceStorage.setJson(BEFORE, { basket: id, orders });
}

/** Ids of the orders that the guest had before they paid for a bag: none of them is its order. Null when nobody knows. */
export function ordersBefore({ id }: Basket): Order['id'][] | null {
  const before = deviceStorage.getJson<{ basket?: string; orders: Order['id'][] }>(BEFORE);
  return before && before.basket === id ? before.orders : null;
}
