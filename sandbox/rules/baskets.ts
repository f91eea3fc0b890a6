import { randomUUID } from 'node:crypto';
import type { Mode } from '../records.ts';
import { refusal } from '../refusal.ts';
import type { Basket, Line } from '../state.ts';
import type { World } from '../world.ts';
import { moveLines } from './lines.ts';
import { offers } from './modes.ts';

/** Pickup where there is any, else the way the store brings its orders. */
export function firstMode(world: World, storeId: number): Mode {
  const store = world.store(world.seed(storeId));
  return (['pickup', 'dispatch', 'delivery'] as const).find((mode) => offers(store, mode)) ?? 'pickup';
}

export function checkOrdering(world: World, storeId: number): void {
  const store = world.store(world.seed(storeId));
  if (!store.isavailable || !store.supportsonlineordering) throw refusal(919);
}

export function newBasket(world: World, store: number, owner: string | null, lines: Line[] = []): Basket {
  const basket: Basket = {
    id: randomUUID(),
    store,
    owner,
    mode: firstMode(world, store),
    timemode: 'asap',
    wanted: null,
    lines,
    coupon: null,
    reward: null,
    tip: 0,
    address: null,
    fields: {},
    referrals: [],
    state: 'open',
    replaces: null,
    changed: world.nextId(),
  };
  world.baskets.set(basket.id, basket);
  return basket;
}

/** A new basket with the lines of an earlier order or a favourite; sold-out ones stop it unless they may stay behind. */
export function basketFrom(
  world: World,
  source: { store: number; lines: Line[] },
  owner: string | null,
  withoutUnavailable: boolean,
): Basket {
  checkOrdering(world, source.store);
  const { lines, left } = moveLines(world, source.lines, source.store, 'pickup');
  if (left.length && !withoutUnavailable) throw refusal(224, { names: left.join(',') });
  return newBasket(world, source.store, owner, lines);
}

/** The basket of an id. One that is being paid for can be read, but not changed. */
export function basketOf(world: World, id: string, toChange = true): Basket {
  const basket = world.baskets.get(id);
  const { closedBag } = world.settings;
  if (!basket) throw refusal(closedBag ?? 900);
  if (basket.state === 'placed' || (toChange && basket.state === 'paying')) throw refusal(closedBag ?? 209);
  return basket;
}
