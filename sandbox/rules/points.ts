/*
 * Earns and spends loyalty points and writes both into the guest's history, newest entry first.
 * Orders are not credited when they complete but when creditPoints next runs, so it has to run
 * before points are read.
 */
import type { BasketRecord } from '../records.ts';
import type { Guest } from '../state.ts';
import type { World } from '../world.ts';
import { cents } from './money.ts';
import { statusOf } from './orders.ts';
import { iso } from './time.ts';

const POINTS_PER_DOLLAR = 10;

/**
 * Whole dollars count: 24.60 less 5.00 is 19.60, which earns 190 points. Rounding to cents first
 * keeps a binary fraction just below a whole dollar from costing 10 points.
 */
export const pointsFor = ({ subtotal, discount }: BasketRecord): number =>
  Math.floor(cents(subtotal - discount)) * POINTS_PER_DOLLAR;

/** Credits the points of completed orders, each once. Called before anybody looks at a guest's points. */
export function creditPoints(world: World, guest: Guest): void {
  for (const order of world.orders.values()) {
    if (order.owner !== guest.profile.userId || order.earned || statusOf(world, order) !== 'Completed') continue;
    // Set even when the order earns 0 points, so that it is not looked at again.
    order.earned = true;
    const points = pointsFor(order.bill);
    // Dates the entry at completion rather than at this look. A fixed status can complete an order
    // early or without a ready instant, hence the cap and the fallback to now.
    const at = Math.min(order.ready ?? world.now, world.now);
    if (points) addPoints(guest, points, at, `Order ${order.oloid}`);
  }
}

export function addPoints(guest: Guest, points: number, at: number, description: string): void {
  guest.points += points;
  guest.lifetimePoints += points;
  guest.history.unshift({
    event_title: 'Points Earned',
    event_value: `+${points}`,
    description,
    date: iso(at),
    event_expiry: null,
    event_type: 'Checkin',
  });
}

export function spendPoints(guest: Guest, points: number, at: number, description: string): void {
  // Lifetime points stay as they are. The balance is not checked here; scanCode does that before
  // it calls.
  guest.points -= points;
  guest.history.unshift({
    event_title: 'Reward Redeemed',
    event_value: points ? `(${points})` : 'Item',
    description,
    date: iso(at),
    event_expiry: null,
    event_type: 'Redemption',
  });
}
