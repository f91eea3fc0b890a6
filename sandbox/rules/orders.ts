/*
 * Turns baskets into orders, derives their status and builds the records that describe them. An
 * order keeps its ready instant and its lead, and statusOf and deliveryStatus compare these with
 * world.now, so progress needs no timer and no stored step. cancelOrder and fireOrder change the
 * order object in place, and the next look shows the result. The amounts in a record come from the
 * bill handed over at creation and are not worked out again.
 */
import { randomUUID } from 'node:crypto';
import type { BasketRecord } from '../records.ts';
import { refusal } from '../refusal.ts';
import type { Basket, Order } from '../state.ts';
import type { World } from '../world.ts';
import { digits } from './codes.ts';
import { lineRecord } from './lines.ts';
import { isDelivery } from './modes.ts';
import { cents } from './money.ts';
import { MINUTE, storeTime } from './time.ts';
import { leadMinutes, readyInstant } from './totals.ts';

const PREPARATION_MARGIN = 15;
const MANUAL_FIRE_MINUTES = 5;

/** Turns a basket into an order as it stands; charging it is the caller's business. */
export function createOrder(world: World, basket: Basket, bill: BasketRecord): Order {
  // The order takes over the basket's lines array itself, not a copy. The oloid is a 5 and seven
  // digits; the leading 5 keeps its length when deliveryStatus turns it into a number.
  const order: Order = {
    id: randomUUID(),
    oloid: `5${digits(7)}`,
    owner: basket.owner,
    store: basket.store,
    mode: basket.mode,
    timemode: basket.timemode,
    placed: world.now,
    ready: readyInstant(world, basket),
    lead: leadMinutes(world, basket),
    lines: basket.lines,
    bill,
    canceled: false,
    hasArrived: false,
    fixedStatus: null,
    earned: false,
    giftCharges: [],
    returnReward: null,
    reference: null,
  };
  world.orders.set(order.id, order);
  return order;
}

export function orderOf(world: World, id: string): Order {
  const order = world.orders.get(id);
  if (!order) throw refusal(900);
  return order;
}

/** The status is worked out from the clock at every look. */
export function statusOf(world: World, order: Order): string {
  // A fixed status beats the clock and even a cancellation, which is why cancelOrder and fireOrder
  // clear it.
  if (order.fixedStatus) return order.fixedStatus;
  if (order.canceled) return 'Canceled';
  // No ready instant means that the kitchen waits for fireOrder. This must come before the
  // comparisons with the clock below.
  if (order.ready === null) return 'Pending Manual Fire';
  if (world.now >= order.ready) return 'Completed';
  // With a lead of 20 minutes and ready at 18:00, the kitchen starts at 17:25. Until then an
  // advance order is Scheduled and can be edited; other orders are In Progress from the beginning.
  const start = order.ready - (order.lead + PREPARATION_MARGIN) * MINUTE;
  return order.timemode === 'advance' && world.now < start ? 'Scheduled' : 'In Progress';
}

export const isEditable = (world: World, order: Order): boolean => statusOf(world, order) === 'Scheduled';

/** Whether a guest has a basket that changes it. */
const isReopened = (world: World, order: Order): boolean =>
  [...world.baskets.values()].some(({ replaces, state }) => replaces === order.id && state !== 'placed');

export function orderRecord(world: World, order: Order) {
  // Store data and availability are read afresh, so a product that has sold out or left the menu
  // since the order was placed appears among unavailableproducts.
  const seed = world.seed(order.store);
  const store = world.store(seed);
  const { bill, mode } = order;
  const status = statusOf(world, order);
  // With the lockReopened setting on, iseditable also turns false while an unplaced basket is
  // replacing this order.
  const record = {
    id: order.id,
    oloid: order.oloid,
    orderref: order.reference ?? order.oloid,
    status,
    vendorid: order.store,
    vendorname: store.name,
    vendorextref: store.extref,
    deliverymode: mode,
    mode,
    timemode: order.timemode,
    timeplaced: storeTime(order.placed, seed.zone),
    readytime: order.ready === null ? null : storeTime(order.ready, seed.zone),
    leadtimeestimateminutes: order.lead,
    products: bill.products,
    unavailableproducts: order.lines
      .filter(({ productId }) => world.product(productId, mode)?.record.availability.isdisabled ?? true)
      .map((line) => lineRecord(world, line, mode)),
    taxes: [{ label: 'Sales Tax', tax: bill.salestax }],
    fees: bill.fees,
    totalfees: bill.totalfees,
    discounts: bill.discounts,
    discount: bill.discount,
    coupon: bill.coupon,
    appliedrewards: bill.appliedrewards,
    customfields: bill.customfields,
    deliveryaddress: bill.deliveryaddress,
    subtotal: bill.subtotal,
    salestax: bill.salestax,
    tip: bill.tip,
    customerhandoffcharge: bill.customerhandoffcharge,
    total: bill.total,
    iseditable: isEditable(world, order) && !(world.settings.lockReopened && isReopened(world, order)),
    arrivalstatus: mode !== 'curbside' ? null : order.hasArrived ? 'arrived' : 'pending',
    hasolopass: false,
    posreferenceresponse: null,
    billingaccountid: null,
    billingaccountids: [],
  };
  return world.patched('order', record, order.id);
}

const DELIVERY_STEPS = ['Pending', 'Assigned', 'Picked Up', 'On The Way'];

export function deliveryStatus(world: World, order: Order) {
  if (!isDelivery(order.mode) || order.canceled || order.ready === null) return [];
  const way = order.lead * MINUTE;
  // The share of the lead time that has passed, counted back from the ready instant, which serves
  // here as the moment of delivery.
  const share = (world.now - order.ready + way) / way;
  // With a lead of 20 minutes and ready at 18:00, 17:50 gives 0.5 and so step 2, Picked Up; 18:00
  // gives Delivered. Before 17:40 the share is negative, and the maximum holds it at Pending.
  const step = share >= 1 ? 'Delivered' : DELIVERY_STEPS[Math.max(Math.floor(share * DELIVERY_STEPS.length), 0)];
  const driver = step !== 'Pending';
  return [
    {
      id: Number(order.oloid),
      status: step,
      drivername: driver ? 'Robin Vale' : null,
      driverphonenumber: driver ? '6145550177' : null,
      deliveryservice: order.mode === 'dispatch' ? 'Greenway Couriers' : null,
    },
  ];
}

export function cancelOrder(world: World, order: Order): void {
  order.canceled = true;
  order.fixedStatus = null;
  // Gives each gift card back what it paid; a charge whose card is no longer known is passed over.
  for (const { number, amount } of order.giftCharges) {
    const card = world.giftCards.find((entry) => entry.number === number);
    if (card) card.balance = cents(card.balance + amount);
  }
  // Emptying the charges and the callback keeps a second cancellation from paying back twice.
  order.giftCharges = [];
  order.returnReward?.();
  order.returnReward = null;
}

/** Starts the kitchen for a guest who has arrived. */
export function fireOrder(world: World, order: Order): void {
  // The new instant ends Pending Manual Fire. With a lead of 10 the kitchen start lies 20 minutes
  // back, so even an advance order is In Progress at once, and Completed after 5 minutes.
  order.ready = world.now + MANUAL_FIRE_MINUTES * MINUTE;
  order.fixedStatus = null;
}
