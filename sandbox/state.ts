import type {
  Account,
  Address,
  BasketRecord,
  Fields,
  HeldReward,
  HistoryEntry,
  Mode,
  Profile,
  Redemption,
  ScanCard,
  TimeMode,
} from './records.ts';
import type { StoreSeed } from './seed/stores.ts';

/** What the sandbox remembers between two requests. All instants are milliseconds since 1970. */

export interface Line {
  id: number;
  productId: number;
  quantity: number;
  choices: { optionid: number; quantity: number }[];
  specialinstructions: string | null;
  recipient: string | null;
}

export interface Basket {
  id: string;
  store: number;
  /** The guest's user id; null until somebody signs in with it. */
  owner: string | null;
  mode: Mode;
  timemode: TimeMode;
  wanted: number | null;
  lines: Line[];
  coupon: string | null;
  reward: { id: number; reference: string } | null;
  tip: number;
  address: Address | null;
  fields: Record<number, string | null>;
  referrals: unknown[];
  /** "paying" keeps a second submission and late changes out while the card is being charged. */
  state: 'open' | 'paying' | 'placed';
  /** The placed order that this basket changes. */
  replaces: string | null;
  /** Rises with every change to any basket, also while the clock stands still. */
  changed: number;
}

export interface GiftCharge {
  number: string;
  amount: number;
}

export interface Order {
  id: string;
  oloid: string;
  owner: string | null;
  store: number;
  mode: Mode;
  timemode: TimeMode;
  placed: number;
  /** Null until a guest of a manual-fire order has arrived. */
  ready: number | null;
  lead: number;
  lines: Line[];
  /** The bag as it was paid. */
  bill: BasketRecord;
  canceled: boolean;
  /** The guest of a curbside order has said that they are there. */
  hasArrived: boolean;
  /** A status set by hand, against the clock. */
  fixedStatus: string | null;
  /** Whether the points of this order have been credited. */
  earned: boolean;
  giftCharges: GiftCharge[];
  /** Gives back what the reward of this order took. */
  returnReward: (() => void) | null;
  reference: string | null;
}

export interface Favourite {
  id: number;
  name: string;
  store: number;
  lines: Line[];
}

export interface SavedAccount {
  account: Account;
  /** The processor's token, or the number of a gift card. */
  token: string;
}

export interface Guest {
  profile: Profile;
  password: string | null;
  appleId: string | null;
  points: number;
  lifetimePoints: number;
  /** Dollars of banked rewards. */
  banked: number;
  rewards: HeldReward[];
  offers: HeldReward[];
  redemptions: Redemption[];
  history: HistoryEntry[];
  messages: Fields[];
  scanCards: ScanCard[];
  accounts: SavedAccount[];
  addresses: Address[];
  favouriteStore: number | null;
  favourites: Favourite[];
}

export interface Session {
  token: string;
  refreshToken: string;
  expiresAt: number;
  guest: string;
}

export interface ScanCode {
  guest: string;
  expires: number;
  card: string | null;
  reward: number | null;
  item: number | null;
}

/** A guest's way to a store. */
export interface Trip {
  /** Only this guest's positions move the trip on. */
  userId: string;
  externalId: string;
  status: string;
  store: StoreSeed;
  hasArrived: boolean;
}

export interface Mail {
  to: string;
  subject: string;
  link: string | null;
  at: string;
}

export interface Settings {
  tokenSeconds: number;
  latency: number;
  wallets: boolean;
  busy: number[];
  /** Whether an order that a guest is changing is told as not editable. */
  lockReopened: boolean;
  /** How a bag that can't be ordered any more is refused, ordered or unknown; null for the two numbers of the demo. */
  closedBag: number | null;
}
