/*
 * Checks the rules by which a menu is filtered, searched, labelled and described, by calling plain
 * functions on models built here, without rendering a component. One small menu, with a nested
 * branch and a flat one, serves the ordering, search and search-engine tests, so a function that
 * altered it would upset later expectations. The settings store is the other shared state: the
 * last test sets one entry there and removes it again.
 */
import { Basket } from '../core/models/basket/basket';
import { Menu } from '../core/models/menu/menu';
import { Product } from '../core/models/menu/product';
import { Restaurant } from '../core/models/stores/restaurant';
import { settingsStore } from '../core/settings/settings-store';
import {
  categoriesWithProducts,
  orderableCategories,
  orderableProducts,
  stageColor,
} from '../core/models/menu/listed-categories';
import { leaveAddress } from '../core/models/stores/leave-address';
import { getDefaultMenuSeoSchema, getDefaultSchemaLocationHours } from './menu-schema';
import { addressOf, handoffOf } from './order-strip/order-place';
import type { ContentModalPopup } from './pop-ups/content-modal-popup';
import { getPreferredPopupByUserType } from './pop-ups/menu-popups';
import { groupByCategory, productsWith } from './product-search';
import { getProductAriaLabel } from '../product/tile/tile-label';

/**
 * Counts up across the whole file, so no two products share an id: Classic Burger gets 1 and
 * Lemonade 5. Categories number themselves separately, and the two ranges overlap.
 */
let id = 0;
const product = (name: string, more = {}) => ({ id: ++id, name, ...more });
/**
 * Gives undefined for a null list instead of throwing, so a missing list shows up as a failed
 * comparison.
 */
const names = (list: { name?: string | null }[] | null) => list?.map(({ name }) => name);

const menu = new Menu({
  id: 7,
  imagepath: '/media/',
  categories: [
    {
      id: 1,
      name: 'Hot',
      categories: [
        { id: 2, name: 'Burgers', products: [product('Classic Burger'), product('Garden Burger')] },
        { id: 3, name: 'Soups', products: [product('Chili', { unavailablehandoffmodes: ['delivery'] })] },
      ],
    },
    {
      id: 4,
      name: 'Cold',
      products: [
        product('Shake', { unavailablehandoffmodes: ['delivery'], description: 'Thick and cold' }),
        product('Lemonade', { metadata: [{ key: 'ordering-tag-1', value: 'Fresh citrus' }] }),
      ],
    },
  ],
});

describe('the orderable menu', () => {
  const orderable = (mode: string) =>
    orderableCategories(menu.categories, (products) => orderableProducts(products, mode));

  it('shows what categories hold that only group others', () => {
    expect(names(categoriesWithProducts(menu.categories))).toEqual(['Burgers', 'Soups', 'Cold']);
  });

  it('leaves out what the handoff mode rules out, and categories that are empty then; the menu itself stays whole', () => {
    // Chili is all that Soups holds, so ruling it out for delivery empties the category and drops
    // it. Cold loses Shake but stays, because Lemonade has no excluded modes.
    const delivered = orderable('delivery');
    expect(delivered.map((category) => [category.name, names(category.products)])).toEqual([
      ['Burgers', ['Classic Burger', 'Garden Burger']],
      ['Cold', ['Lemonade']],
    ]);
    // Runs after the delivery filter on the same menu: Soups could not come back here if that
    // filter had removed Chili from the menu itself.
    expect(names(orderable('pickup'))).toEqual(['Burgers', 'Soups', 'Cold']);
    expect(stageColor(delivered[1], menu)).toBe('var(--stage-pickle)'); // the colour doesn't move up
  });
});

it('searches names, descriptions and tags word by word', () => {
  // Results follow the order of the menu, not of the words typed, since the categories are
  // searched one after another.
  const search = (term: string) => menu.categories.flatMap((category) => productsWith(term, category, 'ordering-tag'));
  const found = (term: string) => names(search(term));
  expect(found('burger')).toEqual(['Classic Burger', 'Garden Burger']);
  // One matching word is enough: "chili" is in a name, "thick" in the description of Shake. The
  // space at the end must not count as an empty word, which every text would contain.
  expect(found('thick chili ')).toEqual(['Chili', 'Shake']);
  expect(found('CITRUS')).toEqual(['Lemonade']);
  expect(found(' ')).toEqual([]);
  // The search gives a flat list of three products; grouping splits it again by the category that
  // directly holds them, so Burgers appears and not its parent Hot.
  expect(groupByCategory(search('lemonade burger')).map(names)).toEqual([
    ['Classic Burger', 'Garden Burger'],
    ['Lemonade'],
  ]);
});

describe('the strip above a menu', () => {
  const store = new Restaurant({ streetaddress: '482 Alder Street', city: 'Dayton', state: 'OH', zip: '45402' });
  const deliveryaddress = { streetaddress: '12 Juniper Lane', city: 'Linden Grove', zipcode: '43091' };

  // Each row holds the mode, which also names the test, then the expected label and address.
  // Curbside shares the label of pickup, drive-through expects no address, and only dispatch
  // expects the guest's own. A non-breaking space keeps state and zip together.
  it.each([
    ['pickup', 'Carry-Out', '482 Alder Street, Dayton, OH\u00a045402'],
    ['curbside', 'Carry-Out', '482 Alder Street, Dayton, OH\u00a045402'],
    ['drivethru', 'Drive-Thru', ''],
    ['dinein', 'Dine-In', '482 Alder Street, Dayton, OH\u00a045402'],
    ['dispatch', 'Delivery', '12 Juniper Lane, Linden Grove, 43091'],
  ])('%s', (deliverymode, label, address) => {
    // The delivery address is in the basket for all modes, so the other rows also prove that it is
    // ignored there.
    const basket = new Basket({ deliverymode, deliveryaddress });
    expect([handoffOf(basket).label, addressOf(basket, store)]).toEqual([label, address]);
  });
});

it('names a tile for screen readers', () => {
  const chiliDog = new Product({ name: 'Chili Dog', basecalories: 450, maxcalories: 900, cost: 5.49 });
  expect(getProductAriaLabel(chiliDog, false, '$')).toBe('Order Chili Dog CAL 450 - 900 now for $5.49');
  // Without a currency sign the price is left out, though the product has a cost.
  expect(getProductAriaLabel(chiliDog, false)).toBe('Order Chili Dog CAL 450 - 900 now');
  // Missing calories read as 0, and a cost of 0 drops the price even when a sign is given.
  expect(getProductAriaLabel(new Product({ name: 'Crackers', cost: 0 }), false, '$')).toBe('Order Crackers CAL 0 now');
  expect(getProductAriaLabel(chiliDog, true, '$')).toBe('Chili Dog is Currently Unavailable.');
});

it('chooses the promotion for signed-in guests, for others, or for everybody', () => {
  // The popups carry nothing but a user type, so the choice has to rest on that field; the result
  // is undefined when none fits.
  const choose = (types: (string | undefined)[], signedIn: boolean) =>
    getPreferredPopupByUserType(
      types.map((userType) => ({ userType }) as ContentModalPopup),
      signedIn,
    )?.userType;
  // The entry for everybody stands before the one for guests who aren't signed in, so taking the
  // first that fits would fail the second half of the next expectation.
  const types = ['authenticated', ' ALL ', 'non-authenticated'];
  expect([choose(types, true), choose(types, false)]).toEqual(['authenticated', 'non-authenticated']);
  // Matches in spite of the spaces and capitals, and comes back as it was written.
  expect(choose(['authenticated', ' ALL '], false)).toBe(' ALL ');
  expect(choose(['authenticated'], false)).toBeUndefined();
});

it('leaves the app only for web pages', () => {
  const leave = (redirect: unknown) => leaveAddress(new Restaurant({ quorva: { redirect } }));
  expect(leave('https://orders.example/store')).toBe('https://orders.example/store');
  // None of these is a full web address: other schemes, a path without a host, and values that
  // aren't strings all give null.
  for (const address of ['javascript:alert(1)', 'data:text/html,x', '/menu', 7, null])
    expect(leave(address)).toBeNull();
});

describe('the description for search engines', () => {
  // All days carry the same date, so only the weekday name can tell them apart.
  const day = (weekday: string, start: string, end: string) => ({
    weekday,
    start: `20250302 ${start}`,
    end: `20250302 ${end}`,
  });
  const store = new Restaurant({
    utcoffset: -5,
    calendars: [
      {
        type: 'business',
        ranges: [
          day('Sun', '00:00', '00:00'),
          day('Mon', '11:00', '21:00'),
          day('Tue', '11:00', '22:00'),
          day('Wed', '11:00', '21:00'),
          day('Sat', '00:00', '00:00'),
        ],
      },
    ],
  });

  it('gathers days with the same hours', () => {
    // Saturday and Sunday start and end at the same time, so they appear without hours. Wednesday
    // joins Monday, whose hours it shares, ahead of Tuesday. Thursday and Friday have no range and
    // are missing.
    expect(getDefaultSchemaLocationHours(store)).toEqual(['Su,Sa', 'Mo,We 11:00-21:00', 'Tu 11:00-22:00']);
    expect(getDefaultSchemaLocationHours(new Restaurant({}))).toEqual([]);
  });

  it('stands only where the settings ask for it', () => {
    expect(getDefaultMenuSeoSchema(store, menu)).toBeNull();
    settingsStore.menuSchema = { priceRange: '$' };
    const schema = getDefaultMenuSeoSchema(store, menu) as any;
    // Removed before the expectations run, so that a failing one doesn't leave the setting behind
    // for other tests.
    delete settingsStore.menuSchema;
    expect(schema).toMatchObject({ '@type': 'Restaurant', priceRange: '$' });
    // The first section is Hot, which has no products of its own; its two subcategories must
    // appear nested inside it.
    expect(names(schema.hasMenu.hasMenuSection[0].hasMenuSection)).toEqual(['Burgers', 'Soups']);
  });
});
