/*
 * Holds the restaurant menu and the catering menu as compact tables that are expanded once, on
 * import. `product` turns a row of arguments into a seed and parses its calories; `category`
 * gathers such seeds under a heading. The codes in `groups` lead to the table in option-groups.ts,
 * while product numbers tie the menus to the cross-sells, to the bag rewards and to what each
 * store lacks or has sold out. Both menus are shared values, so a change made to one at run time
 * is seen by every importer.
 */
import type { Product } from '../records.ts';

/**
 * A product as the tables state it. What has no column of its own goes into `meta` as loose data
 * or into `set` as typed fields of the product record.
 */
export interface ProductSeed {
  /**
   * The key by which other seeds refer to a product, so it must stay unique over both menus: the
   * restaurant uses 1 to 46, catering 61 to 67. Renumbering means changing `CROSS_SELLS`, the
   * `product` of a bag reward and the `lacks` and `soldOut` lists of the stores as well.
   */
  number: number;
  /**
   * Not a key: "Side Salad" is both 26 among the salads and 30 among the sides.
   */
  name: string;
  description: string;
  /**
   * A decimal amount such as 6.49, not a count of cents. Zero is a valid price, used for the
   * crackers and both cutlery choices.
   */
  price: number;
  /**
   * Null means that no figure is known, while 0 is a real count, as for the iced green tea. A
   * single figure leaves the second place null.
   */
  calories: [base: number | null, max: number | null];
  /**
   * Codes separated by spaces, or an empty text for a product without options. Plain codes are
   * keys of `GROUPS`. Codes with brackets are not in that table but carry an argument: ITM(8) in
   * product 15 points to product 8, and ENT(Grilled Chicken) names a dish. Such a name may hold a
   * space itself, so cutting the text at each space would break it in two.
   */
  groups: string;
  /**
   * True for all products but number 39; `product` decides it, and no row can state it.
   */
  picture: boolean;
  /**
   * Values are texts or nested data. Flags are written as the text 'true' or 'false', and since
   * 'false' is a text that is not empty, a plain truth test would take it for true.
   */
  meta: Record<string, unknown>;
  /**
   * Fields of the product record for this one product, such as the quantity limits of the bottled
   * water or the opening times of the cobbler. Unlike `meta`, the compiler checks them against
   * `Product`.
   */
  set: Partial<Product>;
}

export interface CategorySeed {
  name: string;
  description: string;
  /**
   * Either `true` or absent. `category` has no argument for it, so Helping Hands spreads the
   * result of `category` and adds the flag to it.
   */
  single?: true;
  /**
   * Belongs to the category as a whole, as with the hours from 10:30 to 21:00 on Kids Combos.
   * Nothing here copies it into the products.
   */
  meta: Record<string, unknown>;
  products: ProductSeed[];
}

/** `calories` is "540-980" for a range, one number without a maximum, "" where none are known. */
function product(
  number: number,
  name: string,
  price: number,
  calories: string,
  groups: string,
  description: string,
  meta: Record<string, unknown> = {},
  set: Partial<Product> = {},
): ProductSeed {
  // "540-980" gives 540 and 980, "690" gives one value, and "" splits into one empty text, which
  // becomes null. The test is made on the text and not on the number, so "0" yields 0 and "0-290"
  // keeps its lower end.
  const [base, max] = calories.split('-').map((text) => (text ? Number(text) : null));
  // With a single figure `max` is undefined, and `?? null` turns that into the null which the type
  // asks for. A maximum of 0 would survive, which `||` would not allow.
  return { number, name, description, price, calories: [base, max ?? null], groups, picture: number !== 39, meta, set };
}

/**
 * The metadata comes after the products so that most calls can leave it out. A call without it
 * gets an empty object of its own.
 */
const category = (
  name: string,
  description: string,
  products: ProductSeed[],
  meta: Record<string, unknown> = {},
): CategorySeed => ({ name, description, products, meta });

/**
 * One range for each day, opening and closing on that same day, rather than one stretch from
 * Friday to Sunday that would include the nights. Used as the `times` of the Peach Cobbler.
 */
const WEEKEND = ['Friday', 'Saturday', 'Sunday'].map((day) => ({
  from: { day, time: '11:00' },
  to: { day, time: '21:00' },
}));
/**
 * Meant for the `set` argument of `product`, the last one, which is why product 3 passes an empty
 * `meta` before it.
 */
const HIGH_SODIUM = { menuitemlabels: [{ code: 'NYCHighSodium', name: 'High sodium' }] };

// prettier-ignore
export const RESTAURANT_MENU: CategorySeed[] = [
  category('Burgers', 'Smashed to order on a hot griddle.', [
    product(1, 'Classic Burger', 6.49, '540-980', 'BUN TOP PAT ADD RTE', 'A griddled beef patty with lettuce, tomato, onion and pickles on a toasted brioche bun.', { 'pdp-layout': 'product_image_right', 'pdp-form': 'default', featured: 'true', 'ordering-tag-1': 'beef classic lunch' }),
    product(2, 'Double Burger', 8.29, '760-1240', 'BUN TOP PAT ADD', 'Two beef patties, stacked high with fresh toppings.', { display: 'featured', 'is-specials': 'true' }),
    product(3, 'Bacon Cheddar Burger', 8.99, '880-1310', 'BUN TOP ADD', 'Crisp bacon and sharp cheddar over a beef patty.', {}, HIGH_SODIUM),
    product(4, 'Mushroom Swiss Burger', 8.79, '820-1200', 'BUN TOP ADD', 'Browned mushrooms under melted Swiss cheese.'),
    product(5, 'Garden Burger', 7.99, '430-610', 'BUN TOP ADD', 'A patty of beans, oats and garden vegetables.', { 'nutritional-icon-1': 'vegetarian', 'nutritional-icon-2': 'vegan' }),
    product(6, 'Smokehouse Burger', 9.49, '940-1380', 'BUN TOP ADD', 'Smoked cheese, crisp onions and barbecue sauce.'),
    product(7, 'Build-Your-Own Burger', 5.99, '380-1400', 'BUN TOP PAT ADD SAU', 'Start with a patty and make it yours.', { 'pdp-form': 'accordion' }),
  ], { layout: 'show-products' }),
  category('Sandwiches & More', 'Hand-held favorites, made when you order.', [
    product(8, 'Crispy Chicken Sandwich', 7.29, '610-900', 'BUN TOP ADD SAU', 'Buttermilk chicken, fried until it crackles.'),
    product(9, 'Grilled Chicken Sandwich', 7.49, '470-720', 'BUN TOP ADD SAU', 'Marinated chicken breast from the grill.'),
    product(10, 'Turkey Club', 7.99, '640-830', 'BUN TOP SAU', 'Roast turkey, bacon, lettuce and tomato in three layers.'),
    product(11, 'Patty Melt', 7.79, '730-960', 'TOP SAU', 'A beef patty with soft onions and cheese on griddled rye.'),
    product(12, 'Cod Fillet Sandwich', 7.59, '560-790', 'BUN TOP SAU', 'Crumbed cod with a squeeze of lemon.'),
    product(13, 'Chicken Strips', 8.49, '690', 'DIP', 'Five strips of chicken with three dips.'),
    product(14, 'Garden Flatbread', 8.99, '610-940', 'PZB PZT', 'Thin flatbread, baked with vegetables of your choice.', { 'pdp-form': 'pizza_builder' }),
  ]),
  category('Combo Meals', 'A main, a side and a drink.', [
    product(15, 'Crispy Chicken Sandwich Combo', 10.79, '970-1600', 'ITM(8) SID DRK SAU', 'Our Crispy Chicken Sandwich with a side and a drink.'),
    product(16, 'Grilled Chicken Sandwich Combo', 10.99, '830-1420', 'ITM(9) SID DRK SAU', 'Our Grilled Chicken Sandwich with a side and a drink.'),
    product(17, 'Turkey Club Combo', 11.49, '1000-1530', 'ITM(10) SID DRK SAU', 'Our Turkey Club with a side and a drink.'),
    product(18, 'Patty Melt Combo', 11.29, '1090-1660', 'ITM(11) SID DRK SAU', 'Our Patty Melt with a side and a drink.'),
    product(19, 'Two-Side Dinner', 11.49, '620-1100', 'ENT(Grilled Chicken) HWH', 'Grilled chicken with two sides, or twice the same.'),
    product(20, 'Strips Dinner', 11.99, '900-1300', 'ENT(Chicken Strips) DIP HSD', 'Chicken strips with dips and two sides.'),
  ]),
  category('Kids Combos', 'Smaller plates for smaller guests.', [
    product(21, 'Kids Burger Combo', 5.99, '520-900', 'ITK SID DRK', 'A little burger with a side and a drink.'),
    product(22, 'Kids Strips Combo', 6.29, '480-820', 'ENT(Kids Strips) SID DRK', 'Two chicken strips with a side and a drink.'),
    product(23, 'Kids Grilled Cheese Combo', 5.49, '460-800', 'ENT(Grilled Cheese) SID DRK', 'Melted cheese on toast with a side and a drink.'),
  ], { availability: [{ day: 'everyday', startTime: '10:30', endTime: '21:00' }] }),
  category('Salads & Bowls', 'Fresh, crisp and filling.', [
    product(24, 'Garden Salad', 6.49, '210-480', 'TP3 DRS', 'Mixed leaves with up to three toppings.', { 'nutritional-icon-1': 'gluten-free' }),
    product(25, 'Chicken Cobb Salad', 9.29, '520-790', 'TP3 DRS', 'Grilled chicken, egg and bacon over mixed leaves.'),
    product(26, 'Side Salad', 3.49, '120-230', 'DRS', 'A small bowl of leaves, tomato and cucumber.'),
    product(27, 'Chili Bowl', 5.49, '380', '', 'Slow-cooked beef chili, with crackers on the side.', { 'product-add': [{ chainproductid: 7031, quantity: 2, choices: [{ chainchoiceid: 9952, quantity: 1 }] }] }),
  ]),
  category('Sides', 'Good next to anything.', [
    product(28, 'French Fries', 2.79, '360-640', 'SIZ', 'Cut thin, fried twice, salted once.'),
    product(29, 'Onion Rings', 3.49, '410-700', 'SIZ', 'Thick rings in a crisp batter.'),
    product(30, 'Side Salad', 3.49, '120-230', 'DRS', 'A small bowl of leaves, tomato and cucumber.'),
    product(31, 'Oyster Crackers', 0, '60', 'CRK', 'A handful of crackers for your bowl.', { 'auto-add': 'true' }),
    product(32, 'Mashed Potatoes', 2.99, '240', '', 'With butter and a little pepper.'),
    product(33, 'Green Beans', 2.79, '70', '', 'Steamed and tossed with garlic.'),
  ]),
  category('Drinks', 'Cold, hot and in between.', [
    product(34, 'Fountain Soda', 2.29, '0-290', 'SIZ', 'Your choice from the fountain.'),
    product(35, 'Lemonade', 2.49, '160-310', 'SIZ', 'Pressed lemons, cane sugar, lots of ice.', { unavailablehandoffmode: 'dispatch' }),
    product(36, 'Iced green tea', 2.5, '0', '', 'Brewed every morning, never sweetened.'),
    product(37, 'House Coffee', 2.19, '5', 'RST', 'A medium roast, ground when you order.', {
      'pdp-layout': 'product_image_left',
      'featured-button-data': [{ key: 'new', value: 'New' }],
      'roast-data': [{ key: 'medium', value: 'Medium Roast' }],
      'flavor-preference-data': [{ key: 'nutty', value: 'Nutty' }],
    }),
    product(38, 'Orange Juice', 2.79, '140', '', 'Squeezed for breakfast, gone by lunch.', { 'availability-1': [{ day: 'weekdays', startTime: 'open', endTime: '11:00', storeIds: [] }] }),
    product(39, 'Bottled Water', 1.79, '0', '', 'Still water, half a liter.', {}, { minimumquantity: 2, maximumquantity: 24, maximumbasketquantity: 12 }),
  ]),
  category('Desserts', 'There is always room.', [
    product(40, 'Fudge Brownie', 2.99, '420', 'PAR', 'Dark, dense and still a little warm.', { 'pdp-form': 'images_grid' }),
    product(41, 'Peach Cobbler', 4.49, '480', '', 'Baked peaches under a buttery crust, for the weekend.', { 'pdp-layout': 'product_image_top', 'seasonal-icon': 'peach' }, { availability: { always: false, now: false, isdisabled: false, times: WEEKEND } }),
    product(42, 'Vanilla Shake', 4.29, '620-900', 'MIX', 'Hand-spun vanilla ice cream with two mix-ins.', { 'pdp-form': 'modal_default', 'auto-add': 'false' }, { unavailablehandoffmodes: ['delivery', 'dispatch'] }),
    product(43, 'Celebration Cake', 24.99, '3900', '', 'A whole layer cake for ten.', { 'product-type': 'exclusive', 'exclusive-description': 'Baked to order.', 'exclusive-order-time-info': 'Needs one day.' }),
  ], { 'auto-add': 'true' }),
  category('Would You Like Cutlery?', 'We only pack it when you ask.', [
    product(44, 'Cutlery Pack', 0, '0', '', 'Yes, please add forks, knives and napkins'),
    product(45, 'No Cutlery', 0, '', '', '', { type: 'unknown' }),
  ], { type: 'serviceware', display: 'hidden' }),
  {
    ...category('Helping Hands', 'Every cent goes to the food banks in our towns.', [
      product(46, 'Round-Up Gift', 1, '', '', 'Give a dollar to your local food bank.'),
    ], { type: 'donations' }),
    single: true,
  },
];

/**
 * Raises the limit to 30 for each product of the catering menu. All seven refer to this same
 * object, so altering it through one of them would alter the others; copy it before adding a field
 * for a single tray.
 */
const TRAY = { maximumquantity: 30 };

// prettier-ignore
export const CATERING_MENU: CategorySeed[] = [
  category('Party Trays', 'Everything for a hungry room.', [
    product(61, 'Burger Bar for Ten', 129, '720', '', 'Patties, buns and toppings for ten to build their own.', {}, TRAY),
    product(62, 'Sandwich Tray', 89, '325', '', 'Twelve half sandwiches, three kinds.', {}, TRAY),
    product(63, 'Chicken Strip Tray', 99, '460', 'DIP', 'Forty strips with dips.', {}, TRAY),
  ]),
  category('Sides for a Crowd', 'Large pans and bowls.', [
    product(64, 'Salad Bowl', 39, '90', '', 'Mixed leaves for ten, dressing on the side.', {}, TRAY),
    product(65, 'Fries Pan', 34, '360', '', 'A deep pan of fries for ten.', {}, TRAY),
  ]),
  category('Drinks & Dessert', 'To wash it down and to end on.', [
    product(66, 'Lemonade Gallon', 14, '190', '', 'One gallon with cups and ice.', {}, TRAY),
    product(67, 'Brownie Tray', 36, '420', '', 'Twenty-four fudge brownies.', {}, TRAY),
  ]),
];

/** Product numbers offered beside a filled bag, best first. */
export const CROSS_SELLS = [28, 34, 40, 26, 30, 42, 41];
