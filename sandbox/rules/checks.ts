import type { Address, CustomField } from '../records.ts';
import { refusal } from '../refusal.ts';
import type { StoreSeed } from '../seed/stores.ts';
import type { Basket } from '../state.ts';
import type { World } from '../world.ts';
import { isOpen } from './hours.ts';
import { unsoldItem } from './lines.ts';
import { isDelivery, offers } from './modes.ts';
import { delivers } from './places.ts';
import { DAY, startOfDay, wallTime } from './time.ts';
import { basketRecord, customFields, readyInstant } from './totals.ts';

const MODE_NAMES = {
  pickup: 'pickup',
  curbside: 'curbside pickup',
  drivethru: 'drive-thru',
  dinein: 'dine-in',
  delivery: 'delivery',
  dispatch: 'delivery',
};

/** Whether an order can be wanted for an instant: ahead of now, within the days the store plans, and while it serves. */
export function timeFits(world: World, seed: StoreSeed, mode: Basket['mode'], at: number): boolean {
  const store = world.store(seed);
  const day = (instant: number) => startOfDay(wallTime(instant, seed.zone));
  return (
    store.supportedtimemodes.includes('advance') &&
    at > world.now &&
    day(at) <= day(world.now) + store.advanceorderdays * DAY &&
    isOpen(seed, mode, at, world.moment, store.acceptsordersuntilclosing)
  );
}

export function checkMode(world: World, basket: Basket, mode: Basket['mode']): void {
  if (!offers(world.store(world.seed(basket.store)), mode)) throw refusal(910, { mode: MODE_NAMES[mode] });
}

export function checkAddress(seed: StoreSeed, address: Address): void {
  if (!delivers(seed, address)) throw refusal(909);
}

/** Everything that stands between a bag and its checkout, in the order in which a guest can mend it. */
export function checkBasket(world: World, basket: Basket): void {
  const seed = world.seed(basket.store);
  const store = world.store(seed);
  if (!basket.lines.length) throw refusal(912);

  const eaten = wallTime(readyInstant(world, basket) ?? world.now, seed.zone);
  for (const line of basket.lines) {
    const name = unsoldItem(world, line, basket.mode, eaten);
    if (name) throw refusal(911, { name });
  }

  if (basket.timemode === 'advance' && !timeFits(world, seed, basket.mode, basket.wanted ?? 0)) throw refusal(907);
  const asap = basket.timemode === 'asap';
  if (asap && !(store.iscurrentlyopen && isOpen(seed, basket.mode, world.now, world.moment))) throw refusal(908);
  checkMode(world, basket, basket.mode);
  if (isDelivery(basket.mode)) {
    if (!basket.address) throw refusal(920);
    const amount = store.minimumdeliveryorder;
    if (basketRecord(world, basket).subtotal < amount) throw refusal(913, { amount: amount.toFixed(2) });
  }
  // Only orders for right now add to the rush: the guest is asked for a later time and must be let through with one.
  if (asap && world.settings.busy.includes(basket.store)) throw refusal(210);
}

const appliesTo = (field: CustomField, mode: Basket['mode']) =>
  !field.scope.includes('curbside') || mode === 'curbside';

/** The store's own questions, such as the car that a curbside order goes to. */
export function checkCustomFields(world: World, basket: Basket): void {
  const missing = customFields(world, basket).find(
    (field) =>
      field.isrequired && !field.value && appliesTo(field, basket.mode) && !field.label.toLowerCase().includes('other'),
  );
  if (missing) throw refusal(914, { label: missing.label });
}
