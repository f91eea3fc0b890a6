/*
 * Redeems a code shown at the counter and reports what the till should charge or hand out. scan
 * tries the codes in world.scanCodes first, then the tracking codes on the guests' redemptions and
 * offers, and refuses when neither knows the code. What is found is used up in the same call.
 */
import { plainRefusal } from '../refusal.ts';
import type { World } from '../world.ts';
import { spendPoints } from './points.ts';
import { dropExpired, dropHeld, heldItem, storeItem } from './rewards.ts';

interface Scanned {
  email: string;
  /** The card that is charged. */
  card: string | null;
  reward: string | null;
  /**
   * Points spent by this scan; 0 for a tracking code, a held reward or a present.
   */
  points: number;
}

/** The scanner at the counter: each code works once, and only now is anything taken. */
export function scan(world: World, code: string): Scanned {
  const scanned = scanCode(world, code) ?? redemptionCode(world, code);
  if (!scanned) throw plainRefusal('This code is not valid.');
  return scanned;
}

function scanCode(world: World, code: string): Scanned | undefined {
  const scanned = world.scanCodes.get(code);
  // A code is already invalid at the very instant it expires.
  if (!scanned || scanned.expires <= world.now) return undefined;
  const guest = world.guests.get(scanned.guest)!;
  dropExpired(world, guest);
  const { card } = scanned;
  // A held reward comes back with a price of 0, so points are needed only for store items.
  const reward = scanned.reward === null ? storeItem(scanned.item) : heldItem(guest, scanned.reward);
  const points = reward?.points_required_to_redeem ?? 0;
  const isGone =
    (scanned.reward !== null && !reward) ||
    (card !== null && !guest.scanCards.some(({ uuid }) => uuid === card)) ||
    points > guest.points;
  // Things may have changed since the code was made: the reward used, the card removed, the points
  // spent. These checks come before the first change, so a refusal takes nothing.
  if (isGone) return undefined;
  world.scanCodes.delete(code);
  if (scanned.reward !== null) dropHeld(guest, scanned.reward);
  if (reward) spendPoints(guest, points, world.now, reward.name);
  return { email: guest.profile.email, card, reward: reward?.name ?? null, points };
}

function redemptionCode(world: World, code: string): Scanned | undefined {
  for (const guest of world.guests.values()) {
    // Expired entries go first, so their codes are not found below.
    dropExpired(world, guest);
    const redemption = guest.redemptions.find((entry) => entry.redemption_tracking_code === code);
    const offer = guest.offers.find((entry) => entry.redemption_details?.redemption_tracking_code === code);
    if (!redemption && !offer) continue;
    guest.redemptions = guest.redemptions.filter((entry) => entry !== redemption);
    // An offer is removed by its reward id, redemptions by identity.
    if (offer) dropHeld(guest, offer.reward_id);
    return { email: guest.profile.email, card: null, reward: redemption?.redeemable_name ?? offer!.name, points: 0 };
  }
  return undefined;
}
