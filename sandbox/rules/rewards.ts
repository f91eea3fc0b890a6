import type { HeldReward, Redemption, RewardRecord } from '../records.ts';
import { BAG_REWARDS, BANKED, POINTS_STORE } from '../seed/loyalty.ts';
import type { StoreItem } from '../seed/loyalty.ts';
import type { Basket, Guest } from '../state.ts';
import type { World } from '../world.ts';
import { cents } from './money.ts';

const isItem = (reference: string) => (item: { redeemable_id: number }) => String(item.redeemable_id) === reference;
const isHeld = (reference: string) => (reward: { reward_id: number }) => String(reward.reward_id) === reference;

/** Takes away what a guest has let expire. Called before anybody looks at the rewards. */
export function dropExpired(world: World, guest: Guest): void {
  const lasts = ({ expiring_at }: HeldReward | Redemption) => !expiring_at || Date.parse(expiring_at) > world.now;
  guest.rewards = guest.rewards.filter(lasts);
  guest.offers = guest.offers.filter(lasts);
  guest.redemptions = guest.redemptions.filter(lasts);
}

/** What a scan code can bring; an item without a price is a present. */
export const storeItem = (id: unknown): StoreItem | undefined =>
  POINTS_STORE.find((item) => item.redeemable_id === Number(id));

/** What points can buy: presents are not for sale. */
export const itemForSale = (id: unknown): StoreItem | undefined =>
  storeItem(id)?.points_required_to_redeem ? storeItem(id) : undefined;

/** A held reward or an offer, as something that can be redeemed. */
export function heldItem(guest: Guest, id: unknown): StoreItem | undefined {
  const held = [...guest.rewards, ...guest.offers].find(({ reward_id }) => reward_id === Number(id));
  return (
    held && {
      redeemable_id: held.reward_id,
      name: held.name,
      description: held.description,
      redeemable_image_url: held.reward_image_url,
      points_required_to_redeem: 0,
    }
  );
}

export function dropHeld(guest: Guest, id: number): void {
  guest.rewards = guest.rewards.filter(({ reward_id }) => reward_id !== id);
  guest.offers = guest.offers.filter(({ reward_id }) => reward_id !== id);
}

/** The rewards that a guest can use in a bag. */
export function usableRewards(world: World, guest: Guest): RewardRecord[] {
  dropExpired(world, guest);
  return BAG_REWARDS.flatMap((reward) => {
    const { reference } = reward;
    const redemption = guest.redemptions.find(isItem(reference));
    const held = guest.rewards.find(isHeld(reference));
    const quantity = reference === BANKED ? guest.banked : redemption || held ? 1 : 0;
    if (!quantity) return [];
    return {
      rewardid: reward.rewardid,
      membershipid: guest.profile.loyaltyId,
      reference,
      label: reward.label,
      description: reward.description,
      fineprint: 'One reward per order.',
      imageurl: `/media/${reward.picture}.webp`,
      expirationdate: redemption?.expiring_at ?? held?.expiring_at ?? null,
      quantityavailable: quantity,
      applied: false,
      meta_data: '',
    };
  });
}

/** The product number that a reward pays for, when it needs one in the bag. */
export const rewardedProduct = (reference: string): number | undefined =>
  BAG_REWARDS.find((reward) => reward.reference === reference)?.product;

export function rewardAmount(world: World, guest: Guest, reference: string, basket: Basket): number {
  if (reference === BANKED) return guest.banked;
  const reward = BAG_REWARDS.find((entry) => entry.reference === reference);
  if (!reward?.product) return reward?.amount ?? 0;
  const line = basket.lines.find(({ productId }) => productId % 1000 === reward.product);
  return line ? (world.product(line.productId, basket.mode)?.record.cost ?? 0) : 0;
}

/** Uses a reward up for an order of `amount` off, and answers how to give it back. */
export function takeReward(guest: Guest, reference: string, amount: number): () => void {
  if (reference === BANKED) {
    guest.banked = cents(guest.banked - amount);
    return () => void (guest.banked = cents(guest.banked + amount));
  }
  const redemption = guest.redemptions.find(isItem(reference));
  if (redemption) {
    guest.redemptions = guest.redemptions.filter((entry) => entry !== redemption);
    return () => void guest.redemptions.push(redemption);
  }
  const taken = guest.rewards.filter(isHeld(reference));
  guest.rewards = guest.rewards.filter((entry) => !taken.includes(entry));
  return () => void guest.rewards.push(...taken);
}
