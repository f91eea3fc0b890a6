/*
 * Answers the loyalty calls: balance, offers, history, buying rewards, receipts, point estimates
 * and messages. Calls that show or change the guest's own points and rewards start with `member`,
 * which brings both up to date before anything is read; the points store, estimates and messages
 * use `signedIn` alone. Changes are made directly on the guest, so the next call sees them.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { plainRefusal } from '../refusal.ts';
import { body, params, signedIn, text } from '../request.ts';
import { digits } from '../rules/codes.ts';
import { addPoints, creditPoints, pointsFor, spendPoints } from '../rules/points.ts';
import { dropExpired, dropHeld, heldItem, itemForSale } from '../rules/rewards.ts';
import { DAY } from '../rules/time.ts';
import { basketRecord } from '../rules/totals.ts';
import { POINTS_STORE, redemption } from '../seed/loyalty.ts';
import type { Guest } from '../state.ts';
import type { World } from '../world.ts';

export const LOYALTY = '/api/punchh/api2/mobile';
export const NOT_ENOUGH = 'You do not have enough points.';
export const NO_REWARD = 'This reward is no longer available.';
const REDEMPTION_DAYS = 30;

/** The guest of a loyalty call, with points and rewards as they stand by now. */
export function member(world: World, request: FastifyRequest): Guest {
  const guest = signedIn(world, request);
  creditPoints(world, guest);
  dropExpired(world, guest);
  return guest;
}

export function loyaltyRoutes(api: FastifyInstance, world: World): void {
  api.get(`${LOYALTY}/users/balance`, (request) => {
    const guest = member(world, request);
    return {
      account_balance: { redeemable_points: guest.points, lifetime_points: guest.lifetimePoints },
      active_redemptions: guest.redemptions,
      rewards: guest.rewards,
      messages: guest.messages,
    };
  });
  api.get(`${LOYALTY}/offers`, (request) => ({ rewards: member(world, request).offers }));
  api.get(`${LOYALTY}/users/account_history`, (request) => member(world, request).history);

  api.get('/api/punchh/rewards', (request) => {
    // Called for its check alone; its result is unused and the list is the same for all guests.
    signedIn(world, request);
    return POINTS_STORE;
  });
  api.post('/api/punchh/reward', (request) => {
    const guest = member(world, request);
    const { reward_id, redeemable_id } = body(request);
    // A reward the guest already holds goes before one for sale, and only a held one is taken away
    // afterwards. Both refusals come before the first change to the points or rewards on this
    // path, so a refused purchase costs nothing.
    const held = heldItem(guest, reward_id);
    const item = held ?? itemForSale(redeemable_id);
    if (!item) throw plainRefusal(NO_REWARD);
    if (item.points_required_to_redeem > guest.points) throw plainRefusal(NOT_ENOUGH);
    if (held) dropHeld(guest, held.redeemable_id);
    spendPoints(guest, item.points_required_to_redeem, world.now, item.name);
    // The 30 days count from the world's clock, so a test can move past them.
    const bought = redemption(digits(7), item, world.now + REDEMPTION_DAYS * DAY);
    guest.redemptions.push(bought);
    return bought;
  });

  api.post(`${LOYALTY}/checkins/barcode`, (request) => {
    const guest = member(world, request);
    const code = text(body(request)['bar_code']);
    if (!/^\d{13}$/.test(code) || code === '9999999999999') throw plainRefusal('Receipt not found.');
    const receipt = `receipt ${code}`;
    if (world.usedOnce.has(receipt)) throw plainRefusal('This receipt has already been used.');
    // The set belongs to the world, not to the guest, so a second use of the code fails for other
    // guests too.
    world.usedOnce.add(receipt);
    // The last three digits are the points, but at least 10: a code ending in 250 earns 250, one
    // ending in 004 earns 10.
    const points_earned = Math.max(Number(code.slice(-3)), 10);
    addPoints(guest, points_earned, world.now, `Receipt ${code}`);
    return { points_earned };
  });

  api.get(`${LOYALTY}/estimate_points`, (request) => {
    const { userId } = signedIn(world, request).profile;
    // Sorted by `changed` downwards, the first is the guest's unplaced basket that changed last.
    // With none, the destructured value is undefined and the estimate is 0.
    const [basket] = [...world.baskets.values()]
      .filter(({ owner, state }) => owner === userId && state !== 'placed')
      .sort((one, other) => other.changed - one.changed);
    return { estimated_points: basket ? pointsFor(basketRecord(world, basket)) : 0 };
  });

  api.delete(`${LOYALTY}/message_readerships/:message`, (request) => {
    const guest = signedIn(world, request);
    guest.messages = guest.messages.filter(({ message_id }) => String(message_id) !== params(request)['message']);
    return {};
  });

  // Whoever wants to see the sign-ups finds them in the record of requests.
  api.get('/api/punchh/eclub-guest-signup', () => ({ statusCode: 200 }));
}
