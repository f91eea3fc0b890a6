/*
 * Checks the rules that order screens draw on: which favourite equals an order, how the ready time
 * is rounded and counted down, which instructions are shown and when an arrival can be told. The
 * rules get their orders, stores and times as arguments, so nothing is faked; only the default
 * messages come from the shared settings.
 */
import { FavoriteOrder } from '../../models/orders/favorite-order';
import { Order } from '../../models/orders/order';
import { Restaurant } from '../../models/stores/restaurant';
import { settingsStore } from '../../settings/settings-store';
import { OffsetDate } from '../../util/time/offset-date';
import { matchingFavorite } from '../../models/orders/favorite-match';
import { canTellArrival, handoffInstructions, minutesLeft, roundedUp } from './order-rules';

/**
 * Local time on 4 March 2025 at UTC-5, so 12:00 here is 17:00 in UTC.
 */
const at = (time: string) => OffsetDate.parse(`20250304 ${time}`, -5);

it('finds the favourite with the same products and choices, in whatever order and quantity', () => {
  const burger = (pickles: number) => ({
    name: 'Burger',
    quantity: 1,
    choices: [
      { name: 'Pickles', quantity: pickles },
      { name: 'Cheese', quantity: 1 },
    ],
  });
  const soda = { name: 'Soda', quantity: 1, choices: [] };
  const order = new Order({ vendorid: 7, products: [burger(1), soda] });
  const favorite = (name: string, vendorid: number, products: object[]) =>
    new FavoriteOrder({ name, vendorid, products });
  // Each differs from the order in one respect: the store, the quantity of a choice, or a missing
  // product.
  const others = [
    favorite('elsewhere', 8, [burger(1), soda]),
    favorite('more pickles', 7, [burger(2), soda]),
    favorite('no soda', 7, [burger(1)]),
  ];
  expect(matchingFavorite(order, others)).toBeNull();
  // Two sodas instead of one still match, since the quantity of a line doesn't count while that of
  // a choice does. The favourite "later" would match as well, so the first one wins.
  const twoSodas = { ...soda, quantity: 2 };
  const turned = { ...burger(1), choices: burger(1).choices.reverse() };
  const same = favorite('same', 7, [twoSodas, turned]);
  expect(matchingFavorite(order, [...others, same, favorite('later', 7, [burger(1), soda])])).toBe(same);
});

// For 23:58 the remainder is 3, so 2 minutes are added and the day changes; a full five minutes
// gets (5 - 0) % 5 = 0 and stays.
it.each([
  ['12:00', '12:00'],
  ['12:02', '12:05'],
  ['23:58', '00:00'],
])('rounds the ready time %s up to %s', (time, rounded) => {
  expect(roundedUp(at(time)).format('HH:mm')).toBe(rounded);
});

// At 12:03 an order for 12:00 is at -3 minutes: `from` is held at 0 and `to` is 2. At 12:05 `to`
// would be 0, which is below 1 and gives null.
it.each([
  ['12:00', '13:05', { from: 65, to: 70 }],
  ['12:00', '12:55', { from: 55, to: 60 }],
  ['12:03', '12:00', { from: 0, to: 2 }],
  ['12:05', '12:00', null],
  ['13:00', '12:00', null],
])('counts down at %s to an order for %s', (now, ready, left) => {
  expect(minutesLeft(at(now), at(ready))).toEqual(left);
});

it('gives the instructions for the kind of handoff', () => {
  Object.assign(settingsStore, { defaultPickupMessage: 'Go to the counter.', defaultCurbsideMessage: 'Park here.' });
  // The curbside key comes first and contains "pickup" too, so a pickup order reaches "Side door"
  // only because keys with "curbside" are passed over for it.
  const labels = [
    { key: 'curbside-pickup-instructions', value: 'Row C' },
    { key: 'pickup-instructions', value: 'Side door' },
  ];
  const said = (deliverymode: string, own: object[]) =>
    handoffInstructions(new Order({ deliverymode, restaurant: new Restaurant({ labels: own }) }));
  expect([said('pickup', labels), said('curbside', labels)]).toEqual(['Side door', 'Row C']);
  expect([said('pickup', []), said('curbside', [])]).toEqual(['Go to the counter.', 'Park here.']);
  // Labels of the store's own, even unrelated ones, rule out the default message.
  expect(said('pickup', [{ key: 'parking', value: 'Behind the house' }])).toBeUndefined();
});

it('offers to tell the arrival on the day of the order, on a phone', () => {
  const store = new Restaurant({ utcoffset: -5 });
  const order = (more: object) =>
    new Order({ timemode: 'asap', restaurant: store, readytime: at('23:30'), arrivalstatus: 'pending', ...more });
  const noon = at('12:00').valueOf();
  const evening = at('22:00').valueOf(); // already tomorrow in UTC
  expect(canTellArrival(order({}), store, true, evening)).toBe(true);
  expect(canTellArrival(order({ status: 'Canceled' }), store, true, noon)).toBe(false);
  expect(canTellArrival(order({}), store, false, noon)).toBe(false);
  expect(canTellArrival(order({}), store, true, noon - 24 * 3_600_000)).toBe(false);
  expect(canTellArrival(order({ arrivalstatus: 'Delivered' }), store, true, noon)).toBe(false);
  // In manual fire mode the status alone decides, so neither the missing ready time nor the
  // missing phone matters.
  expect(
    canTellArrival(
      order({ timemode: 'manualfire', status: 'Pending Manual Fire', readytime: null }),
      store,
      false,
      noon,
    ),
  ).toBe(true);
  expect(canTellArrival(order({ timemode: 'manualfire', status: 'Completed' }), store, true, noon)).toBe(false);
});
