/*
 * Checks how menus, products, options and option groups are built from raw records, and when their
 * products can be ordered. Several tests run the same expectations on a model and on a copy made
 * from it, since a copy goes through the same constructor with values that are already converted.
 * Others compare the source before and after, because building a model must not change it.
 * Settings are shared by the whole module, so each test sets what it needs and the hook below
 * clears it.
 */
import { settingsStore } from '../../settings/settings-store';
import { Basket } from '../basket/basket';
import { Menu } from './menu';
import { OptionGroup } from './option-group';
import { Product } from './product';
import { ProductOption } from './product-option';
import { Restaurant } from '../stores/restaurant';

const restaurant = { id: 1001, extref: 'T1', utcoffset: -5 };
/** 14 January 2024 is a Sunday. */
const wantedAt = (date: number, time: string) =>
  new Basket({ vendorid: 1001, restaurant: new Restaurant(restaurant), timewanted: `202401${date} ${time}` });

/**
 * A setting that a test changes belongs in this list, or it stays set for the tests after it.
 */
const keys = ['filterCategory', 'productImageId', 'productMobileImageId', 'emptyProductImage', 'loggerLevels'] as const;
afterEach(() => {
  vi.restoreAllMocks();
  for (const key of keys) delete settingsStore[key];
});

describe('a menu', () => {
  // A function, so that each call gives a fresh record that no earlier test or model has touched.
  const source = () => ({
    id: 1001,
    imagepath: '/media/',
    restaurant,
    categories: [
      {
        id: 1,
        name: 'Kid’s Menu & More ',
        products: [{ id: 11, name: 'Burger', category_id: 1, chainproductid: 7011 }],
      },
      { id: 2, name: 'Kid’s Menu & More ', products: [] },
      { id: 3 },
      { id: 4, name: 'Staff', metadata: [{ key: 'display', value: 'internal' }] },
      { name: 'Drinks', metadata: {}, subCategories: [{ name: 'Cold', products: [{ id: 12 }] }, { name: 'Cold' }] },
    ],
    singleusecategories: [
      { id: 5, name: 'Helping Hands', metadata: [{ key: 'type', value: 'donations' }], products: [{ id: 46 }] },
    ],
  });

  it('has one category of each name, sub-categories as they come and single-use ones hidden at the end', () => {
    // Drops "Staff", whose metadata has this value under "display".
    settingsStore.filterCategory = 'internal';
    const given = source();
    const before = JSON.stringify(given);
    const menu = new Menu(given);
    // The copy starts with "Helping Hands" among its categories and the single-use list as well,
    // and still must show it once.
    const copy = new Menu(menu);
    for (const each of [menu, copy]) {
      // Six records leave three: the second "Kid’s Menu & More" joins the first, the one without a
      // name goes, and "Staff" is filtered out.
      expect(each.categories.map(({ slug }) => slug)).toEqual(['kids-menu-more', 'drinks', 'helping-hands']);
      const [kids, drinks, helping] = each.categories;
      // Names are merged at the top level only, so both "Cold" sub-categories stay, and each must
      // point to the parent in its own menu.
      expect(drinks.categories.map(({ name, parent_category }) => [name, parent_category === drinks])).toEqual([
        ['Cold', true],
        ['Cold', true],
      ]);
      expect(helping.hiddenCategory()).toBe(true);
      expect(each.donationProducts().map(({ id }) => id)).toEqual([46]);
      // A copy's products have to lead to the copy, not back to the menu it was made from.
      expect(kids.products[0].category?.menu === each).toBe(true);
      expect(kids.products[0].getProductUrl(true)).toEqual(['/menu', 'kids-menu-more', 'burger']);
      expect(each.restaurant).toBeInstanceOf(Restaurant);
    }
    expect(JSON.stringify(given)).toBe(before);
    // Without regular categories the constructor skips the single-use ones too.
    expect(new Menu({ singleusecategories: source().singleusecategories }).categories).toEqual([]);
  });

  it('never gives a category an id that another one has', () => {
    // The expected id belongs to the draw of 0.5, so the draws of 0 before it must not settle the
    // matter. The id 100,000 sits on a nested category, which is why ids are gathered at every
    // depth.
    vi.spyOn(Math, 'random').mockReturnValueOnce(0).mockReturnValueOnce(0).mockReturnValue(0.5);
    const menu = new Menu({
      categories: [{ name: 'New' }, { id: 1, name: 'Old', subCategories: [{ id: 100_000, name: 'Deep' }] }],
    });
    expect(menu.categories[0].id).toBe(145_000);
  });

  it('becomes part of its store, and finds the pictures of its products', () => {
    settingsStore.emptyProductImage = '/blank.png';
    const { menu } = new Restaurant({ ...restaurant, menu: source() });
    // Store and menu refer to each other, and both ways must lead to the same object.
    expect(menu?.restaurant?.menu === menu).toBe(true);
    const images = [{ groupname: 'mobile-webapp-menu', filename: 'burger.webp' }];
    // The menu's path and the file name are simply joined: "/media/" and "burger.webp".
    expect(new Product({ images }).getProductImage(menu!)).toBe('/media/burger.webp');
    // Neither the burger nor its category has an image here, so the picture from the settings
    // steps in.
    expect(menu!.getProductById(11)!.getProductImage(menu!)).toBe('/blank.png');
  });
});

it('fills in what the API leaves out of a product, and reads its metadata', () => {
  settingsStore.productImageId = 'large';
  // The text "not JSON" below makes the reader log an error, which is expected here.
  settingsStore.loggerLevels = [];
  const metadata = [
    { key: 'product-add', value: '[{"chainproductid":7031,"quantity":2,"choices":[{"chainchoiceid":9952}]}]' },
    {
      key: 'availability-1',
      value:
        '[{\\"day\\":\\"mon, 3,weekends\\",\\"startTime\\":\\"open\\",\\"endTime\\":\\"11:00\\",\\"storeIds\\":\\"T1,T2\\"}]',
    },
    { key: 'availability-2', value: 'not JSON' },
    { key: 'product-type', value: 'exclusive' },
    { key: 'exclusive-description', value: 'Baked to order.' },
  ];
  const images = [{ groupname: 'large', filename: 'cake.webp' }];
  // Null and text stand for what the API may send: null calories become 0 with a flag, a null
  // maximum becomes 100, and "12" becomes the number 12.
  const product = new Product({
    basecalories: null,
    maximumquantity: null,
    maximumbasketquantity: '12',
    images,
    metadata,
  });
  // The copy sees 0 calories instead of null, so its flag can only come from the first product.
  for (const each of [product, new Product(product)]) {
    expect(each).toMatchObject({ basecalories: 0, nocaloriesprovided: true, minimumquantity: 1, maximumquantity: 100 });
    expect(each).toMatchObject({
      imagefilename: 'cake.webp',
      isExclusive: true,
      exclusiveInfo: { description: 'Baked to order.' },
    });
    expect(each.productAddRules).toMatchObject([{ chainproductid: 7031, choices: [{ chainchoiceid: 9952 }] }]);
    // The day list mixes a short name, a number and a group: 3 becomes Wednesday, "weekends" stays
    // as it is, and "open" becomes 00:00. The unreadable second entry leaves no trace.
    expect(each.metaAvailability).toMatchObject([
      { day: ['Monday', 'Wednesday', 'weekends'], startTime: '00:00', endTime: '11:00', storeIds: ['T1', 'T2'] },
    ]);
    // The limit for the bag goes before the product's own maximum of 100.
    expect(each.getMaximumQuantity()).toBe(12);
  }
});

it('lets a product’s own word on adding at once go before its category’s', () => {
  const entry = (value: string) => [{ key: 'auto-add', value }];
  // The first product has no entry and takes the category's "true"; the second one's "false" wins
  // over it.
  const [category] = new Menu({
    categories: [{ name: 'Desserts', metadata: entry('true'), products: [{}, { metadata: entry('false') }] }],
  }).categories;
  expect(category.products.map((product) => product.canAutoApply())).toEqual([true, false]);
});

describe('when a product can be ordered', () => {
  // Two sources of windows: daily ranges as JSON text in the metadata, and the ordering service's
  // own spans from one weekday and time to another.
  const ranged = (range: object) => ({ metadata: [{ key: 'availability', value: JSON.stringify([range]) }] });
  const timed = (from: [string, string], to: [string, string]) => ({
    availability: { times: [{ from: { day: from[0], time: from[1] }, to: { day: to[0], time: to[1] } }] },
  });
  const lunch = ranged({ day: 'weekdays', startTime: '11:00', endTime: '14:00' });
  const night = ranged({ day: 'everyday', startTime: '22:00', endTime: '02:00' });
  // A window past midnight belongs to the day it starts on: 01:00 on Saturday the 20th still
  // counts as Friday's, 01:00 on Friday the 19th would be Thursday's.
  const friday = ranged({ day: 'Fri', startTime: '22:00', endTime: '02:00' });
  // Runs over the end of the week, as Sunday comes first in it.
  const saturday = timed(['Saturday', '22:00'], ['Sunday', '02:00']);
  // Equal ends mean the full day for a product but a single minute for an option.
  const wholeDay = timed(['Monday', '00:00'], ['Monday', '00:00']);

  // Each row holds a title, the product's fields, the day of January 2024, the time and the
  // expected answer.
  it.each([
    ['to the minute', lunch, 16, '14:00', true],
    ['after the window', lunch, 16, '14:01', false],
    ['on another day', lunch, 20, '12:00', false],
    ['before midnight', night, 16, '23:00', true],
    ['after midnight', night, 17, '01:00', true],
    ['at noon', night, 17, '12:00', false],
    ['the night after its day', friday, 20, '01:00', true],
    ['the night before its day', friday, 19, '01:00', false],
    ['at all times', ranged({ startTime: 'open', endTime: 'close' }), 17, '23:59', true],
    ['at another store only', ranged({ storeIds: 'T2' }), 17, '12:00', false],
    ['a Saturday night in the new week', saturday, 14, '01:00', true],
    ['a Sunday night', saturday, 15, '01:00', false],
    ['the whole week', timed(['Sunday', '00:00'], ['Saturday', '24:00']), 17, '05:00', true],
    ['a whole day', wholeDay, 15, '12:00', true],
    ['without any window', {}, 17, '12:00', true],
  ])('%s', (_case, record, date, time, available) => {
    // Built inside a menu with a restaurant, because a range limited to certain stores is checked
    // against the restaurant's "extref", here T1.
    const [category] = new Menu({ restaurant, categories: [{ name: 'All', products: [record] }] }).categories;
    expect(category.products[0].isAvailable(wantedAt(date, time))).toBe(available);
  });

  it('differs for an option whose window ends when it starts', () => {
    const option = new ProductOption(wholeDay);
    expect(['00:00', '00:01'].map((time) => option.isAvailable(wantedAt(15, time)))).toEqual([true, false]);
  });

  it('is up to the other store before a move', () => {
    // At the other store the first dish is free of windows, the second is for lunch only, the
    // third is sold out, and the fourth doesn't exist.
    const products = [
      { chainproductid: 1 },
      { chainproductid: 2, ...lunch },
      { chainproductid: 3, availability: { isdisabled: true } },
    ];
    const there = new Restaurant({ id: 1002, utcoffset: -8, menu: { categories: [{ name: 'All', products }] } });
    // These have no windows of their own, so a "false" below can only come from the other store.
    // The wanted 20:00 misses lunch even if the three hours between the stores turn it into 17:00.
    const own = [1, 2, 3, 4].map((chainproductid) => new Product({ chainproductid }));
    const basket = new Basket({
      ...wantedAt(16, '20:00'),
      products: own.map((categoryProduct) => ({ categoryProduct })),
    });
    expect(own.map((product) => product.isAvailable(basket, there))).toEqual([true, false, false, false]);
  });
});

it('shows an upcharge that hides in a nested group on the option itself, once', () => {
  const upcharge = {
    description: 'Upcharge:',
    metadata: [{ key: 'display', value: 'hidden' }],
    options: [{ name: 'Gluten free', cost: 1.5 }],
  };
  const source = {
    description: 'Bun: yours',
    supportschoicequantities: true,
    minselects: '1',
    options: [{ cost: 0, modifiers: [upcharge] }],
  };
  const group = new OptionGroup(source);
  // In the copy the option already costs 1.5 and the hidden one 0; moving the price again would
  // lose it.
  for (const each of [group, new OptionGroup(group)]) {
    expect(each).toMatchObject({ description: 'Bun yours', supportschoicequantities: 1, minselects: 1 });
    expect(each.options[0]).toMatchObject({ cost: 1.5, modifiers: [{ options: [{ cost: 0 }] }] });
  }
  // The hidden price is set to 0 on the model only, never on the record that came in.
  expect(upcharge.options[0].cost).toBe(1.5);
});
