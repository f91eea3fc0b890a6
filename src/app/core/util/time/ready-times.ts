import { Basket } from '../../models/basket/basket';
import type { Order } from '../../models/orders/order';
import { clockOffset } from '../../models/stores/store-clock';
import { settingsStore } from '../../settings/settings-store';
import { OffsetDate } from './offset-date';

const QUARTER = 15;
const MINUTE = 60_000;
/** Minutes by which a kitchen may be behind its estimate. What takes longer waits for the store to open again. */
const DELAY = 60;

/**
 * Whether an order for as soon as possible keeps to the kitchen's estimate. Shortly before closing it doesn't: the platform
 * then takes it for the next opening. Only its own answer tells, since the hours don't know how long the kitchen needs.
 */
export function isReadySoon(record: Basket | Order): boolean {
  const offset = clockOffset(record.restaurant);
  const [from, ready] =
    record instanceof Basket
      ? [record.getCurrentTime(), record.earliestreadytime]
      : [record.timeplaced, record.readytime].map((time) => OffsetDate.from(time, offset));
  if (!from || !ready) return true;
  if (ready.isSameOrBefore(from.add((record.leadtimeestimateminutes ?? 0) + DELAY, 'minute'))) return true;
  return record instanceof Basket && isOpenUntil(ready, record);
}

/** No closing lies before that time: then the kitchen is far behind, or the device's clock is. */
function isOpenUntil(ready: OffsetDate, basket: Basket): boolean {
  const { restaurant: store } = basket;
  const hours = store?.getHoursFrom(basket.getCalendarKey()) ?? store?.getBusinessHours();
  const now = basket.getCurrentTime();
  return !!hours?.ranges?.some(
    ({ start, end }) => start && end && now.isSameOrAfter(start) && ready.isSameOrBefore(end),
  );
}

/** Whether a basket was read too long ago to say when it can be ready: the kitchen needs its minutes from now on. */
export function isOutdated(basket: Basket): boolean {
  const soonest = basket.getCurrentTime().add((basket.leadtimeestimateminutes ?? 0) - 1, 'minute');
  return !!basket.earliestreadytime && basket.getEarliestReadyTime().isBefore(soonest);
}

/** What tells a guest when a basket or order is ready: the kind of time, and the time. */
export function readyTimeLabel(record: Basket | Order, split: boolean): [mode: string, time: string] {
  const asap = record.inASAPMode();
  if (asap && settingsStore.showTimeReadyRange && isReadySoon(record)) {
    const [low, high] = record instanceof Basket ? basketRange(record) : orderRange(record);
    const mode = record.isPickup() || record.isDispatch() ? 'ASAP' : '';
    return [mode, Number.isNaN(low) ? '' : `${low} - ${high} minutes`];
  }
  if (asap || record.inLaterMode()) return [scheduledMode(record, split), scheduledTime(record, split)];
  return ['', ''];
}

function basketRange(basket: Basket): [number, number] {
  const window = basket.isEmpty() ? settingsStore.emptyBasketLeadTime : settingsStore.orderWindow;
  const lead = Number(basket.leadtimeestimateminutes);
  return [lead + (window?.lower ?? 0), lead + (window?.upper ?? 0)];
}

function orderRange(order: Order): [number, number] {
  const minutes = Math.trunc((Number(order.readytime ?? NaN) - Number(order.timeplaced ?? NaN)) / MINUTE);
  const low = minutes + (settingsStore.orderWindow?.lower ?? 0);
  const high = minutes + (settingsStore.orderWindow?.upper ?? 0);
  const missing = settingsStore.offsetOrderTime ? Math.max((settingsStore.orderTimeOffsetMinutes ?? 0) - low, 0) : 0;
  return [low + missing, high + missing];
}

function scheduledMode(record: Basket | Order, split: boolean): string {
  if (record.isPickup() || record.isCurbside()) return split ? 'Pickup Time' : 'Scheduled for pickup';
  return record.isDispatch() ? 'Delivery Time' : '';
}

function scheduledTime(record: Basket | Order, split: boolean): string {
  const exact = record instanceof Basket ? (record.timewanted ?? record.getEarliestReadyTime()) : record.readytime;
  const time = exact instanceof OffsetDate ? exact : OffsetDate.from(exact, clockOffset(record.restaurant));
  if (!time?.isValid()) return '';
  // Guests choose quarter hours; an order for now is ready at the kitchen's own minute.
  const isKitchens = !(record instanceof Basket) && record.inASAPMode();
  const shown = isKitchens ? time : time.add((QUARTER - (time.get('minute') % QUARTER)) % QUARTER, 'minute');
  const now = record.getCurrentTime();
  if (now.isSameDay(shown)) return shown.format(split ? '[Today at] h:mmA' : '[today at] h:mmA');
  if (now.add(1, 'day').isSameDay(shown)) return shown.format(split ? '[Tomorrow at] h:mmA' : '[tomorrow at] h:mmA');
  return shown.format('dddd, MMMM D [at] h:mmA');
}
