/*
 * Expands a compact table into the full list of sandbox stores, once, on import. `storeSeed` turns
 * each row into a seed by splitting its address and filling in defaults, and `cateringTwin` then
 * derives a second store from some of the finished seeds. Because the twin starts from a finished
 * seed, it inherits the tax, prices and position of its restaurant without repeating them.
 * `STORES` lists the restaurants first and the twins after them.
 */
import type { Mode, Store, StoreField } from '../records.ts';

export type Hours = 'DAY24' | 'STD' | 'HALF' | 'LATE' | 'SPLIT' | 'SHUT' | 'SOON';

/** What the sandbox knows of a store beyond the record it hands out. */
export interface StoreSeed {
  /**
   * Restaurants use 1000 to 1014. A twin has the id of its restaurant plus `CATERING_SHIFT`, so
   * 1001 becomes 6001.
   */
  id: number;
  extref: string;
  slug: string;
  name: string;
  street: string;
  city: string;
  state: string;
  zip: string;
  latitude: number;
  longitude: number;
  phone: string;
  /**
   * The full time zone name, such as America/New_York; a row holds just the part after the slash,
   * so zones outside America do not fit the table.
   */
  zone: string;
  hours: Hours;
  modes: Mode[];
  lead: number;
  /**
   * A fraction, not a percentage: 0.07 unless the row says otherwise, 0.13 in Port Alder.
   */
  tax: number;
  /** Delivery radius in miles. */
  radius: number;
  priceFactor: number;
  /** On top of `priceFactor`, for orders that are brought. */
  deliveryFactor: number;
  /** Product numbers that this store does not sell, and those sold out today. */
  lacks: number[];
  /**
   * Emptied for a catering twin, while `lacks` is passed on: what a restaurant has run out of
   * today says nothing about large orders.
   */
  soldOut: number[];
  payInStore: boolean;
  catering: boolean;
  redirects: boolean;
  /**
   * Fields that differ in the store's record. In a row, this object replaces the empty default as
   * a whole.
   */
  set: Partial<Store>;
}

/**
 * Has to stay larger than the span of restaurant ids, or a twin could take the id of another
 * store.
 */
export const CATERING_SHIFT = 5000;
/**
 * Also the id of the last row, which is hidden from search and lies outside the range that gets a
 * twin.
 */
export const CHAIN_MENU_STORE = 1000;

/**
 * The address is one text that `storeSeed` takes apart. The optional last entry can override any
 * default, and even the columns before it, because it is spread last.
 */
type Row = [
  id: number,
  extref: string,
  slug: string,
  name: string,
  address: string,
  latitude: number,
  longitude: number,
  phone: string,
  zone: string,
  hours: Hours,
  modes: Mode[],
  lead: number,
  more?: Partial<StoreSeed>,
];

/**
 * The condition on all three car questions, so that they apply to curbside orders only.
 */
const CURBSIDE_ONLY = 'curbsidepickupordersonly';
/**
 * The same list serves Harbor Street and Orchard Row. The color pattern accepts letters and spaces
 * up to 30 characters, and an empty text as well, so it is `required` that asks for an answer.
 */
const CAR_DETAILS: StoreField[] = [
  { id: 21, label: 'Vehicle Make', required: true, validationregex: null, qualificationcriteria: CURBSIDE_ONLY },
  {
    id: 22,
    label: 'Vehicle Color',
    required: true,
    validationregex: '^[A-Za-z ]{0,30}$',
    qualificationcriteria: CURBSIDE_ONLY,
  },
  { id: 23, label: 'Other Details', required: false, validationregex: null, qualificationcriteria: CURBSIDE_ONLY },
];

const UNAVAILABLE =
  'Online ordering is unavailable at this time. Please use the location finder to try another location nearby.';

// prettier-ignore
const ROWS: Row[] = [
  [1001, '101', 'linden-grove', 'Linden Grove', '410 Market Street, Linden Grove, OH 43091', 40.061, -82.935, '6145550101', 'New_York', 'DAY24', ['pickup', 'dispatch', 'dinein'], 10, {
    tax: 0.08,
    soldOut: [6],
    set: {
      supportedtimemodes: ['asap', 'advance', 'manualfire'],
      supportsmanualfire: true,
      quorva: { about_this_store: 'Our first kitchen, on the corner of Market Street since the grove was planted. Open day and night.' },
    },
  }],
  [1002, '112', 'harbor-street', 'Harbor Street', '77 Harbor Street, Linden Grove, OH 43091', 40.0352, -82.9581, '6145550102', 'New_York', 'STD', ['pickup', 'curbside'], 12, {
    priceFactor: 1.1,
    set: { specialinstructionsmaxlength: 50, labels: [], customfields: CAR_DETAILS },
  }],
  [1003, '103', 'quarry-road', 'Quarry Road', '2250 Quarry Road, Pine Hollow, OH 43086', 40.1145, -82.872, '6145550103', 'New_York', 'HALF', ['pickup', 'drivethru', 'dispatch'], 20, {
    radius: 5,
    lacks: [13, 41],
    set: { supportsbaskettransfers: false, supportssplitpayments: false },
  }],
  [1004, '104', 'union-depot', 'Union Depot', '15 Depot Square, Union Mills, OH 43077', 40.0893, -83.046, '6145550104', 'New_York', 'LATE', ['pickup', 'dinein'], 12, {
    payInStore: true,
    set: { supportedtimemodes: ['asap', 'advance', 'manualfire'], supportsmanualfire: true, allowhandoffchoiceatmanualfire: true },
  }],
  [1005, '105', 'mill-pond', 'Mill Pond', '900 Mill Pond Drive, Union Mills, OH 43077', 40.1012, -83.0702, '6145550105', 'New_York', 'STD', ['pickup'], 12, {
    set: { isavailable: false, supportsonlineordering: false, availabilitymessage: UNAVAILABLE },
  }],
  [1006, '106', 'orchard-row', 'Orchard Row', '31 Orchard Row, Pine Hollow, OH 43086', 40.1409, -82.9018, '6145550106', 'New_York', 'SHUT', ['pickup', 'curbside'], 12, {
    set: { customfields: CAR_DETAILS },
  }],
  [1007, '107', 'fairground', 'Fairground Avenue', '1800 Fairground Avenue, Cedar Bend, OH 43065', 39.9755, -83.0124, '6145550107', 'New_York', 'SOON', ['pickup', 'delivery'], 12, {
    radius: 4,
    payInStore: true,
    set: { minimumdeliveryorder: 15 },
  }],
  [1008, '208', 'cedar-heights', 'Cedar Heights', '640 Ridgeline Avenue, Cedar Heights, CO 80699', 39.7702, -105.0431, '3035550108', 'Denver', 'STD', ['pickup', 'delivery'], 15, {
    deliveryFactor: 1.1,
    payInStore: true,
    set: { minimumdeliveryorder: 15, deliveryfee: 2.99, maximumpayinstoreorder: 50, supportedtimemodes: ['asap'] },
  }],
  [1009, '309', 'mesa-vista', 'Mesa Vista', '1212 Saguaro Way, Mesa Vista, AZ 85399', 33.481, -112.0712, '6025550109', 'Phoenix', 'STD', ['dispatch'], 15, {
    set: { supportsbaskettransfers: false },
  }],
  [1010, '410', 'port-alder', 'Port Alder', '88 Lakeshore Road, Port Alder, ON L8Z 9Z9', 43.2105, -79.7804, '9055550110', 'Toronto', 'SPLIT', ['pickup', 'dispatch'], 12, {
    priceFactor: 1.3,
    tax: 0.13,
    lacks: [41],
    set: { country: 'CA' },
  }],
  [1011, '511', 'bayside-demo', 'Bayside Demo Kitchen', '5 Wharf Lane, Bayside, GA 31399', 31.999, -81.085, '9125550111', 'New_York', 'STD', ['pickup'], 12],
  [1012, '9901', 'old-foundry', 'Old Foundry', '60 Foundry Street, Linden Grove, OH 43091', 40.0544, -82.9402, '6145550112', 'New_York', 'DAY24', ['pickup', 'dispatch'], 12],
  [1013, '1112', 'test-lane', 'Test Lane', '3 Orchard Spur, Pine Hollow, OH 43086', 40.1302, -82.8904, '6145550113', 'New_York', 'STD', ['pickup'], 12],
  [1014, '614', 'riverbend', 'Riverbend', '212 Ferry Landing, Riverbend, OR 97099', 45.4012, -122.6105, '5035550114', 'Los_Angeles', 'STD', ['pickup'], 12, { redirects: true }],
  [CHAIN_MENU_STORE, '1', 'chain-menu', "Tarvo's Menu", '410 Market Street, Linden Grove, OH 43091', 40.061, -82.935, '6145550100', 'New_York', 'DAY24', ['pickup'], 12, {
    set: { hideFromSearch: true },
  }],
];

/**
 * The defaults stand before `...more`, and that order lets a row win: Linden Grove sets a tax of
 * 0.08 over 0.07 but keeps the radius of 8.
 */
function storeSeed(row: Row): StoreSeed {
  const [id, extref, slug, name, address, latitude, longitude, phone, zone, hours, modes, lead, more] = row;
  // "410 Market Street, Linden Grove, OH 43091" gives street, city and region; the region is then
  // cut at fixed places into 'OH' and '43091'. A comma inside the street would shift all parts.
  const [street, city, region] = address.split(', ');
  return {
    id,
    extref,
    slug,
    name,
    street,
    city,
    state: region.slice(0, 2),
    zip: region.slice(3),
    latitude,
    longitude,
    phone,
    zone: `America/${zone}`,
    hours,
    modes,
    lead,
    tax: 0.07,
    radius: 8,
    priceFactor: 1,
    deliveryFactor: 1,
    lacks: [],
    soldOut: [],
    payInStore: false,
    catering: false,
    redirects: false,
    set: {},
    ...more,
  };
}

/** The same kitchen for large orders: picked up, or brought the way the restaurant brings its orders. */
function cateringTwin(seed: StoreSeed): StoreSeed {
  // The spread comes first, so the lines after it replace what differs. Pickup is put in front by
  // hand and never passes the filter, so it cannot appear twice: ['dispatch'] becomes ['pickup',
  // 'dispatch'], and dine-in or curbside fall away. `set` is merged in the same way: the
  // manual-fire settings and the car questions are overruled, while other fields stay, so the twin
  // of Mill Pond is unavailable like Mill Pond itself.
  return {
    ...seed,
    id: seed.id + CATERING_SHIFT,
    extref: `${seed.extref}-C`,
    slug: `${seed.slug}-catering`,
    name: `${seed.name} Catering`,
    modes: ['pickup', ...seed.modes.filter((mode) => mode === 'delivery' || mode === 'dispatch')],
    soldOut: [],
    payInStore: false,
    catering: true,
    set: {
      ...seed.set,
      advanceorderdays: 27,
      supportedtimemodes: ['asap', 'advance'],
      supportsmanualfire: false,
      allowhandoffchoiceatmanualfire: false,
      customfields: [],
    },
  };
}

/**
 * Kept apart from `STORES` because it is used twice there, as stores of their own and as the
 * source of the twins.
 */
const restaurants = ROWS.map(storeSeed);
/**
 * The bounds include both ends, giving ten twins beside the fifteen rows, 25 stores in all. A row
 * added with an id above 1010 gets no twin unless the range is widened.
 */
export const STORES: StoreSeed[] = [
  ...restaurants,
  ...restaurants.filter(({ id }) => id >= 1001 && id <= 1010).map(cateringTwin),
];
