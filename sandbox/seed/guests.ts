/*
 * Fills the world with two guests to sign in as: one with cards, addresses, rewards, favourites
 * and a past, and one with nothing beyond a new account. Lines are chosen from the store's real
 * menu, and past orders go through the same pricing and order creation as new ones before their
 * times are set back. The menus must therefore be available first, and a guest must exist before
 * the orders that carry its id.
 */
import type { Address, Group, Mode } from '../records.ts';
import { newBasket } from '../rules/baskets.ts';
import { newGuest } from '../rules/guests.ts';
import { createOrder } from '../rules/orders.ts';
import { DAY, HOUR, MINUTE, instantOf, isoWithOffset, startOfDay, wallTime } from '../rules/time.ts';
import { basketRecord } from '../rules/totals.ts';
import type { Basket, Guest, Line, Order, SavedAccount } from '../state.ts';
import type { World } from '../world.ts';
import { POINTS_STORE, heldRewards, history, messages, offers, redemption } from './loyalty.ts';

/** Printed at the start and in the README, so that anybody can sign in to the demo. */
const DEMO_PASSWORD = 'Sandbox-Pass1';
/**
 * Half past twelve, as milliseconds after midnight on the store's clock.
 */
const LUNCH = 12.5 * HOUR;

/** Takes the suggested options, the first one where a choice is due, and those named in `wishes` ("Pickles/Extra"). */
function choose(groups: Group[], wishes: string[], parent = ''): Line['choices'] {
  return groups.flatMap((group) => {
    // The prefix is the name of the option directly above, so "Pickles/Extra" matches Extra under
    // Pickles and no other Extra. It is reached only if Pickles itself gets chosen.
    const wished = group.options.filter(({ name }) => wishes.includes(parent + name));
    const suggested = group.options.filter(({ isdefault }) => isdefault);
    const needed = group.mandatory || group.minselects > 0 ? group.options.slice(0, 1) : [];
    const single = group.maxselects === 1;
    // Where one choice is allowed, a wish replaces the suggestion; elsewhere it joins the
    // suggestions, and the set keeps an option that is both from being taken twice.
    const chosen = wished.length && single ? wished : [...new Set([...suggested, ...wished])];
    // The quantity meets the highest of the group's minimums, and is at least 1: a group that asks
    // for 4 in total gives 4.
    return (chosen.length ? chosen : needed).flatMap((option) => [
      { optionid: option.id, quantity: Math.max(group.minaggregatequantity, group.minchoicequantity, 1) },
      ...choose(option.modifiers ?? [], wishes, `${option.name}/`),
    ]);
  });
}

/**
 * The pickup menu serves for every mode, because a line holds ids and no prices, and the ids do
 * not depend on the handoff. A number that the store lacks throws.
 */
function line(world: World, store: number, number: number, quantity = 1, wishes: string[] = []): Line {
  const productId = store * 1000 + number;
  const choices = choose(world.product(productId, 'pickup')!.groups(), wishes);
  return { id: world.nextId(), productId, quantity, choices, specialinstructions: null, recipient: null };
}

/**
 * Each call draws its own id, so two addresses with the same text remain separate entries.
 */
function address(world: World, street: string, building: string | null, city: string, zipcode: string): Address {
  return {
    id: world.nextId(),
    building,
    streetaddress: street,
    city,
    state: 'OH',
    statename: 'Ohio',
    zipcode,
    phonenumber: '6145550150',
    specialinstructions: null,
    isdefault: false,
    latitude: null,
    longitude: null,
  };
}

/** An order of an earlier day, put through the same sums as a new one. */
function pastOrder(
  world: World,
  owner: string,
  daysAgo: number,
  [store, mode]: [number, Mode],
  products: number[] | Line[],
  more: Partial<Basket> = {},
): Order {
  const lines = products.map((item) => (typeof item === 'number' ? line(world, store, item) : item));
  // Spread in this order, the extras win over both the mode and the new basket's defaults.
  const basket: Basket = { ...newBasket(world, store, owner, lines), mode, ...more };
  // The basket served to make the order and must not be left among the world's baskets.
  world.baskets.delete(basket.id);
  const order = createOrder(world, basket, basketRecord(world, basket));
  const { zone } = world.seed(store);
  const today = startOfDay(wallTime(world.now, zone));
  // Days are subtracted on the store's clock and turned into an instant afterwards, so lunch stays
  // at 12:30 across a clock change. Zero days means now.
  order.placed = daysAgo ? instantOf(today - daysAgo * DAY + LUNCH, zone) : world.now;
  order.ready = order.placed + order.lead * MINUTE;
  order.earned = true;
  return order;
}

/**
 * The token keeps the card type and last four digits as its third and fourth parts between
 * underscores, the shape that withTypedCard splits, so a card type must not contain an underscore.
 */
const creditCard = (
  cardtype: string,
  cardsuffix: string,
  accountid: number,
  accountidstring: string,
  isdefault: boolean,
): SavedAccount => ({
  token: `pm_ok_${cardtype}_${cardsuffix}`,
  account: {
    accountid,
    accountidstring,
    accounttype: 'creditcard',
    cardtype,
    cardsuffix,
    description: `${cardtype} ending in ${cardsuffix}`,
    expiration: '12/27',
    removable: true,
    isdefault,
  },
});

function dana(world: World): void {
  const { now } = world;
  const guest = newGuest(
    world,
    {
      firstName: 'Dana',
      lastName: 'Rivers',
      email: 'dana.rivers@example.com',
      phone: '6145550150',
      zipCode: '43091',
      birthday: '1990-05-17',
      emailOptIn: true,
      favouriteLocationExtrefs: '103,101',
      profileFieldAnswers: { upf0: 'true', upf1: 'true' },
    },
    DEMO_PASSWORD,
  );
  const id = guest.profile.userId;
  const soda = POINTS_STORE[1];
  // No month is longer than 31 days, so this falls in an earlier month and the card made from it
  // has expired.
  const lastMonth = new Date(now - 31 * DAY);
  Object.assign(guest, {
    appleId: 'apple-known',
    points: 640,
    lifetimePoints: 2140,
    banked: 3,
    rewards: heldRewards(now),
    offers: offers(now),
    redemptions: ['7210934', '7310562'].map((code) => redemption(code, soda, now + DAY)),
    history: history(now),
    messages: messages(now),
    scanCards: [
      scanCard('5f0c2a1e-card-visa', '1111', new Date(now + 730 * DAY), false),
      scanCard('8b7d4c3f-card-mastercard', '4444', lastMonth, true),
    ],
    accounts: [
      creditCard('visa', '1111', 701, '12345678901234567890', true),
      creditCard('mastercard', '4444', 702, '12345678901234567891', false),
      {
        token: '6006111122220020',
        account: {
          accountid: 703,
          accountidstring: '12345678901234567892',
          accounttype: 'giftcard',
          cardsuffix: '0020',
          description: 'Gift card ending in 0020',
          expiration: '',
          removable: true,
          isdefault: false,
        },
      },
    ],
    addresses: [
      address(world, '12 Juniper Lane', 'Apt 4', 'Linden Grove', '43091'),
      address(world, '12 Juniper Lane', 'Apt 4', 'Linden Grove', '43091'),
      address(world, '12 Juniper Lane', 'Apt 4', 'Union Mills', '43077'),
      address(world, '845 Canal Street', null, 'Linden Grove', '43091'),
    ],
    favouriteStore: 1001,
  } satisfies Partial<Guest>);

  // A function rather than a list, so that the favourite and the past order each get lines with
  // ids of their own.
  const fridayLunch = () => [line(world, 1001, 8, 1, ['Pickles/Extra'])];
  const favourite = (name: string, lines: Line[]) => ({ id: world.nextId(), name, store: 1001, lines });
  // Two favourites share a name on purpose of the data: they differ by id and lines, so a name
  // does not identify one.
  guest.favourites = [
    favourite('Friday Lunch', fridayLunch()),
    favourite('Game Night', [line(world, 1001, 13, 2), line(world, 1001, 29)]),
    favourite('Game Night', [line(world, 1001, 1), line(world, 1001, 6)]),
  ];
  // Comes last because the delivered order needs the first saved address, which is assigned above.
  danasOrders(world, id, fridayLunch(), guest.addresses[0]);
}

/**
 * Month and year are two-digit text read in UTC: March 2027 gives "03" and "27".
 */
const scanCard = (uuid: string, cc_4: string, expires: Date, preferred: boolean) => ({
  uuid,
  preferred,
  card_details: {
    cc_4,
    expiry_month: String(expires.getUTCMonth() + 1).padStart(2, '0'),
    expiry_year: String(expires.getUTCFullYear()).slice(-2),
  },
});

function danasOrders(world: World, id: string, fridayLunch: Line[], home: Address): void {
  const quarter = 15 * MINUTE;
  const today = pastOrder(world, id, 0, [1001, 'pickup'], [2, 28], { timemode: 'advance' });
  // Three hours ahead, rounded up to a quarter of an hour: at 12:07 the order is ready at 15:15.
  // This replaces the time that pastOrder set.
  today.ready = Math.ceil((world.now + 3 * HOUR) / quarter) * quarter;
  today.earned = false;

  pastOrder(world, id, 2, [1001, 'pickup'], fridayLunch);
  pastOrder(world, id, 5, [1001, 'dispatch'], [15, 29], { address: home, tip: 3 });
  pastOrder(world, id, 9, [1001, 'pickup'], [1, 6]);
  pastOrder(world, id, 12, [1002, 'pickup'], [3]).canceled = true;
  // The keys are ids of fields on the store's form; customFields looks the answers up by them.
  pastOrder(world, id, 20, [1002, 'curbside'], [9, 34], { fields: { 21: 'Wagon', 22: 'Green', 23: '' } });

  const dineIn = pastOrder(world, id, 40, [1004, 'dinein'], [11, 37], { timemode: 'manualfire' });
  // Added after pricing, so it stands on this order's bill and not on the store's form. The ready
  // time is there although a manualfire basket has none, because pastOrder sets it.
  dineIn.bill.customfields.push({
    id: 31,
    label: 'timewanted',
    value: isoWithOffset(dineIn.ready!, world.seed(1004).zone),
    isrequired: false,
    scope: 'allorders',
    validationregex: null,
  });

  pastOrder(world, id, 95, [1003, 'pickup'], [7]);
  pastOrder(world, id, 120, [1003, 'pickup'], [5, 36]);
}

export function demoGuests(world: World): void {
  dana(world);
  newGuest(world, { firstName: 'Sam', lastName: 'Field', email: 'new.guest@example.com' }, DEMO_PASSWORD);
}
