import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { isCateringStore } from '../../core/util/addresses/catering-site';
import { deviceStorage } from '../../core/util/browser-storage';
import type { OffsetDate } from '../../core/util/time/offset-date';
import { isReadySoon } from '../../core/util/time/ready-times';

/** The hours that the kitchen needed when the guest last chose a catering time. */
const PREP_TIME_KEY = 'orderPrepTime';

/** The store's delivery minimum when the basket stays below it, else null. */
export function missedDeliveryMinimum(basket: Basket, store: Restaurant | null): number | null {
  const minimum = store?.minimumdeliveryorder ?? 0;
  const isChecked = settingsStore.validateMinimumDelivery && basket.isDelivery();
  return isChecked && (basket.subtotal ?? 0) < minimum ? minimum : null;
}

/** The store's own drivers may need a time that was chosen ahead. */
export function deliveryTimeIsValid(basket: Basket | null | undefined): boolean {
  return !settingsStore.deliveryMustBeAdvance || !basket?.isInHouseDelivery() || !basket.inASAPMode();
}

/** Whether the guest has yet to choose a time: they want none for now, or the store closes before that would be ready. */
export function lacksTime(basket: Basket): boolean {
  return basket.inLaterMode() ? !basket.timewanted : basket.timemode === 'asap' && !isReadySoon(basket);
}

/** Hours that the kitchen needs for a catering order of this amount. */
export function prepHours(subtotal: number): number {
  if (subtotal < 500) return 2;
  return subtotal <= 1500 ? 20 : 68;
}

/** Whether a catering order leaves the kitchen its time, as counted when the guest chose the time. */
export function cateringTimeStands(
  wanted: OffsetDate | null | undefined,
  hours: number,
  hoursWhenChosen: number | null,
  now: OffsetDate,
): boolean {
  const isCurrent = hoursWhenChosen === null || hoursWhenChosen === hours;
  return !!wanted && isCurrent && wanted.isSameOrAfter(now.add(hours, 'hour'));
}

/**
 * The hours of notice that a catering order needs and doesn't give the kitchen; 0 when it has its time, and elsewhere. A time
 * that was chosen in time may fall short by the minutes of `leeway`.
 */
export function missingNotice(
  basket: Basket | null,
  store: Restaurant | null,
  hoursWhenChosen: number | null = null,
  leeway = 0,
): number {
  if (!basket || !isCateringStore(basket.restaurant ?? store)) return 0;
  const hours = prepHours(basket.subtotal ?? 0);
  const now = basket.getCurrentTime().add(-leeway, 'minute');
  return cateringTimeStands(basket.timewanted, hours, hoursWhenChosen, now) ? 0 : hours;
}

export function keptPrepTime(): number | null {
  const hours = Number(deviceStorage.get(PREP_TIME_KEY));
  return hours || null; // none yet, or a damaged text
}

export function keepPrepTime(hours: number): void {
  deviceStorage.setJson(PREP_TIME_KEY, hours);
}

/** Whether the food costs something else than it did, without another restaurant or way of handing over. */
export function costsOtherwise(before: Basket, now: Basket): boolean {
  const cost = ({ subtotal, discount }: Basket) => (subtotal ?? 0) - (discount ?? 0);
  const isSamePlace = before.vendorid === now.vendorid && before.deliverymode === now.deliverymode;
  return isSamePlace && cost(before) !== cost(now);
}
