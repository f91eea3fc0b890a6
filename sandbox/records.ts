/** The records that the sandbox hands out, with the field names the app reads. */

export type Mode = 'pickup' | 'curbside' | 'drivethru' | 'dinein' | 'delivery' | 'dispatch';
/**
 * A store lists the modes it takes in supportedtimemodes; a basket holds a single one.
 */
export type TimeMode = 'asap' | 'advance' | 'manualfire';
/**
 * For data whose shape is left open. The values are unknown, so code has to check their type
 * before using one.
 */
export type Fields = Record<string, unknown>;

/**
 * Both sides are text, so a number or a flag has to be written as a string.
 */
export interface Meta {
  key: string;
  value: string;
}

export interface StoreField {
  id: number;
  label: string;
  required: boolean;
  /**
   * Null when there is no pattern to check against.
   */
  validationregex: string | null;
  qualificationcriteria: string | null;
}

export interface Calendar {
  id: number;
  label: string;
  type: string;
  ranges: { id: number; weekday: string; start: string; end: string }[];
}

export interface Store {
  id: number;
  extref: string;
  slug: string;
  name: string;
  storename: string;
  streetaddress: string;
  city: string;
  state: string;
  zip: string;
  country: string;
  telephone: string;
  latitude: number;
  longitude: number;
  utcoffset: number;
  /**
   * May be missing altogether, unlike the fields around it.
   */
  distance?: number;
  isavailable: boolean;
  supportsonlineordering: boolean;
  iscurrentlyopen: boolean;
  /**
   * This flag and the five after it follow the order of Mode, one for each of its six values. A
   * new mode needs a flag of its own.
   */
  canpickup: boolean;
  supportscurbside: boolean;
  supportsdrivethru: boolean;
  supportsdinein: boolean;
  candeliver: boolean;
  supportsdispatch: boolean;
  supportedtimemodes: TimeMode[];
  advanceorderdays: number;
  acceptsordersbeforeopening: boolean;
  acceptsordersuntilclosing: boolean;
  supportsbaskettransfers: boolean;
  supportsmanualfire: boolean;
  allowhandoffchoiceatmanualfire: boolean;
  minimumdeliveryorder: number;
  /**
   * Part of a delivery's total: a journey sets it to 9.99 and sees the total go from 8.41 to
   * 14.41.
   */
  deliveryfee: number;
  maximumpayinstoreorder: number;
  supportstip: boolean;
  supportscoupons: boolean;
  supportsloyalty: boolean;
  supportssplitpayments: boolean;
  supportsguestordering: boolean;
  supportsspecialinstructions: boolean;
  /**
   * Null is not 0: in a plain JavaScript comparison it would count as 0 and make any text too
   * long.
   */
  specialinstructionsmaxlength: number | null;
  supportsproductrecipientnames: boolean;
  availabilitymessage: string | null;
  customerfacingmessage: string | null;
  hideFromSearch: boolean;
  is_coming_soon: boolean;
  customfields: StoreField[];
  labels: Meta[];
  /**
   * The list sits one level down, and the outer object may be missing, so it is read as
   * calendars?.calendar.
   */
  calendars?: { calendar: Calendar[] };
  quorva: Fields;
}

export interface Availability {
  always: boolean;
  now: boolean;
  isdisabled: boolean;
  /**
   * Each end has its own day, so a span can run past midnight, say from Friday 22:00 to Saturday
   * 02:00.
   */
  times?: { from: { day: string; time: string }; to: { day: string; time: string } }[];
}

export interface Picture {
  groupname: string;
  filename: string;
  url: string;
}

export interface Product {
  id: number;
  /**
   * Points back to the Category that lists the product. Nothing in the types keeps the two in
   * step.
   */
  category_id: number;
  chainproductid: number;
  name: string;
  description: string;
  cost: number;
  basecalories: number | null;
  maxcalories: number | null;
  minimumquantity: number | null;
  maximumquantity: number | null;
  maximumbasketquantity: number | null;
  images: Picture[];
  metadata: Meta[];
  menuitemlabels: { code: string; name: string }[];
  unavailablehandoffmodes: string[];
  availability: Availability;
}

export interface Category {
  id: number;
  name: string;
  description: string;
  images: Picture[];
  metadata: Meta[];
  /**
   * Whole products, not their ids, so a category can be handed out as it is.
   */
  products: Product[];
}

export interface Group {
  id: number;
  chainmodifierid: number;
  description: string;
  explanationtext: string | null;
  mandatory: boolean;
  minselects: number;
  maxselects: number;
  supportschoicequantities: boolean;
  minchoicequantity: number;
  maxchoicequantity: number;
  minaggregatequantity: number;
  maxaggregatequantity: number;
  choicequantityincrement: number;
  hidechoicecost: boolean;
  /**
   * Null for a group that hangs under no choice.
   */
  parentchoiceid: number | null;
  metadata: Meta[];
  options: Option[];
}

export interface Option {
  id: number;
  chainoptionid: number;
  name: string;
  cost: number;
  isdefault: boolean;
  /**
   * Only a flag; the nested groups themselves are in `modifiers`.
   */
  children: boolean;
  basecalories: number;
  maxcalories: number;
  metadata: Meta[];
  images: Picture[];
  availability: Availability;
  /**
   * Closes the circle: a group has options, and an option may have groups again, to any depth.
   * Code that walks them has to call itself and stop at null as well as at an empty list.
   */
  modifiers: Group[] | null;
}

export interface Address {
  id: number;
  building: string | null;
  streetaddress: string;
  city: string;
  state: string;
  statename: string | null;
  zipcode: string;
  phonenumber: string | null;
  specialinstructions: string | null;
  isdefault: boolean;
  latitude: number | null;
  longitude: number | null;
}

export interface LineRecord {
  id: number;
  productId: number;
  name: string;
  quantity: number;
  /**
   * For the whole line. It can be 0, and a journey uses that to tell food from the other lines.
   */
  totalcost: number;
  specialinstructions: string | null;
  recipient: string | null;
  /**
   * Name and price are held here along with the option's id, so a line can be shown without the
   * menu.
   */
  choices: { optionid: number; name: string; quantity: number; price: number }[];
}

/**
 * The basket's counterpart of StoreField, with a value. The flag is called isrequired here and
 * `required` there, so copying one onto the other needs a rename.
 */
export interface CustomField {
  id: number;
  label: string;
  value: string | null;
  isrequired: boolean;
  scope: string;
  validationregex: string | null;
}

export interface RewardRecord {
  rewardid: number;
  membershipid: string;
  reference: string;
  label: string;
  description: string;
  fineprint: string;
  imageurl: string;
  expirationdate: string | null;
  quantityavailable: number;
  applied: boolean;
  /**
   * One string, not the list of Meta that `metadata` is elsewhere.
   */
  meta_data: string;
}

/**
 * The basket's id is text, while those of its lines are numbers.
 */
export interface BasketRecord {
  id: string;
  vendorid: number;
  deliverymode: Mode;
  timemode: TimeMode;
  timewanted: string | null;
  readytime: string | null;
  earliestreadytime: string | null;
  leadtimeestimateminutes: number;
  products: LineRecord[];
  subtotal: number;
  salestax: number;
  discount: number;
  customerhandoffcharge: number;
  totalfees: number;
  tip: number;
  /**
   * Held apart from the sums above, so whatever changes a line, fee, discount or tip has to bring
   * this up to date as well.
   */
  total: number;
  allowstip: boolean;
  fees: { description: string; amount: number }[];
  discounts: { description: string; amount: number; type: string }[];
  donations: { amount: number }[];
  /**
   * One at most, where rewards come as a list.
   */
  coupon: { id: number; couponcode: string; description: string } | null;
  appliedrewards: RewardRecord[];
  deliveryaddress: Address | null;
  customfields: CustomField[];
  quorva: Fields;
}

export interface Profile {
  userId: string;
  loyaltyId: string;
  firstName: string;
  lastName: string;
  email: string;
  phone: string | null;
  zipCode: string;
  birthday: string | null;
  anniversary: string | null;
  emailOptIn: boolean;
  smsOptIn: boolean;
  pushOptIn: boolean;
  termsAndConditions: boolean;
  /**
   * This and the next two are single strings, not arrays.
   */
  favouriteLocationExtrefs: string;
  favouriteLocationIds: string;
  favouriteStoreNumbers: string;
  profileFieldAnswers: Record<string, string>;
  qrCode: string;
  referralCode: string;
  referralPath: string;
  invite_code: string;
  userRelations: unknown[];
  /**
   * Lets a profile carry further fields. It also means that a misspelt name compiles and reads as
   * unknown.
   */
  [kept: string]: unknown;
}

export interface Account {
  accountid: number;
  accountidstring: string;
  accounttype: 'creditcard' | 'giftcard';
  cardtype?: string;
  cardsuffix: string;
  description: string;
  expiration: string;
  removable: boolean;
  isdefault: boolean;
  /**
   * A missing object and one with `success` false are different cases, and the amount is
   * balance.balance.
   */
  balance?: { success: boolean; balance: number; message: string | null };
}

export interface Redemption {
  redemption_tracking_code: string;
  redeemable_id: number;
  redeemable_name: string;
  redeemable_description: string;
  redemption_image_url: string;
  expiring_at: string | null;
}

export interface HeldReward {
  reward_id: number;
  name: string;
  description: string;
  reward_image_url: string;
  expiring_at: string | null;
  /**
   * The same name is required inside redemption_details. Both places are optional here, and the
   * type doesn't make them agree.
   */
  redemption_tracking_code?: string;
  redemption_details?: Redemption;
}

export interface HistoryEntry {
  event_title: string;
  event_value: string;
  description: string;
  date: string;
  event_expiry: string | null;
  event_type: 'Redemption' | 'Checkin';
}

export interface ScanCard {
  uuid: string;
  preferred: boolean;
  /**
   * Text keeps leading zeros: the digits "0005" would be 5 as a number.
   */
  card_details: { cc_4: string; expiry_month: string; expiry_year: string };
}
