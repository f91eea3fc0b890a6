/*
 * Holds the style guide's fixed data, from colour tokens and form fields to products, restaurants,
 * orders, alerts and icon names. Everything is built once, when the module loads, so the order of
 * declarations counts: a constant such as PRODUCT, LINE or lastId must stand above the first code
 * that runs with it. Small factories fill in the common values, and each sample names only what
 * sets it apart. Prices and totals are written out, not calculated, so figures that belong
 * together must be changed together.
 */
import { FormControl } from '@angular/forms';
import { signUpFields } from '../../../account/sign-up/sign-up-fields';
import type { CostLine } from '../../../bag/bag-page/cost-lines';
import { Address } from '../../../core/models/places/address';
import { AlertContent } from '../../../core/models/screens/alert-content';
import { Basket } from '../../../core/models/basket/basket';
import { FavoriteOrder } from '../../../core/models/orders/favorite-order';
import { LoyaltyReward } from '../../../core/models/loyalty/loyalty-reward';
import { Menu } from '../../../core/models/menu/menu';
import { OptionGroup } from '../../../core/models/menu/option-group';
import { Order } from '../../../core/models/orders/order';
import { Product } from '../../../core/models/menu/product';
import { PunchhCatalogRedeemable } from '../../../core/models/loyalty/punchh-catalog-redeemable';
import { PunchhReward } from '../../../core/models/loyalty/punchh-reward';
import { Restaurant } from '../../../core/models/stores/restaurant';
import { OffsetDate } from '../../../core/util/time/offset-date';

/** What the style guide shows. */
export const SWATCHES = [
  {
    token: '--color-white',
    name: 'White',
    use: 'Card Backgrounds, Modal Background, Light Text, Light Icons, Navigation Backgound, Footer Background, Tertiary CTA',
  },
  { token: '--color-off-black', name: 'Off black', use: 'Headline Text, Dark Text, Dark Icons, Navigation Links' },
  {
    token: '--color-primary',
    name: 'Primary',
    use: 'Primary CTA, Secondary CTA Outlines, Text Links, Icons, Toggle Backgrounds, Clickable Elements',
  },
  { token: '--color-secondary', name: 'Secondary', use: 'Hover States for Brand Red' },
  { token: '--color-tertiary', name: 'Tertiary', use: 'Click State for Brand Red' },
  { token: '--color-error', name: 'Error', use: 'Background Color for Input error' },
];

/**
 * The black is the same token as in SWATCHES, shown here under another name.
 */
export const NEAR_WHITE_AND_BLACK = [
  { token: '--color-off-white', name: 'Off White (gray 50)' },
  { token: '--color-off-black', name: 'Near Black' },
];

/**
 * Each step gives both token and label: 50 becomes "--color-gray-50" and "Gray 50".
 */
export const GRAYS = [50, 100, 200, 300, 400, 500, 600].map((step) => ({
  token: `--color-gray-${step}`,
  name: `Gray ${step}`,
}));

/**
 * The name is part of the token, "apricot" giving "--stage-apricot", so it must match the custom
 * property in the styles.
 */
export const STAGES = ['apricot', 'butter', 'pickle', 'rose', 'ice', 'lilac'].map((name) => ({
  token: `--stage-${name}`,
  name: `Stage ${name}`,
}));

export const BUTTONS = [
  { name: 'Primary', style: 'btn--primary' },
  { name: 'Secondary', style: 'btn--secondary' },
  { name: 'Tertiary', style: 'btn--tertiary' },
  { name: 'Text Link', style: 'btn--text-link' },
];

/** The class holds the state still. */
export const BUTTON_STATES = [
  { label: 'Label', state: '' },
  { label: 'Hover', state: 'is-hover' },
  { label: 'Focus', state: 'focused' },
  { label: 'Pressed', state: 'is-pressed' },
];

export const TILE_STATES = ['Default', 'Unavailable', 'Suggested'];

/**
 * Its id and price come back in LINE below, where two pieces at 8.49 make 16.98.
 */
export const PRODUCT = new Product({
  id: 1,
  name: 'Tarvo Stack',
  cost: 8.49,
  basecalories: '860',
  imagefilename: '/media/double-burger.webp',
});

/** The account form's own fields: empty, wrong, locked and secret. */
export const FIELDS = [
  { field: signUpFields.first_name, control: new FormControl('') },
  { field: signUpFields.email, control: wrong('email') },
  { field: signUpFields.phone, control: new FormControl({ value: '5550142300', disabled: true }) },
  { field: signUpFields.password, control: new FormControl('Patty-Melt-1') },
];

/**
 * Makes a control that stays invalid whatever is typed, since its validator returns the error for
 * each value: wrong('email') has the errors { email: true }. FIELDS can call it from above because
 * function declarations are hoisted.
 */
function wrong(error: string): FormControl {
  const control = new FormControl('maya@', () => ({ [error]: true }));
  // Dirty and touched, as if a guest had typed and left the field, for fields that hold their
  // message back until then.
  control.markAsDirty();
  control.markAsTouched();
  return control;
}

/**
 * The picture is a bare file name: "opt-bacon" becomes "/media/opt-bacon.webp". What stands in the
 * third place overrides the defaults of the option.
 */
type OptionSample = [name: string, picture: string, more?: object];

/**
 * One counter serves groups and options alike, so no two of them share an id.
 */
let lastId = 0;

/**
 * Numbers the group first and then its options: "Size" gets 1, "Single" 2 and "Double" 3. Nested
 * groups are arguments and so are built before their parent: the two amount groups take 8 to 13,
 * and only then "Toppings" gets 14.
 */
function optionGroup(
  description: string,
  [minselects, maxselects, mandatory]: [number, number, boolean],
  metadata: Record<string, string>,
  options: OptionSample[],
): OptionGroup {
  // The cast to never at the end fits any parameter type, so the compiler does not report a
  // missing or misspelt key. Metadata is turned from a record into pairs, { layout: 'pill' } into
  // one entry with key "layout" and value "pill".
  return new OptionGroup({
    id: ++lastId,
    description,
    mandatory,
    minselects,
    maxselects,
    supportschoicequantities: 0,
    choicequantityincrement: 1,
    minchoicequantity: 0,
    maxchoicequantity: 0,
    minaggregatequantity: 0,
    maxaggregatequantity: 0,
    hidechoicecost: 0,
    metadata: Object.entries(metadata).map(([key, value]) => ({ key, value })),
    options: options.map(([name, picture, more]) => ({
      id: ++lastId,
      optiongroup_id: lastId,
      name,
      cost: 0,
      basecalories: 0,
      maxcalories: 0,
      metadata: picture ? [{ key: 'modifier-image', value: `/media/${picture}.webp` }] : [],
      ...more,
    })),
  } as never);
}

/**
 * A function and not a constant, so that each topping gets groups and ids of its own. With shared
 * ones, "Lettuce" and "Tomato" would hold the same option objects.
 */
const AMOUNTS = () => [
  optionGroup('Amount', [0, 1, false], {}, [
    ['Regular', '', { isdefault: true }],
    ['Extra', '', { cost: 0.5 }],
  ]),
];

/** The options of a product when its page opens, and once the guest has tried to add it without the required choices. */
export const OPTIONS = [
  {
    name: 'At First',
    isWarned: false,
    groups: [
      optionGroup('Size', [0, 1, true], { layout: 'pill' }, [
        ['Single', ''],
        ['Double', '', { cost: 2 }],
      ]),
      optionGroup('Extras', [0, 2, false], {}, [
        ['Pickles', 'opt-pickles', { isdefault: true }],
        ['Cheddar', 'opt-cheddar', { isdefault: true }],
        ['Bacon', 'opt-bacon', { cost: 1.5 }],
      ]),
      optionGroup('Toppings', [0, 0, false], { layout: 'internal-child-nest', 'target-l1': 'true' }, [
        ['Lettuce', 'opt-lettuce', { isdefault: true, modifiers: AMOUNTS() }],
        ['Tomato', 'opt-tomato', { modifiers: AMOUNTS() }],
      ]),
    ],
  },
  {
    name: 'After A Failed Attempt',
    isWarned: true,
    groups: [
      optionGroup('Size', [0, 1, true], { layout: 'pill' }, [
        ['Single', '', { isdefault: true }],
        ['Double', '', { cost: 2 }],
      ]),
      optionGroup('Bun', [0, 1, true], {}, [
        ['Brioche Bun', 'opt-brioche-bun'],
        ['Wheat Bun', 'opt-wheat-bun'],
        ['Lettuce Wrap', 'opt-lettuce-wrap'],
      ]),
      optionGroup('Choose Your Side', [0, 1, true], { layout: 'render-children-modal' }, [
        ['French Fries', 'opt-french-fries', { isdefault: true, basecalories: 320 }],
      ]),
      optionGroup(
        'Choose Your Drink',
        [0, 1, true],
        { layout: 'render-children-modal', 'modifier-image': '/media/opt-fountain-soda.webp' },
        [['Lemonade', 'opt-lemonade']],
      ),
    ],
  },
];

export const TIMES = [
  { label: 'ASAP', checked: true, disabled: false },
  { label: 'Later', checked: false, disabled: false },
  { label: 'Disabled', checked: false, disabled: true },
];

/**
 * Start of the day at offset 0, the same offset the sample restaurants have. It is worked out
 * once, at load.
 */
const today = OffsetDate.at(Date.now(), 0).startOf('day');

/**
 * Gives a restaurant that is open all of today, with a business range from the start of the day to
 * a day later. The extra values come last and replace whole keys: "Closed" passes a calendar
 * without ranges, which takes the place of the default one and is not merged with it.
 */
function store(id: number, name: string, more: object): Restaurant {
  return new Restaurant({
    id,
    name,
    slug: 'toolkit',
    streetaddress: '418 Linden Avenue',
    city: 'Columbus',
    state: 'OH',
    zip: '43215',
    telephone: '(555) 014-2300',
    distance: 1.2,
    utcoffset: 0,
    canpickup: true,
    supportsdispatch: true,
    isavailable: true,
    supportsonlineordering: true,
    calendars: [{ type: 'business', ranges: [{ start: today, end: today.add(1, 'day') }] }],
    ...more,
  } as never);
}

/**
 * The first entry of STORES is this same object, not a copy.
 */
export const STORE = store(1, 'Open', {});

/**
 * The names tell the state to show. For "Selected" the data only adds dine-in and drive-through;
 * nothing in it marks the restaurant as selected.
 */
export const STORES = [
  STORE,
  store(2, 'Selected', { supportsdinein: true, supportsdrivethru: true }),
  store(3, 'Closed', { calendars: [{ type: 'business', ranges: [] }] }),
  store(4, 'Unavailable', { isavailable: false }),
];

export const ADDRESS = new Address({
  streetaddress: '27 Mill Street',
  building: 'Apt 4',
  city: 'Columbus',
  state: 'OH',
  zipcode: '43215',
});

export const HELD_REWARD = new PunchhReward({ name: 'Free Fries', reward_image_url: '/media/french-fries.webp' });

export const POINTS_REWARD = new PunchhCatalogRedeemable({
  name: 'Vanilla Shake',
  redeemable_image_url: '/media/vanilla-shake.webp',
  points_required_to_redeem: 400,
});

export const OFFERED_REWARD = new LoyaltyReward({ label: 'Free Fries', imageurl: '/media/french-fries.webp' });

/**
 * Spreading copies the product's own fields into a plain object, so the menu is not given the
 * shared instance itself.
 */
export const MENU = new Menu({
  categories: [{ id: 1, name: 'Burgers', products: [{ ...PRODUCT }] }],
} as never);

/**
 * Base of the lines in basket, orders and favorite. The cost is for the whole line, 2 × 8.49 =
 * 16.98, and comes back as the subtotal in COSTS and ORDERS.
 */
const LINE = { id: 1, productId: 1, name: 'Tarvo Stack', quantity: 2, totalcost: 16.98 };
const CHOICES = [{ name: 'Cheddar' }, { name: 'Bacon', quantity: 2 }];

/**
 * This line has a recipient and instructions but no choices; the lines of the orders have it the
 * other way round.
 */
export const BASKET = new Basket({
  deliverymode: 'pickup',
  timemode: 'asap',
  products: [{ ...LINE, recipient: 'Maya', specialinstructions: 'Cut in half' }],
} as never);

/**
 * A discount is a positive amount with a mark, to be taken off: 16.98 + 1.27 − 2 = 16.25.
 */
export const COSTS: CostLine[] = [
  { key: 'Common.Labels.Subtotal', amount: 16.98 },
  { key: 'Common.Labels.Tax', amount: 1.27 },
  { key: 'Common.Labels.Promo', amount: 2, isDiscount: true },
  { key: 'Common.Labels.order_total', amount: 16.25, isTotal: true },
];

/**
 * The index picks the delivery mode, so "Completed" is a pickup, "In Progress" a dispatch and
 * "Scheduled" a dine-in; another status needs another mode in that list. No discount here, hence
 * the total of 16.98 + 1.27 = 18.25.
 */
export const ORDERS = ['Completed', 'In Progress', 'Scheduled'].map(
  (status, index) =>
    new Order({
      id: `toolkit-${index}`,
      oloid: `10${index}`,
      status,
      deliverymode: ['pickup', 'dispatch', 'dinein'][index],
      timemode: 'advance',
      iseditable: true,
      deliveryaddress: ADDRESS,
      products: [{ ...LINE, choices: CHOICES }],
      subtotal: 16.98,
      salestax: 1.27,
      total: 18.25,
    } as never),
);

/**
 * Copies the line but refers to the same CHOICES array as the orders do.
 */
export const FAVORITE = new FavoriteOrder({
  id: 1,
  name: 'Friday Night',
  products: [{ ...LINE, choices: CHOICES }],
} as never);

/**
 * One alert for each shape: a question with two buttons, a list of several lines, a form field,
 * and one with a name.
 */
export const ALERTS = {
  question: new AlertContent({
    title: 'You sure?',
    description: ['Are you sure you want to remove Tarvo Stack from your order?'],
    button: 'Yes, please remove it',
    hasCloseButton: true,
    closeButton: "No, I'll keep it",
  }),
  list: new AlertContent({
    title: 'Unavailable Items',
    subTitle: 'These stay behind',
    description: ['Peach Cobbler', 'Vanilla Shake', 'Fountain Soda'],
    button: 'Okay',
  }),
  favorite: new AlertContent({
    title: 'Save as Favorite',
    subTitle: 'Name Your Favorite Order',
    description: ['null'],
    button: 'Save',
    hasFormField: true,
  }),
  arrival: new AlertContent({
    name: 'are-you-here-1001',
    title: 'Are you Here?',
    description: ['We start cooking when you arrive.'],
    button: "Yes, I'm Here",
    hasCloseButton: true,
    closeButton: 'Nevermind',
  }),
};

/**
 * Rows of five, spread into one flat list. Some names occur more than once, "birthday-16" three
 * times, so a name cannot serve as a unique key.
 */
export const ICONS = [
  ...['add-32', 'arrow-down-12', 'arrow-down-16', 'arrow-left-16', 'arrow-right-16'],
  ...['arrow-up-12', 'back-32', 'bag-empty-32', 'bag-full-32', 'birthday-16'],
  ...['card-16', 'carry-out-16', 'birthday-16', 'check-12', 'close-16'],
  ...['delivery-16', 'dine-in-16', 'drive-thru-16', 'giftcard-16', 'heart-filled-24'],
  ...['heart-outline-24', 'heart-outlined-32', 'lock-filled-32', 'lock-outlined-16', 'mail-16'],
  ...['map-16', 'map-pin-16', 'menu-32', 'minus-12', 'nav-scan'],
  ...['nav-home', 'nav-order', 'nav-profile', 'phone-16', 'plus-12'],
  ...['search-32', 'social-facebook-24', 'social-instagram-24', 'social-pinterest-24', 'social-twitter-24'],
  ...['social-youtube-24', 'sundae-32', 'thumb-down-48', 'thumb-up-48', 'time-16'],
  ...['tool-tip-24', 'user-guest-32', 'user-logged-in-32', 'your-location-24', 'search-32'],
  ...['birthday-16', 'giftcard-16', 'lock-filled-32', 'lock-outlined-16', 'mail-16'],
];
