/*
 * Prices a basket anew on each call and gives back the complete bill the app is shown; nothing is
 * stored here. The priced lines give the subtotal, the subtotal decides coupon, discount and tax,
 * and charges, fees and tip then lead to the total. Ready times come from the store's lead and
 * hours. submission.ts prices the basket before and after waiting for a card, so a total that
 * moved in between is noticed.
 */
import type { BasketRecord, CustomField, RewardRecord } from '../records.ts';
import { CROSS_SELLS } from '../seed/menu.ts';
import { COUPONS } from '../seed/payment.ts';
import type { Basket } from '../state.ts';
import type { World } from '../world.ts';
import { firstOpenMinute } from './hours.ts';
import { lineRecord } from './lines.ts';
import { cents, sum } from './money.ts';
import { isDelivery } from './modes.ts';
import { rewardAmount, usableRewards } from './rewards.ts';
import { MINUTE, storeTime } from './time.ts';

const DELIVERY_MINUTES = 25;

/** A field of the store's form that applies to every order has this scope. */
const EVERY_ORDER = 'allorders';

export function customFields(world: World, basket: Basket): CustomField[] {
  return world.store(world.seed(basket.store)).customfields.map((field) => ({
    id: field.id,
    label: field.label,
    value: basket.fields[field.id] ?? null,
    isrequired: field.required,
    scope: field.qualificationcriteria ?? EVERY_ORDER,
    validationregex: field.validationregex,
  }));
}

/** When the kitchen could have the order ready, as an instant; null for a store without hours in sight. */
export function earliestReady(world: World, basket: Basket): number | null {
  // The search for an open minute starts at now plus the lead, not at now: with a store lead of 20
  // minutes, a delivery asked for at 12:00 is searched from 12:45.
  const store = world.seed(basket.store);
  return firstOpenMinute(store, basket.mode, world.now + leadMinutes(world, basket) * MINUTE, world.moment);
}

export const leadMinutes = (world: World, basket: Basket): number =>
  world.seed(basket.store).lead + (isDelivery(basket.mode) ? DELIVERY_MINUTES : 0);

/**
 * Null means that no time is fixed yet. An advance order keeps the wanted time; other modes move
 * along with the world's clock.
 */
export function readyInstant(world: World, basket: Basket): number | null {
  if (basket.timemode === 'manualfire') return null;
  return basket.timemode === 'advance' ? basket.wanted : earliestReady(world, basket);
}

function fees(catering: boolean, basket: Basket) {
  return [
    ...(basket.mode === 'dispatch' ? [{ description: 'Service Fee', amount: 0.99 }] : []),
    ...(catering ? [{ description: 'Packaging Fee', amount: 2.5 }] : []),
  ];
}

/**
 * A known code below its minimum still returns a record, with amount 0. That 0 is not null, so the
 * discount stays 0 and no reward steps in. The id is the code's place in COUPONS, so reordering
 * that table changes ids.
 */
function couponOf(basket: Basket, subtotal: number) {
  const rule = basket.coupon ? COUPONS[basket.coupon] : undefined;
  if (!basket.coupon || !rule) return null;
  const id = Object.keys(COUPONS).indexOf(basket.coupon) + 1;
  const amount = subtotal >= (rule.minimum ?? 0) ? rule.off(subtotal) : 0;
  return { amount, record: { id, couponcode: basket.coupon, description: rule.description } };
}

/**
 * The reward is looked up again among those its owner can use now, so one that has meanwhile been
 * spent drops off the bill although the basket still names it.
 */
function rewardOf(world: World, basket: Basket): { amount: number; record: RewardRecord } | null {
  const guest = world.guests.get(basket.owner ?? '');
  const held = guest && usableRewards(world, guest).find(({ reference }) => reference === basket.reward?.reference);
  if (!basket.reward || !held) return null;
  const record = { ...held, rewardid: basket.reward.id, applied: true };
  return { amount: rewardAmount(world, guest, held.reference, basket), record };
}

/** The whole basket as the app sees it, every amount worked out anew. */
export function basketRecord(world: World, basket: Basket): BasketRecord {
  const seed = world.seed(basket.store);
  const store = world.store(seed);
  const text = (at: number | null) => (at === null ? null : storeTime(at, seed.zone));
  const delivery = isDelivery(basket.mode);

  const products = basket.lines.map((line) => lineRecord(world, line, basket.mode));
  const subtotal = sum(products.map(({ totalcost }) => totalcost));
  const coupon = couponOf(basket, subtotal);
  const reward = rewardOf(world, basket);
  // A coupon goes before a reward, and the cap keeps the goods from costing less than nothing: 10
  // off a subtotal of 8 takes 8.
  const discount = Math.min(coupon?.amount ?? reward?.amount ?? 0, subtotal);
  // Tax is reckoned on the subtotal before the discount: at 0.08, a subtotal of 20 with 5 off is
  // taxed 1.60, not 1.20.
  const salestax = cents(subtotal * seed.tax);
  const customerhandoffcharge = delivery ? store.deliveryfee : 0;
  const allFees = fees(seed.catering, basket);
  const totalfees = sum(allFees.map(({ amount }) => amount));
  const allowstip = delivery && store.supportstip;
  // The basket keeps its tip while the mode or store allows none, so the tip counts again after a
  // change back.
  const tip = allowstip ? basket.tip : 0;
  const discountName = coupon?.record.description ?? reward?.record.label;

  const record: BasketRecord = {
    id: basket.id,
    vendorid: basket.store,
    deliverymode: basket.mode,
    timemode: basket.timemode,
    timewanted: text(basket.timemode === 'advance' ? basket.wanted : null),
    readytime: text(readyInstant(world, basket)),
    earliestreadytime: text(earliestReady(world, basket)),
    leadtimeestimateminutes: leadMinutes(world, basket),
    products,
    subtotal,
    salestax,
    discount,
    customerhandoffcharge,
    totalfees,
    tip,
    total: sum([subtotal, -discount, salestax, customerhandoffcharge, totalfees, tip]),
    allowstip,
    fees: allFees,
    discounts: discountName
      ? [{ description: discountName, amount: discount, type: coupon ? 'coupon' : 'reward' }]
      : [],
    donations: [],
    coupon: coupon?.record ?? null,
    appliedrewards: reward ? [reward.record] : [],
    deliveryaddress: delivery ? basket.address : null,
    customfields: customFields(world, basket),
    quorva: platformBlock(
      world,
      basket,
      products.map(({ totalcost }) => totalcost),
    ),
  };
  return world.patched('basket', record, basket.id);
}

/**
 * Costs are matched to lines by position, so they must come in the order of basket.lines. A line
 * whose product is gone from the menu is left out without shifting the others.
 */
function platformBlock(world: World, basket: Basket, costs: number[]) {
  // Strips the store from the product id: 1001008 becomes 8, the number that CROSS_SELLS uses.
  const inBag = new Set(basket.lines.map(({ productId }) => productId % 1000));
  return {
    products: basket.lines.flatMap((line, index) => {
      const product = world.product(line.productId, basket.mode);
      if (!product) return [];
      const { chainproductid, name, metadata, unavailablehandoffmodes } = product.record;
      return {
        chainproductid,
        name,
        category: { name: product.category.name },
        totalcost: costs[index],
        quantity: line.quantity,
        isExclusive: metadata.some(({ key, value }) => key === 'product-type' && value === 'exclusive'),
        unavailablehandoffmodes,
      };
    }),
    cross_sell: CROSS_SELLS.filter(
      (number) => inBag.size && !inBag.has(number) && world.product(basket.store * 1000 + number, basket.mode),
    ).map((number) => ({ chainproductid: 7000 + number })),
    cross_sell_source_used: 'sandbox',
  };
}
