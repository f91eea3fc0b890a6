/*
 * Builds real models from small API-like answers and checks what their constructors derive: times
 * on the store's clock, labels, prices per item and gathered choices. Most basket cases start from
 * `answer()`, whose fields a case overrides, and many send the result through JSON or a second
 * constructor, because a copy must not derive anything twice. Settings, timers and the time zone
 * are shared by the tests, so they are reset after each one.
 */
import { settingsStore } from '../../settings/settings-store';
import { Basket } from './basket';
import { Category } from '../menu/category';
import { FavoriteOrder } from '../orders/favorite-order';
import { LastSessionOrder } from '../orders/last-session-order';
import { Menu } from '../menu/menu';
import { Order } from '../orders/order';
import { Restaurant } from '../stores/restaurant';
import { TimeWanted } from './time-wanted';

const store = () => new Restaurant({ id: 1001, extref: 'T1', utcoffset: -5 });
const line = { id: 1, productId: 8, quantity: 3, totalcost: 10, choices: [] };
/**
 * The earliest ready time has the API's form, eight digits and a space, by which `setTimes` knows
 * a fresh answer and moves the time. ISO text here would switch that step off.
 */
const answer = (fields: object = {}) => ({
  id: 'b1',
  vendorid: 1001,
  restaurant: store(),
  deliverymode: 'pickup',
  timemode: 'advance',
  earliestreadytime: '20240115 12:00',
  leadtimeestimateminutes: 10,
  products: [],
  total: 21.5,
  ...fields,
});
const clock = (time: { format(pattern: string): string } | null | undefined) => time?.format('HH:mm');

// `settingsStore` outlives a test, so an offset left in it would push back the pickup times of
// later ones.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  delete settingsStore.offsetOrderTime;
  delete settingsStore.orderTimeOffsetMinutes;
});

describe('the earliest ready time of a basket', () => {
  // An empty basket gets 16 minutes if its lead time is under 15, else 1: 12:00 becomes 12:16 or
  // 12:01. As soon as possible counts from the ready time instead, 12:05 + 16 = 12:21. The setting
  // adds what the lead time lacks, 15 - 10 = 5 minutes, and raises the lead time to 15, for pickup
  // modes only.
  it.each([
    ['empty, short lead time', {}, '12:16', 10],
    ['empty, long lead time', { leadtimeestimateminutes: 20 }, '12:01', 20],
    ['with a line', { products: [line] }, '12:00', 10],
    ['as soon as possible', { timemode: 'asap', readytime: '20240115 12:05' }, '12:21', 10],
    ['pushed back for pickup', { products: [line], pushedTo: 15 }, '12:05', 15],
    ['not pushed back for delivery', { products: [line], deliverymode: 'delivery', pushedTo: 15 }, '12:00', 10],
  ])('%s', (_case, { pushedTo, ...fields }: any, time, lead) => {
    if (pushedTo) Object.assign(settingsStore, { offsetOrderTime: true, orderTimeOffsetMinutes: pushedTo });
    const source = answer(fields);
    // Taken before the basket is built, to prove that the constructor changes its own copy and not
    // the caller's answer.
    const before = JSON.stringify(source);
    const basket = new Basket(source);
    // neither a copy nor what was kept over a reload moves it again
    const kept = JSON.parse(JSON.stringify({ ...basket, restaurant: undefined }));
    // The kept times are ISO text, which no longer looks like an API answer, so 12:16 must stay
    // 12:16 and not become 12:32.
    for (const each of [basket, new Basket(basket), new Basket({ ...kept, restaurant: store() })]) {
      expect([clock(each.earliestreadytime), each.leadtimeestimateminutes]).toEqual([time, lead]);
      // For such a basket both times move together, so the ready time must equal the earliest one.
      if (fields.timemode === 'asap') expect(clock(each.readytime)).toBe(time);
    }
    expect(JSON.stringify(source)).toBe(before);
  });
});

it('shows its times on the store’s clock after a reload, too', () => {
  const basket = new Basket(answer({ timewanted: '20240115 17:15' }));
  const kept = JSON.parse(JSON.stringify(basket));
  // 17:15 at five hours behind UTC is 22:15 UTC. The stored text has lost the offset, so the store
  // must be given again to show 5:15PM.
  expect(kept.timewanted).toBe('2024-01-15T22:15:00.000Z');
  expect(new Basket({ ...kept, restaurant: store() }).getTimeWanted().format('h:mmA')).toBe('5:15PM');
  const further = new Restaurant({ id: 1002, utcoffset: -3.5 });
  // The clock still says 17:15 at the new store, so the instant changes: 17:15 + 3:30 is 20:45
  // UTC.
  expect(basket.atStore(further).getTimeWanted().toJSON()).toBe('2024-01-15T20:45:00.000Z');
});

it('takes over what the API sends and names its discounts', () => {
  const rewards = [{ label: 'Free fries' }];
  const coupon = { couponcode: 'SAVE5' };
  // With both a reward and a coupon, the coupon's code is assigned later and wins, but only when
  // there are discounts. Null products become an empty list.
  const basket = new Basket(
    answer({ appliedrewards: rewards, coupon, discounts: [{ amount: 5 }], tip: 1.239, products: null }),
  );
  expect(basket).toMatchObject({
    total: 21.5,
    restaurantExtRef: 'T1',
    discountlabel: 'SAVE5',
    coupondiscount: 5,
    tip: 1.24,
    products: [],
  });
  // Without discounts the coupon is passed over and the reward's label stays.
  expect(new Basket(answer({ appliedrewards: rewards, coupon, discounts: [] })).discountlabel).toBe('Free fries');
  // The first product with an id is kept, so "Again" is dropped.
  const suggested = new Basket(
    answer({ quorva: { cross_sell: [{ id: 1, name: 'Fries' }, { id: 1, name: 'Again' }, { id: 2 }] } }),
  ).crosssell;
  expect(suggested.map(({ id, slug }) => [id, slug])).toEqual([
    [1, 'fries'],
    [2, undefined],
  ]);
  expect(new Basket({ ...basket, ignore: ['restaurant', 'quorva'] }).restaurant).toBeUndefined();
});

it('gathers equal choices of a line for display and tells what one costs', () => {
  const choices = [
    { optionid: 1, name: 'Cheese', price: 0.5 },
    { optionid: 2, name: 'Bacon', price: 1, quantity: 1 },
    { optionid: 3, name: 'Cheese', price: 0.5, quantity: 1 },
  ];
  // The cheese without a quantity counts as one, and name and price together make the key, so both
  // cheeses give 2. One item costs 10 / 3, rounded to 3.33.
  const [built] = new Basket(answer({ products: [{ ...line, choices }] })).products;
  expect(built).toMatchObject({ costperproduct: 3.33, original_quantity: 3 });
  expect(built.displayChoices.map(({ name, quantity }) => [name, quantity])).toEqual([
    ['Cheese', 2],
    ['Bacon', 1],
  ]);
  // Gathering works on copies: the line keeps its three choices, each with `choiceid` filled from
  // `optionid`.
  expect(built.choices.map(({ choiceid }) => choiceid)).toEqual([1, 2, 3]);
});

// The last two columns differ for drive-through alone: a basket counts it as pickup, while the
// static test and a placed order do not. Dine-in has no calendar of its own and falls back to
// "business".
it.each([
  ['pickup', 'carryout', true, true],
  ['curbside', 'curbsidepickup', true, true],
  ['drivethru', 'drivethru', true, false],
  ['dinein', 'business', false, false],
  ['delivery', 'delivery', false, false],
  ['dispatch', 'dispatch', false, false],
])('handoff mode %s', (deliverymode, calendar, basketPickup, orderPickup) => {
  const basket = new Basket({ deliverymode });
  expect([basket.getCalendarKey(), basket.isPickup(), Basket.isPickupMode(deliverymode)]).toEqual([
    calendar,
    basketPickup,
    orderPickup,
  ]);
  expect(new Order({ deliverymode }).isPickup()).toBe(orderPickup);
});

it('counts the lines that guests see and finds the product that must be ordered alone', () => {
  const menu = new Menu({
    categories: [
      { name: 'Cutlery', metadata: [{ key: 'display', value: 'hidden' }], products: [{ id: 44 }] },
      { name: 'Burgers', products: [{ id: 8, metadata: [{ key: 'product-type', value: 'exclusive' }] }] },
    ],
  });
  // No line has a cost, so the menu decides: 44 is in a hidden category and 99 is not on the menu,
  // which leaves only 8.
  const products = [{ productId: 44 }, { productId: 8, categoryProduct: menu.getProductById(8) }, { productId: 99 }];
  const restaurant = new Restaurant({ id: 1001, utcoffset: -5, menu });
  // The platform's block needs at least one product, or `exclusiveProduct` returns null before it
  // looks at the lines.
  const basket = new Basket(answer({ products, restaurant, quorva: { products: [{ isExclusive: false }] } }));
  expect([basket.getTotalProducts(), basket.getTotalProducts(true)]).toEqual([1, 3]);
  expect(basket.exclusiveProduct()).toBe(menu.getProductById(8));
  expect(new Basket(answer()).getTotalProducts()).toBe(0);
  // Lines without a menu give undefined, not 0, whereas an empty basket needs no menu to be
  // counted.
  expect(new Basket(answer({ products })).getTotalProducts()).toBeUndefined();
  expect(new Category().hiddenCategory()).toBe(false);
});

it('sends a wanted time as the same instant from every device and season', () => {
  vi.useFakeTimers({ now: new Date('2024-03-09T12:00:00Z') });
  vi.stubEnv('TZ', 'America/New_York'); // its clocks change in the night before the wanted day
  // Makes sure that the stubbed zone took effect: 300 minutes is New York's winter offset.
  expect(new Date().getTimezoneOffset()).toBe(300);
  const wanted = new TimeWanted({ year: 2024, month: 3, day: 10, hour: 18, minute: 30 });
  // 18:30 + 5 hours is 23:30 UTC. A date built on the device's own clock would give 22:30, as
  // summer time has begun there by then.
  expect(wanted.getDateObject(-5).toISOString()).toBe('2024-03-10T23:30:00.000Z');
  expect(wanted.getDateObject(-3.5).toISOString()).toBe('2024-03-10T22:00:00.000Z');
});

describe('a placed order', () => {
  const placed = {
    timemode: 'manualfire',
    timeplaced: '20240115 12:00',
    readytime: '20240115 12:20',
    products: [line],
  };
  const field = { label: 'timewanted', value: '2024-01-15T18:00:00-05:00' };

  it('is for later when a manual-fire order names its time', () => {
    // The field's time takes the place of the 12:20 ready time, and makes the order one for later
    // although its time mode is still "manualfire".
    const scheduled = new Order({ ...placed, restaurant: store(), customfields: [field] });
    expect([scheduled.inLaterMode(), scheduled.inASAPMode(), clock(scheduled.readytime)]).toEqual([
      true,
      false,
      '18:00',
    ]);
    const held = new Order({ ...placed, restaurant: store(), customfields: [{ ...field, value: '' }] });
    expect([held.inLaterMode(), held.inASAPMode(), clock(held.readytime)]).toEqual([false, true, '12:20']);
    // Without a store the ready time stays the text that came in.
    expect(new Order(placed).readytime).toBe('20240115 12:20');
  });

  it('comes back from storage as models', () => {
    const basket = new Basket(answer({ products: [line] }));
    const paymentData = { firstname: 'Ann', billingaccounts: [{ tipportion: 2 }] };
    const order = new LastSessionOrder({ basket, orderResponse: { ...placed, restaurant: store() }, paymentData });
    // JSON keeps only plain data, so `clock` below can format the ready time only if the
    // constructor builds the nested models again.
    const restored = new LastSessionOrder(JSON.parse(JSON.stringify(order)));
    expect(restored.basket?.products[0].costperproduct).toBe(3.33);
    expect(clock(restored.orderResponse?.readytime)).toBe('12:20');
    expect(restored.paymentData?.billingaccounts[0].tipportion).toBe(2);
    expect(new FavoriteOrder({ products: [line] }).products[0].costperproduct).toBe(3.33);
  });
});
