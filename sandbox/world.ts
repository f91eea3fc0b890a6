/*
 * Holds the whole state of the sandbox in memory, together with the clock that the rest of the
 * program reads. Stores and menus are derived from fixed seeds, and patches are laid over them on
 * the way out, so the seeds themselves don't change. Finished menus are cached, and a patch
 * empties that cache. A reset sets up the clock, the settings and the patches first and then fills
 * in guests and their past, which are dated from the clock. Setting the clock repeats that filling
 * as long as nobody has relied on the records.
 */
import type { Fields, Mode, Store, TimeMode } from './records.ts';
import { refusal } from './refusal.ts';
import { calendars, isOpen } from './rules/hours.ts';
import type { Moment } from './rules/hours.ts';
import { isDelivery } from './rules/modes.ts';
import { iso, offsetOf } from './rules/time.ts';
import { buildMenu } from './seed/build-menu.ts';
import type { BuiltMenu, MenuProduct } from './seed/build-menu.ts';
import { adminOptions, popUps } from './seed/content.ts';
import { demoGuests } from './seed/guests.ts';
import { giftCards } from './seed/payment.ts';
import type { GiftCard } from './seed/payment.ts';
import { CHAIN_MENU_STORE, STORES } from './seed/stores.ts';
import type { StoreSeed } from './seed/stores.ts';
import type { Basket, Guest, Mail, Order, ScanCode, Session, Settings, Trip } from './state.ts';

export type PatchKind = 'store' | 'product' | 'group' | 'option' | 'order' | 'basket' | 'content';

const INSTRUCTIONS: Record<Mode, string> = {
  pickup: 'Your order waits on the shelf beside the door.',
  curbside: 'Park in a numbered space and call us.',
  drivethru: 'Follow the lane for online orders.',
  dinein: 'Take any table. We bring your order to you.',
  delivery: 'One of our drivers brings your order.',
  dispatch: 'A courier brings your order.',
};

/** Lays fields over a record; null takes a field away. */
export function lay<T extends object>(record: T, patch: Fields | undefined): T {
  // Without a patch the caller gets the very same object, not a copy.
  if (!patch) return record;
  const laid = { ...record, ...patch };
  // Looks at the patch, not at the result, so a null that the record had by itself survives: { a:
  // 1, b: null } with the patch { a: null } gives { b: null }.
  return Object.fromEntries(Object.entries(laid).filter(([key]) => patch[key] !== null)) as T;
}

/** Everything that can change: one world to a server, back to its first day with `reset`. */
export class World {
  /**
   * The exclamation marks are needed because `reset` and `populate` assign these fields, which the
   * compiler doesn't follow from the constructor.
   */
  settings!: Settings;
  guests!: Map<string, Guest>;
  sessions!: Map<string, Session>;
  baskets!: Map<string, Basket>;
  orders!: Map<string, Order>;
  giftCards!: GiftCard[];
  checkoutTokens!: Map<string, { basket: string; guest: Guest | undefined }>;
  proxiedCards!: { transactionId: string; aliasCC: string; aliasCVV: string; token: string }[];
  scanCodes!: Map<string, ScanCode>;
  trips!: Map<string, Trip>;
  usedOnce!: Set<string>;
  resetTokens!: Map<string, string>;
  outbox!: Mail[];
  private content!: { options: Fields[]; popUps: Fields[] };
  /**
   * The key is the kind and the id with a space between, such as "store 1001".
   */
  private patches!: Map<string, Fields>;
  private menus!: Map<string, BuiltMenu>;
  /**
   * The instant at which the clock stands, or null while it runs.
   */
  private stopped!: number | null;
  /**
   * Milliseconds by which a running clock is ahead of real time.
   */
  private shift!: number;
  /**
   * The instant of the last reset or clock setting. Advancing the clock leaves it where it is, so
   * the rules for opening hours get both the present and its starting point.
   */
  private anchor!: number;
  private lastId!: number;
  /** False once a request or a patch has relied on the records. */
  untouched!: boolean;

  constructor() {
    this.reset();
  }

  /**
   * The clock fields come first because `populate` reads `now`. Settings and patches are cleared
   * here and not in `populate`, so they outlast a change of the clock.
   */
  reset(): void {
    this.stopped = null;
    this.shift = 0;
    this.anchor = Date.now();
    this.settings = { tokenSeconds: 1800, latency: 0, wallets: false, busy: [], lockReopened: false, closedBag: null };
    this.patches = new Map();
    this.menus = new Map();
    this.populate();
  }

  /** The first day, told from the present moment: "yesterday's order" is one day old. */
  private populate(): void {
    this.lastId = 1000;
    this.guests = new Map();
    this.sessions = new Map();
    this.baskets = new Map();
    this.orders = new Map();
    this.giftCards = giftCards();
    this.checkoutTokens = new Map();
    this.proxiedCards = [];
    this.scanCodes = new Map();
    this.trips = new Map();
    this.usedOnce = new Set();
    this.resetTokens = new Map();
    this.outbox = [];
    this.content = { options: adminOptions(this.now), popUps: popUps(this.now) };
    // Gets the world itself, so the collections have to exist by now. The flag is set after it, so
    // that seeding can't count as use.
    demoGuests(this);
    this.untouched = true;
  }

  // The clock

  get now(): number {
    // The sum binds tighter than `??`: the shift counts for a running clock only.
    return this.stopped ?? Date.now() + this.shift;
  }

  get moment(): Moment {
    return { now: this.now, anchor: this.anchor };
  }

  /**
   * Stops the clock at an instant, or lets it run in real time again. As long as nobody has used the world, its past
   * moves along, so that a test on a day of its own finds orders of the days before.
   */
  setClock(at: number | null): void {
    this.stopped = at;
    // Has to be zero before the next line reads `now`, or a clock set back to real time would keep
    // its old lead in the anchor.
    this.shift = 0;
    this.anchor = this.now;
    if (this.untouched) this.populate();
  }

  advanceClock(seconds: number): void {
    // Moves only the present. Guests, orders and sessions keep their instants and so grow older,
    // unlike after `setClock` on an unused world.
    if (this.stopped === null) this.shift += seconds * 1000;
    else this.stopped += seconds * 1000;
  }

  nextId(): number {
    return ++this.lastId;
  }

  // Patches

  patch(kind: PatchKind, id: string, fields: Fields): void {
    const key = `${kind} ${id}`;
    // Patches of one record add up, and the later value of a field wins. A null is kept, since
    // `lay` needs it to take the field away.
    this.patches.set(key, { ...this.patches.get(key), ...fields });
    // Menus have patches worked in when they are built, so all of them are built anew on the next
    // request.
    this.menus.clear();
  }

  patched<T extends object>(kind: PatchKind, record: T, ...ids: (string | number)[]): T {
    // Applies the patches in the order of the ids, so the last one wins. For content that means a
    // patch by id beats one by name or title.
    return ids.reduce((laid, id) => lay(laid, this.patches.get(`${kind} ${id}`)), record);
  }

  /** Admin options or pop-ups; tests patch them by id, name or title. */
  contentOf(kind: 'options' | 'popUps'): Fields[] {
    return this.content[kind].map((item) =>
      this.patched('content', item, String(item['name'] ?? item['title']), String(item['id'])),
    );
  }

  // Stores and menus

  seed(id: unknown): StoreSeed {
    // Takes ids from a path or a body alike: "1001" and 1001 find the same store. An unknown id
    // ends in a refusal, so callers never get undefined.
    const store = STORES.find((seed) => seed.id === Number(id));
    if (!store) throw refusal(900);
    return store;
  }

  /** The record of a store; `window` adds its opening hours for these days. */
  store(seed: StoreSeed, origin = '', window?: { from: string; to: string }): Store {
    const { id, extref, slug, name, modes } = seed;
    const delivers = modes.some(isDelivery);
    const timemodes: TimeMode[] = ['asap', 'advance'];
    // Taken out so that it can be merged field by field below; spread with the rest, it would
    // replace the whole nested object. The remaining fields override the defaults of the record.
    const { quorva, ...set } = seed.set;
    const record: Store = {
      id,
      extref,
      slug,
      name,
      storename: name,
      streetaddress: seed.street,
      city: seed.city,
      state: seed.state,
      zip: seed.zip,
      country: 'US',
      telephone: seed.phone,
      latitude: seed.latitude,
      longitude: seed.longitude,
      utcoffset: offsetOf(this.now, seed.zone),
      isavailable: true,
      supportsonlineordering: true,
      iscurrentlyopen: isOpen(seed, 'business', this.now, this.moment),
      canpickup: modes.includes('pickup'),
      supportscurbside: modes.includes('curbside'),
      supportsdrivethru: modes.includes('drivethru'),
      supportsdinein: modes.includes('dinein'),
      candeliver: modes.includes('delivery'),
      supportsdispatch: modes.includes('dispatch'),
      supportedtimemodes: timemodes,
      advanceorderdays: 6,
      acceptsordersbeforeopening: false,
      acceptsordersuntilclosing: false,
      supportsbaskettransfers: true,
      supportsmanualfire: false,
      allowhandoffchoiceatmanualfire: false,
      minimumdeliveryorder: 0,
      deliveryfee: delivers ? 3.99 : 0,
      maximumpayinstoreorder: 0,
      supportstip: true,
      supportscoupons: true,
      supportsloyalty: true,
      supportssplitpayments: true,
      supportsguestordering: true,
      supportsspecialinstructions: true,
      specialinstructionsmaxlength: null,
      supportsproductrecipientnames: true,
      availabilitymessage: null,
      customerfacingmessage: null,
      hideFromSearch: false,
      is_coming_soon: false,
      customfields: [],
      labels: modes.map((mode) => ({ key: `${mode}_instructions`, value: INSTRUCTIONS[mode] })),
      ...(window && { calendars: { calendar: calendars(seed, window.from, window.to, this.moment) } }),
      quorva: { calendars_source: 'olo', ...quorva, ...(seed.redirects && { redirect: `${origin}/sandbox-away` }) },
      ...set,
    };
    // Comes last, so a patch beats both the defaults and the seed's own settings.
    return this.patched('store', record, id);
  }

  menu(store: StoreSeed, mode: Mode, catering = store.catering): BuiltMenu {
    // A store whose factor is 1 charges the same either way, so its modes share one cached menu.
    const delivered = isDelivery(mode) && store.deliveryFactor !== 1;
    const key = `${store.id} ${catering} ${delivered}`;
    let menu = this.menus.get(key);
    if (!menu) {
      menu = buildMenu(store, catering, delivered, (kind, ids, record) => this.patched(kind, record, ...ids));
      this.menus.set(key, menu);
    }
    return menu;
  }

  /** The menu product of an id, at the prices of a mode. Only the chain-wide store holds both menus. */
  product(id: number, mode: Mode): MenuProduct | undefined {
    // Undoes the way ids are built: 1001027 / 1000, rounded down, is store 1001. If there is no
    // such store, the result is undefined instead of a refusal.
    const store = STORES.find((seed) => seed.id === Math.floor(id / 1000));
    const menus = store?.id === CHAIN_MENU_STORE ? [false, true] : [store?.catering];
    return store && menus.map((catering) => this.menu(store, mode, catering).products.get(id)).find(Boolean);
  }

  mail(to: string, subject: string, link: string | null): void {
    this.outbox.push({ to, subject, link, at: iso(this.now) });
  }
}
