/*
 * Feeds odd records to the models and their helpers, such as hours in words, a null list or a
 * missing city, and checks that neighbouring records still count. Each table row pairs a
 * description with a function and the number it must return. The function runs inside the test, so
 * one that throws fails its own row only.
 */
import { shownChoices } from '../../bag/basket-card/basket-row';
import { type ListedStore, groupStores, listedStore } from '../../location/directory/store-sections';
import { Basket } from './basket/basket';
import { ParPaymentCard } from './loyalty/par-payment-card';
import { Disclaimer } from './menu/disclaimer';
import { Menu } from './menu/menu';
import { OptionGroup } from './menu/option-group';
import { Order } from './orders/order';

/** How many of two products, the second an odd one, a store sells at noon on a Tuesday. */
function sold(record: object): number {
  // `extref` is text, while one row below lists store 101 as a number; that row must still count
  // 2.
  const restaurant = { id: 1001, extref: '101', utcoffset: -5 };
  // The empty product has no restrictions and serves as the control: 2 means that the odd one is
  // sold as well, 1 that one of them was closed.
  const [category] = new Menu({ restaurant, categories: [{ name: 'All', products: [{}, record] }] }).categories;
  const basket = new Basket({ restaurant, timewanted: '20240116 12:00' });
  return category.products.filter((product) => product.isAvailable(basket)).length;
}
/**
 * The range travels as JSON text inside a metadata value, so numbers such as 10 are still numbers
 * once parsed.
 */
const inHours = (range: object) => sold({ metadata: [{ key: 'availability-1', value: JSON.stringify([range]) }] });
/**
 * Shared by the basket and the order row: of the two choices only "Bacon" may be shown, hence 1.
 */
const products = [{ choices: [{ name: null }, { name: 'Bacon' }] }];
const city = (name: string | null) => listedStore({ city: name, state: 'OH' } as ListedStore);

it.each<[odd: string, shown: () => number, all: number]>([
  ['menu: hours as numbers', () => inHours({ startTime: 10, endTime: 14 }), 2],
  ['menu: hours in words', () => inHours({ startTime: '10am', endTime: '2:00 PM' }), 2],
  ['menu: days in one word', () => inHours({ day: 'Mon-Fri' }), 2],
  ['menu: stores as numbers', () => inHours({ storeIds: [101] }), 2],
  [
    'menu: a window without an end',
    () => sold({ availability: { times: [{ from: { day: 'Monday', time: '10:00' } }] } }),
    2,
  ],
  ['menu: a group without options', () => new OptionGroup({ options: null }).options.length, 0],
  ['menu: a notice without pictures', () => new Disclaimer({ images: null }).images.length, 0],
  ['store: no city', () => groupStores([city('Dayton'), city(null)], ['OH'], 'CA')['OH'].length, 2],
  ['bag: a choice without a name', () => shownChoices(new Basket({ products }).products[0]).length, 1],
  ['order: the same', () => shownChoices(new Order({ products }).products![0]).length, 1],
  [
    'card: no details',
    () => [new ParPaymentCard({ card_details: null })].filter((card) => !card.isExpired()).length,
    1,
  ],
])('costs itself, not its neighbours: %s', (_odd, shown, all) => expect(shown()).toBe(all));
