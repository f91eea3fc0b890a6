/** The option groups of the menu. Texts such as "UPC" or "ITM(8)" under `groups` name further groups of this table. */
export interface OptionSeed {
  /**
   * Unique at most within its group. Onion Rings, for example, cost 0.8 more in `SID` but 0.4 in
   * `TWO_SIDES`, so an option has to be found through its group and not by name alone.
   */
  name: string;
  /**
   * What the choice adds to the price, in the same decimal amounts as product prices. Left out
   * where the choice costs nothing extra.
   */
  cost?: number;
  /**
   * `option` fills in 0 when no figure is passed, so 0 does not tell a choice without calories
   * from one whose calories are not stated, such as the "Extra" amount.
   */
  calories?: number;
  /**
   * Selected from the start. Groups that allow one choice have at most one such option here, while
   * Toppings has four. Mandatory groups without any, such as `SID`, `DRK` and `MIX`, leave the
   * choice open.
   */
  chosen?: boolean;
  /**
   * Several codes are separated by spaces, as in 'CUP ICE'. Nesting can go on: the Kids Burger in
   * `ITK` opens `KIDSTOP`, whose options open `LVL`. No chain in the table returns to a group it
   * has passed, and it must stay so, since a loop would have no end for code that follows it. For
   * combos, `comboItem` cuts ' SAU' with its leading space: 'BUN TOP ADD SAU' becomes 'BUN TOP
   * ADD', which works because SAU follows another code.
   */
  groups?: string;
  /** Values that are not texts are handed out as JSON. */
  meta?: Record<string, unknown>;
}

/**
 * One question put to the guest, with its answers. `rule` is present in each group; `quantities`
 * is added where the same option can be taken more than once.
 */
export interface GroupSeed {
  /** Groups without a number take that of the option above them. */
  number?: number;
  /**
   * Not unique: `HWH` and `HSD` share one text, as do `DRM` and `DRS`. Tell groups apart by their
   * key or number.
   */
  description: string;
  /**
   * The three parts are independent. `BUN` is mandatory with a minimum of 0, and `LVL` has a
   * minimum of 1 without being mandatory. A maximum of 0 does not forbid choices: Toppings has it
   * with four options already chosen, and `DIP` has it beside a minimum of 1, where `quantities`
   * sets the real bounds.
   */
  rule: [min: number, max: number, mandatory: boolean];
  /** Least and most of one choice, least and most in all, step. */
  quantities?: [number, number, number, number, number];
  explanation?: string;
  /** The options (and the group, when a name stands here) have pictures. */
  pictures?: true | string;
  /**
   * Texts only, unlike the metadata of an option, so flags are written as 'true' and numbers as
   * '1'.
   */
  meta?: Record<string, string>;
  options: OptionSeed[];
}

/**
 * `more` is spread last and can therefore replace even the calories. Allowing any object in its
 * type lets a call pass just the extra fields, where `OptionSeed` alone would demand the name
 * again.
 */
const option = (name: string, calories = 0, more: OptionSeed | object = {}): OptionSeed => ({
  name,
  calories,
  ...more,
});

/**
 * Shared by `SAU`, where up to three are optional, and `DIP`, where three in all are required. A
 * new price or sauce here shows up in both groups.
 */
const SAUCES = [
  option('BBQ Sauce', 40),
  option('Ranch', 110),
  option('Honey Mustard', 90),
  option('Buffalo Sauce', 15, { cost: 0.35, meta: { 'flavor-preference-data': [{ key: 'spicy', value: 'Spicy' }] } }),
];
/**
 * `HWH` and `HSD` use this same list and the same quantities, and differ in their number and in
 * the `sides` entry of their metadata. With [1, 2, 2, 2, 1] the total must be two: two different
 * sides, or one side twice.
 */
const TWO_SIDES = [
  option('French Fries', 360),
  option('Mashed Potatoes', 240),
  option('Green Beans', 70),
  option('Onion Rings', 410, { cost: 0.4 }),
];
/**
 * Used by `DRS` for salads that are products, and by `DRM` for the side salad within a combo.
 * `DRM` has no number of its own, as it sits below that option.
 */
const DRESSINGS = [option('Ranch', 110), option('Vinaigrette', 80), option('No Dressing')];
/**
 * One object handed to each of the flatbread toppings in `PZT`, so treat it as read-only; a
 * topping that needs other values needs its own copy.
 */
const PIZZA_TOPPING = {
  'pizza-display': 'topping',
  'pizza-topping': 'true',
  'topping-quantity': 'normal',
  'pizza-side-option': 'whole',
};

/**
 * Stands outside the table because `KIDSTOP` is derived from it. That entry spreads this metadata
 * again and then replaces `layout`; setting `meta` to the new layout alone would drop 'target-l1'
 * and 'unselected'. Number and options stay the same for both, so an edit to a topping reaches the
 * kids' burger too.
 */
const TOPPINGS: GroupSeed = {
  number: 820,
  description: 'Toppings',
  rule: [0, 0, false],
  pictures: true,
  meta: { layout: 'internal-child-nest', 'target-l1': 'true', unselected: 'not-included' },
  options: [
    option('Lettuce', 5, { chosen: true, groups: 'LVL' }),
    option('Tomato', 5, { chosen: true, groups: 'LVL' }),
    option('Onion', 5, { chosen: true, groups: 'LVL', meta: { 'navigation-style': 'inline' } }),
    option('Pickles', 5, { chosen: true, groups: 'LVL' }),
    option('Ketchup', 20, { groups: 'LVL' }),
    option('Mayonnaise', 90, { groups: 'LVL' }),
    option('American Cheese', 70, { groups: 'LVL', meta: { 'ignore-parent-rule': 'unselected' } }),
  ],
};

/**
 * Keyed by the codes that products and options name, so renaming a key means changing those texts
 * too; the compiler does not check them. Group numbers are unique apart from 820, which `TOP` and
 * `KIDSTOP` share, and the builders below use 600 and 610. In `quantities`, [2, 6, 0, 6, 2] on
 * `PAR` lets one kind of cookie be taken 2, 4 or 6 times and none be taken at all, while [1, 3, 3,
 * 3, 1] on `DIP` asks for exactly three in all, of one sauce or several.
 */
export const GROUPS: Record<string, GroupSeed> = {
  BUN: {
    number: 810,
    description: 'Choose Your Bun',
    rule: [0, 1, true],
    pictures: true,
    meta: { 'group-top': 'true' },
    options: [
      option('Brioche Bun', 190, { chosen: true }),
      option('Wheat Bun', 170),
      option('Lettuce Wrap', 10),
      option('Gluten Free Bun', 180, { groups: 'UPC' }),
    ],
  },
  UPC: {
    description: 'Bun Upcharge',
    rule: [1, 1, true],
    meta: { display: 'hidden' },
    options: [option('Gluten Free Upcharge', 0, { chosen: true, cost: 1.5 })],
  },
  TOP: TOPPINGS,
  KIDSTOP: { ...TOPPINGS, meta: { ...TOPPINGS.meta, layout: 'deep-internal-child-nest' } },
  LVL: {
    description: 'Amount',
    rule: [1, 1, false],
    options: [option('Regular', 0, { chosen: true }), option('Extra', 0, { cost: 0.5 })],
  },
  PAT: {
    number: 830,
    description: 'Extra Patties',
    rule: [0, 0, false],
    quantities: [1, 3, 0, 3, 1],
    pictures: true,
    options: [option('Beef Patty', 230, { cost: 2 }), option('Chicken Patty', 190, { cost: 2.25 })],
  },
  ADD: {
    number: 840,
    description: 'Premium Add-Ons',
    rule: [0, 3, false],
    pictures: true,
    meta: { 'child-layout': 'render-children-expansion-panel', 'layout-division-line': '1' },
    options: [
      option('Bacon', 80, {
        cost: 1.5,
        meta: {
          premium: 'true',
          'modifier-alt-text': 'Crisp bacon',
          'nutritional-data': [{ name: 'Protein', value: '6 g' }],
          'allergen-data': [{ name: 'milk' }, { name: 'egg' }, { name: 'soy' }],
        },
      }),
      option('Avocado', 60, { cost: 1.25 }),
      option('Fried Egg', 90, { cost: 1, meta: { unavailablehandoffmode: 'dispatch' } }),
      option('Add Chili', 110, { cost: 1.25, meta: { description: 'Slow-cooked beef chili.' } }),
    ],
  },
  SAU: { number: 850, description: 'SAUCES ON THE SIDE', rule: [0, 3, false], pictures: true, options: SAUCES },
  DIP: {
    number: 860,
    description: 'Choose Your Dipping Sauces',
    rule: [1, 0, true],
    quantities: [1, 3, 3, 3, 1],
    pictures: true,
    meta: { distribute: 'auto' },
    options: SAUCES,
  },
  HWH: {
    number: 870,
    description: 'Pick Your Sides',
    rule: [1, 0, true],
    quantities: [1, 2, 2, 2, 1],
    pictures: true,
    meta: { sides: 'half-whole' },
    options: TWO_SIDES,
  },
  HSD: {
    number: 880,
    description: 'Pick Your Sides',
    rule: [1, 0, true],
    quantities: [1, 2, 2, 2, 1],
    pictures: true,
    meta: { sides: 'half-side' },
    options: TWO_SIDES,
  },
  SID: {
    number: 890,
    description: 'Choose Your Side',
    rule: [1, 1, true],
    pictures: 'French Fries',
    meta: { layout: 'render-children-modal', 'upgrades-available': 'true' },
    options: [
      option('French Fries', 360),
      option('Onion Rings', 410, { cost: 0.8 }),
      option('Side Salad', 120, { groups: 'DRM' }),
      option('Green Beans', 70),
    ],
  },
  DRM: {
    description: 'Dressing',
    rule: [0, 0, true],
    pictures: true,
    meta: { layout: 'render-option-as-child' },
    options: DRESSINGS,
  },
  DRS: { number: 900, description: 'Dressing', rule: [0, 0, true], pictures: true, options: DRESSINGS },
  DRK: {
    number: 910,
    description: 'Choose Your Drink',
    rule: [1, 1, true],
    pictures: 'Fountain Soda',
    meta: { layout: 'render-children-modal' },
    options: [
      option('Fountain Soda', 150, { groups: 'CUP ICE' }),
      option('Lemonade', 160),
      option('House Coffee', 5, { cost: 0.4 }),
      option('Bottled Water'),
    ],
  },
  CUP: {
    description: 'Cup',
    rule: [1, 1, true],
    meta: { layout: 'render-option-as-child' },
    options: [option('Medium', 0, { chosen: true }), option('Large', 80, { cost: 0.5 })],
  },
  ICE: {
    description: 'Ice',
    rule: [0, 1, false],
    meta: { layout: 'render-nested-options-as-sibling' },
    options: [option('Light Ice'), option('No Ice')],
  },
  SIZ: {
    number: 940,
    description: 'Size',
    rule: [0, 1, true],
    meta: { layout: 'pill' },
    options: [
      option('Small', 0, { chosen: true }),
      option('Medium', 120, { cost: 0.6 }),
      option('Large', 280, { cost: 1.1 }),
    ],
  },
  RST: {
    number: 950,
    description: 'Strength',
    rule: [1, 1, true],
    meta: { 'pill-layout': 'true' },
    options: [option('Mild', 0, { chosen: true }), option('Bold')],
  },
  TP3: {
    number: 960,
    description: 'Salad Toppings',
    rule: [1, 3, false],
    pictures: true,
    options: [
      option('Bacon Bits', 60),
      option('Croutons', 50),
      option('Egg', 70),
      option('Cheddar', 90),
      option('Cucumber', 5),
    ],
  },
  MIX: {
    number: 970,
    description: 'Pick Two Mix-Ins',
    rule: [2, 2, true],
    explanation: 'Two mix-ins are included.',
    pictures: true,
    options: [
      option('Cookie Crumbs', 80),
      option('Fudge', 90),
      option('Peanuts', 100),
      option('Banana', 60),
      option('Caramel', 70),
    ],
  },
  PAR: {
    number: 980,
    description: 'Cookies by the Pair',
    rule: [0, 0, false],
    quantities: [2, 6, 0, 6, 2],
    pictures: true,
    options: [option('Oatmeal Cookie', 120, { cost: 0.9 }), option('Chocolate Chip Cookie', 140, { cost: 0.9 })],
  },
  RTE: {
    number: 990,
    description: 'Kitchen Routing',
    rule: [0, 1, false],
    meta: { display: 'hidden', visibility: 'super-hidden' },
    options: [option('Grill Line', 0, { chosen: true })],
  },
  CRK: {
    number: 995,
    description: 'Cracker Type',
    rule: [0, 1, true],
    pictures: true,
    options: [option('Oyster', 0, { chosen: true }), option('Saltine')],
  },
  ITK: {
    number: 605,
    description: 'Your Burger',
    rule: [1, 1, true],
    pictures: true,
    meta: { layout: 'internal-child-nest' },
    options: [option('Kids Burger', 0, { chosen: true, groups: 'KIDSTOP' })],
  },
  PZB: {
    number: 700,
    description: 'Flatbread Base',
    rule: [1, 1, true],
    pictures: true,
    options: [
      option('Garlic', 0, { chosen: true, meta: { 'pizza-option': 'base' } }),
      option('Tomato', 0, { meta: { 'pizza-option': 'base' } }),
    ],
  },
  PZT: {
    number: 710,
    description: 'Flatbread Toppings',
    rule: [0, 4, false],
    pictures: true,
    options: ['Peppers', 'Mushrooms', 'Olives'].map((name) => option(name, 0, { cost: 0.75, meta: PIZZA_TOPPING })),
  },
};

/** The single item of a combo, with what can be changed on it; its sauces are a group of the combo itself. */
export const comboItem = (name: string, groups: string): GroupSeed => ({
  number: 600,
  description: 'Your Sandwich',
  rule: [1, 1, true],
  pictures: true,
  meta: { layout: 'internal-child-nest' },
  options: [option(name, 0, { chosen: true, groups: groups.replace(' SAU', '') })],
});

/** The dish that a meal is named after. The bag leaves out the first choice of such a line, so there must be one. */
export const includedDish = (name: string): GroupSeed => ({
  number: 610,
  description: 'Included Dish',
  rule: [1, 1, true],
  meta: { display: 'hidden' },
  options: [option(name, 0, { chosen: true })],
});
