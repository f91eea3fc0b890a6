/*
 * Builds the sandbox's loyalty data: what points can buy, which rewards fit a bag, and what a
 * guest holds, is offered, has done and is told. The catalogue and the bag rewards are constants,
 * built once and shared by whoever imports them. Everything with a date is a function of `now`
 * that builds new objects on each call, so its dates keep their distance from the moment passed
 * in. Small builders feed the larger ones: `offers` combines `held` with a `redemption` made from
 * a store item.
 */
import type { Fields, HeldReward, HistoryEntry, Redemption } from '../records.ts';
import { DAY, iso } from '../rules/time.ts';

export interface StoreItem {
  redeemable_id: number;
  name: string;
  description: string;
  redeemable_image_url: string;
  /**
   * May be 0, as for the Birthday Treat, so a price of nothing is a real value and must not be
   * read as a missing one.
   */
  points_required_to_redeem: number;
}

/**
 * The arguments run in another order than the fields, with points and picture ahead of the
 * description. The picture is a bare file name: 'french-fries' becomes '/media/french-fries.webp'.
 */
const item = (
  redeemable_id: number,
  name: string,
  points: number,
  picture: string,
  description: string,
): StoreItem => ({
  redeemable_id,
  name,
  description,
  redeemable_image_url: `/media/${picture}.webp`,
  points_required_to_redeem: points,
});

/** What points can buy. */
export const POINTS_STORE: StoreItem[] = [
  item(55, 'Free French Fries', 100, 'french-fries', 'One small French Fries.'),
  item(56, 'Free Fountain Soda', 250, 'fountain-soda', 'One small Fountain Soda.'),
  item(57, 'Free Classic Burger', 500, 'classic-burger', 'One Classic Burger, your way.'),
  item(58, 'Free Combo Meal', 1000, 'crispy-chicken-sandwich-combo', 'Any combo meal.'),
  item(59, 'Birthday Treat', 0, 'celebration-cake', 'Something sweet on your day.'),
];

/**
 * A reward pays for a product or takes an amount off; the banked one sets neither field.
 * `rewardid` and `reference` are separate keys: 56 goes with '56', but 91 goes with 'bank-1'.
 */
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

/** Reward dollars: their amount is whatever the guest has saved. */
export const BANKED = 'bank-1';
/** The rewards that can be used in a bag, by the reference under which a guest holds them. */
export const BAG_REWARDS: BagReward[] = [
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

/**
 * Copies the item's texts under the names of a redemption and turns `expires`, a time on the same
 * scale as `now`, into text. It checks no points and keeps no record; the caller supplies the
 * code.
 */
export function redemption(code: string, of: StoreItem, expires: number): Redemption {
  return {
    redemption_tracking_code: code,
    redeemable_id: of.redeemable_id,
    redeemable_name: of.name,
    redeemable_description: of.description,
    redemption_image_url: of.redeemable_image_url,
    expiring_at: iso(expires),
  };
}

/**
 * The description is made from the name, as in "Two Dollars Off, once." The test is for null
 * itself, so that null stays null for a reward without an end, while a time of 0 would still be
 * converted.
 */
const held = (reward_id: number, name: string, picture: string, expires: number | null): HeldReward => ({
  reward_id,
  name,
  description: `${name}, once.`,
  reward_image_url: `/media/${picture}.webp`,
  expiring_at: expires === null ? null : iso(expires),
});

export const heldRewards = (now: number): HeldReward[] => [
  held(77, 'Free Fudge Brownie', 'fudge-brownie', null),
  held(78, 'Two Dollars Off', 'reward-dollars', now + 5 * DAY),
];

/**
 * Reward 90 is built from the same `now + 10 * DAY` in both places, so the offer and its
 * redemption run out together. Its details are added after the spread of `held`.
 */
export function offers(now: number): HeldReward[] {
  // This item exists only to give `redemption` its texts; it is not in `POINTS_STORE`, so points
  // cannot be matched to it there.
  const lemonade = item(90, 'Free Lemonade', 0, 'lemonade', 'One small Lemonade.');
  return [
    held(77, 'Free Fudge Brownie', 'fudge-brownie', null),
    {
      ...held(90, 'Free Lemonade', 'lemonade', now + 10 * DAY),
      redemption_details: redemption('7390421', lemonade, now + 10 * DAY),
    },
  ];
}

/**
 * Each row starts with its age in days, and the rows stand newest first, from 2 days to 58. `as
 * const` keeps each row a tuple of exact values; without it the columns would merge into a plain
 * mix of strings and numbers and lose their types. The values are texts for display: '(100)' for
 * points spent, 'Item' where no points were.
 */
export const history = (now: number): HistoryEntry[] =>
  (
    [
      [2, 'Points Earned', '+120', 'Order at Linden Grove', 'Checkin'],
      [8, 'Reward Redeemed', '(100)', 'Free French Fries', 'Redemption'],
      [20, 'Points Earned', '+120', 'Order at Harbor Street', 'Checkin'],
      [33, 'Reward Redeemed', 'Item', 'Birthday Treat', 'Redemption'],
      [58, 'Points Earned', '+120', 'Order at Quarry Road', 'Checkin'],
    ] as const
  ).map(([days, event_title, event_value, description, event_type]) => ({
    event_title,
    event_value,
    description,
    date: iso(now - days * DAY),
    event_expiry: null,
    event_type,
  }));

/**
 * Nothing is filtered here: message 505 is returned although its `take_down_time` lies a day
 * before `now`.
 */
export function messages(now: number): Fields[] {
  // `more` is spread last, so a message states just what differs from these defaults; rank, for
  // one, stays null unless given.
  const message = (message_id: number, title: string, more: Fields): Fields => ({
    message_id,
    title,
    subtitle: '',
    body: '',
    disclaimer: null,
    hero_content: null,
    cta: [],
    rank: null,
    deleted_at: null,
    take_down_time: null,
    message_type: 'rich_message',
    dismissable: true,
    created_at: iso(now - 3 * DAY),
    ...more,
  });
  const link = (type: string, address: string, label: string) => ({ type, link: address, label, cta_type: 'button' });
  // Joins the three parts of message 502 into one body: a headline, a condition and a time one day
  // after `now`. Whoever takes the body apart has to split at the same ten signs.
  const separator = '='.repeat(10);
  return [
    message(501, 'Mushrooms are in season', {
      subtitle: 'Mushroom Swiss Burger',
      body: 'Browned in butter, under melted Swiss. Taste them while they last.',
      hero_content: { type: 'image', url: '/media/mushroom-swiss-burger.webp', alt_text: 'Mushroom Swiss Burger' },
      cta: [link('internal_web_link', '/menu', 'Order Now')],
      rank: 3,
    }),
    message(502, 'Double points tomorrow', {
      body: ['Order ahead and collect twice.', 'One order for each guest.', iso(now + DAY)].join(separator),
    }),
    message(503, 'We plant trees', {
      body: 'Read what became of last year’s grove.',
      cta: [link('external_web_link', 'https://example.com/grove', 'Read more')],
      rank: 1,
    }),
    message(504, 'Delete me', { body: 'Nobody sees this.' }),
    message(505, 'Last day for cobbler', { body: 'It was good while it lasted.', take_down_time: iso(now - DAY) }),
  ];
}
