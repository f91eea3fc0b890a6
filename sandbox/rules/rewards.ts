import type { RewardRecord } from '../records.ts';
import type { Basket, Guest } from '../state.ts';
import type { World } from '../world.ts';
import { cents } from './money.ts';

interface BagReward {
  rewardid: number;
  reference: string;
  label: string;
  description: string;
  picture: string;
  /** The product number that it pays for. */
  product?: number;
  amount?: number;
}

const BANKED = 'bank-1';
const BAG_REWARDS: BagReward[] = [
  {
    rewardid: 56,
    reference: '56',
    label: 'Free Fountain Soda',
    description: 'One soda from the fountain is on us.',
    picture: 'fountain-soda',
    product: 34,
  },
  {
    rewardid: 78,
    reference: '78',
    label: 'Two Dollars Off',
    description: 'Two dollars off any order.',
    picture: 'reward-dollars',
    amount: 2,
  },
  {
    rewardid: 91,
    reference: BANKED,
    label: 'Banked Rewards',
    description: 'The reward dollars you have saved.',
    picture: 'reward-dollars',
  },
];

const isItem = (reference: string) => (item: { redeemable_id: number }) => String(item.redeemable_id) === reference;
const isHeld = (reference: string) => (reward: { reward_id: number }) => String(reward.reward_id) === reference;

/** The rewards that a guest can use in a bag. */
export function usableRewards(guest: Guest): RewardRecord[] {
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
