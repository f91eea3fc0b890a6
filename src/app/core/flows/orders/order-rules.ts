import { addressText } from '../../../core/util/addresses/address-text';
import type { Basket } from '../../models/basket/basket';
import type { BasketProduct } from '../../models/basket/basket-product';
import { findProductByProperty } from '../../models/menu/menu-search';
import type { Order } from '../../models/orders/order';
import { STATUS_CANCELED, STATUS_RECEIVED } from '../../models/orders/order-status';
import type { Restaurant } from '../../models/stores/restaurant';
import { clockOffset } from '../../models/stores/store-clock';
import { settingsStore } from '../../settings/settings-store';
import { OffsetDate } from '../../util/time/offset-date';

const MINUTE = 60_000;
/** Lines of this product are donations, which no order screen lists. */
const DONATION = 'pellora cares';

/** What is being kept from a reorder, in the form of the ordering service's own refusals. */
export interface ReorderRejection {
  num: 250;
  unavailableItems: BasketProduct[];
  message: string;
}

export function reorderRejection(unavailableItems: BasketProduct[]): ReorderRejection {
  const names = unavailableItems.map((line) => line.name).join(',');
  const message = `The following item(s) are currently unavailable: ${names}. Would you like to proceed without them?`;
  return { num: 250, unavailableItems, message };
}

/** An order read without its store still has the service's text for a time. */
export function readyTimeOf(order: Order, store: Restaurant | null | undefined): OffsetDate | null {
  const { readytime } = order;
  return readytime instanceof OffsetDate ? readytime : OffsetDate.from(readytime, clockOffset(store));
}

/** The next full five minutes. */
export function roundedUp(time: OffsetDate): OffsetDate {
  return time.add((5 - (time.get('minute') % 5)) % 5, 'minute');
}

/** From the ready time to five minutes after it; null once both have passed. */
export function minutesLeft(now: OffsetDate, ready: OffsetDate): { from: number; to: number } | null {
  const minutes = Math.trunc((ready.valueOf() - now.valueOf()) / MINUTE);
  const to = minutes + 5;
  return to < 1 ? null : { from: Math.max(minutes, 0), to };
}

/** What the store says about this kind of handoff. A store with notices of its own but none for it says nothing. */
export function handoffInstructions(order: Order): string | undefined {
  const labels: { key: string; value: string }[] | undefined = order.restaurant?.labels;
  if (labels?.length) {
    const isForMode = ({ key }: { key: string }) =>
      key.includes(order.deliverymode ?? '') &&
      key.includes('instructions') &&
      (order.isCurbside() || !key.includes('curbside'));
    return labels.find(isForMode)?.value;
  }
  if (order.isCurbside()) return settingsStore.defaultCurbsideMessage;
  return order.isDispatch() ? settingsStore.defaultDispatchMessage : settingsStore.defaultPickupMessage;
}

/** Whether the guest can tell the restaurant now that they are there. */
export function canTellArrival(order: Order, store: Restaurant, onPhone: boolean, now: number): boolean {
  if (order.status === STATUS_CANCELED) return false;
  if (order.inManualFireMode()) return order.status === STATUS_RECEIVED;
  const ready = readyTimeOf(order, store);
  if (!ready || !order.arrivalstatus || store.utcoffset == null || !onPhone) return false;
  const isToday = OffsetDate.at(now, store.utcoffset).isSameDay(ready);
  return isToday && order.arrivalstatus.toLowerCase() !== 'delivered';
}

/** Where the guest gets the order: at the store, or at their own address. */
export function fullAddress(store: Restaurant, basket: Basket): string {
  return addressText({ ...(basket.isPickup() ? store : basket.deliveryaddress) });
}

export function isHiddenInOrder(line: BasketProduct, store: Restaurant): boolean {
  const product = findProductByProperty('id', line.productId, store.menu);
  return !!product?.category?.hiddenCategory() || !!line.name?.toLowerCase().includes(DONATION);
}
