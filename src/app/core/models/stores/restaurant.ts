import { settingsStore } from '../../settings/settings-store';
import { OffsetDate } from '../../util/time/offset-date';
import { BaseModel, type Source } from '../base-model';
import { Calendar } from './calendar';
import type { CalendarRange } from './calendar-range';
import { Menu } from '../menu/menu';
import { withModels } from '../model-conversion';
import { RestaurantCustomField } from './restaurant-custom-field';
import { WEEKDAYS } from '../menu/weekly-windows';

const DIRECTIONS = 'https://www.google.com/maps/dir/?api=1';
const DAY = 24 * 3_600_000;

export interface HoursToday {
  start?: OffsetDate;
  end?: OffsetDate;
  /** The start of the day's first range. */
  opening?: OffsetDate;
  hasHoursToday: boolean;
  openNow: boolean;
}

/** The platform's own block of a store. */
export interface StoreFacts {
  /** Where the hours come from; "olo" is the ordering service. */
  calendars_source?: string;
  /** A page to order on instead; read it with `leaveAddress`. */
  redirect?: string;
  about_this_store?: string;
  yext_landing_page?: string;
  primary_pci_provider?: string;
}

export interface HoursLabel {
  day: string;
  hours: string;
}

/** One store of the brand: where it is, what it offers, when it is open and, once loaded, its menu. */
export class Restaurant extends BaseModel {
  id: number | null = null;
  extref: string | null = null;
  /** The store's part of page addresses. */
  slug: string | null = null;
  name: string | null = null;
  storename: string | null = null;
  brand: string | null = null;
  streetaddress: string | null = null;
  crossstreet: string | null = null;
  /** A store's own code is `zip`; these two count where a record has them all the same. */
  building?: string;
  zipcode?: string;
  city: string | null = null;
  state: string | null = null;
  zip: string | null = null;
  country: string | null = null;
  telephone: string | null = null;
  latitude: number | null = null;
  longitude: number | null = null;
  url: string | null = null;
  mobileurl: string | null = null;
  /** Hours from UTC, negative to the west. */
  utcoffset: number | null = null;
  /** From the place searched for; only on results of a search. */
  distance: number | null = null;
  created_at: string | null = null;
  updated_at: string | null = null;
  metadata: unknown = null;
  header_image_url: string | null = null;
  deliveryarea: unknown = null;
  'dispatch-distance': number | null = null;

  canpickup: boolean | null = null;
  supportscurbside: boolean | null = null;
  supportsdrivethru: boolean | null = null;
  supportsdinein: boolean | null = null;
  /** The store delivers itself. */
  candeliver: boolean | null = null;
  /** A delivery service comes for the orders. */
  supportsdispatch: boolean | null = null;
  supportsonlineordering: boolean | null = null;
  isavailable: boolean | null = null;
  availabilitymessage: string | null = null;
  supportsbaskettransfers: boolean | null = null;
  supportedtimemodes: string[] = [];
  supportsmanualfire: boolean | null = null;
  allowhandoffchoiceatmanualfire: boolean | null = null;
  advanceorderdays: number | null = null;
  acceptsordersbeforeopening: boolean | null = null;
  acceptsordersuntilclosing?: boolean;
  /** As the API saw it when it answered; `isOpen` is worked out from the hours. */
  iscurrentlyopen?: boolean;
  minimumdeliveryorder: number | null = null;
  /** 0: no limit. */
  maximumpayinstoreorder: number | null = null;
  supportstip: boolean | null = null;
  supportssplitpayments: boolean | null = null;
  supportsproductrecipientnames: boolean | null = null;
  specialinstructionsmaxlength: number | null = null;
  hasolopass: boolean | null = null;
  supportedcardtypes: unknown = null;
  supportscoupons: boolean | null = null;
  supportsfeedback: boolean | null = null;
  supportsgrouporders: boolean | null = null;
  supportsguestordering: boolean | null = null;
  supportsloyalty: boolean | null = null;
  supportsnationalmenu: boolean | null = null;
  supportsspecialinstructions: boolean | null = null;
  requiresphonenumber: boolean | null = null;
  productrecipientnamelabel: string | null = null;
  advanceonly: boolean | null = null;
  is_coming_soon: boolean | null = null;
  customerfacingmessage: string | null = null;
  deliveryfee: number | null = null;

  calendars: Calendar[] | null = null;
  customfields: RestaurantCustomField[] = [];
  /** Notices of the store; handoff instructions have keys like "curbside_instructions". */
  labels?: { key: string; value: string }[];
  menu: Menu | null = null;
  quorva: StoreFacts | null = null;
  hideFromSearch = false;
  /** The favourite that the loyalty profile names; guests cannot remove it here. */
  externalFavorite = false;
  directionsURL = DIRECTIONS;

  isOpen: boolean | null = null;
  /** The week from Sunday on. */
  carryoutHoursLabel?: HoursLabel[];
  dispatchHoursLabel?: HoursLabel[];
  hasHoursForToday?: boolean;
  hoursLabelToday?: string;

  constructor(source?: Source<Restaurant>) {
    super();
    const copy = withModels(source, { customfields: RestaurantCustomField });
    if (!copy) return;
    const calendars = (copy.calendars as { calendar?: unknown } | null)?.calendar ?? copy.calendars;
    if (Array.isArray(calendars)) {
      copy.calendars = calendars.map((entry) =>
        entry instanceof Calendar ? entry : new Calendar({ ...entry, utcoffset: copy.utcoffset }),
      );
    }
    if (copy.latitude != null && copy.longitude != null) {
      copy.directionsURL = encodeURI(`${DIRECTIONS}&destination=${copy.latitude},${copy.longitude}`);
    }
    if (copy.isavailable !== true) copy.supportsonlineordering = false;
    const messages = settingsStore.availabilityMessages ?? {};
    if (copy.availabilitymessage != null && Object.hasOwn(messages, copy.availabilitymessage))
      copy.availabilitymessage = messages[copy.availabilitymessage];
    this.initialize(copy);
    if (copy.menu && !(copy.menu instanceof Menu)) this.menu = new Menu({ ...(copy.menu as object), restaurant: this });
    if (Array.isArray(this.calendars)) this.initializeHours();
  }

  getGenericID(): string {
    return `location${this.id}`;
  }

  canDeliver(): boolean {
    return !!(this.supportsdispatch || this.candeliver);
  }

  /** The mode that a delivery from here is ordered with. */
  getDeliveryMode(): 'delivery' | 'dispatch' | 'pickup' {
    if (this.candeliver) return 'delivery';
    return this.supportsdispatch ? 'dispatch' : 'pickup';
  }

  /** For display: "delivery" also stands for stores that only dispatch. */
  getSupportedHandoffModes(includeDelivery = false): string[] {
    const modes: [string, unknown][] = [
      ['pickup', this.canpickup],
      ['curbside', this.supportscurbside],
      ['drivethru', this.supportsdrivethru],
      ['dinein', this.supportsdinein],
      ['delivery', includeDelivery && this.canDeliver()],
    ];
    return modes.filter(([, supported]) => supported).map(([mode]) => mode);
  }

  getHoursFrom(type: string): Calendar | null {
    return (Array.isArray(this.calendars) && this.calendars.find((calendar) => calendar.type === type)) || null;
  }

  getHours(type: string): Calendar | null {
    return this.getHoursFrom(type);
  }

  getBusinessHours(): Calendar | null {
    return this.getHoursFrom('business');
  }

  getDeliveryHours(): Calendar | null {
    return this.getHoursFrom('delivery');
  }

  getDispatchHours(): Calendar | null {
    return this.getHoursFrom('dispatch');
  }

  /**
   * The range that the store is open in, whenever it began; else the next that starts today on the store's calendar, else today's
   * last. Stores that close for the afternoon have two ranges a day.
   */
  getHoursForToday(type = 'business'): HoursToday {
    const now = OffsetDate.at(Date.now(), this.utcoffset ?? 0);
    const midnight = now.startOf('day').valueOf();
    const ranges = (this.getHoursFrom(type)?.ranges ?? []).filter(hasTimes);
    const open = ranges.find((range) => now.isBetween(range.start, range.end));
    const day = ranges
      .filter(({ start }) => start.valueOf() >= midnight && start.valueOf() < midnight + DAY)
      .sort(byStart);
    const today = open ?? day.find(({ start }) => start.isAfter(now)) ?? day.at(-1);
    if (!today) return { hasHoursToday: false, openNow: false };
    return {
      start: today.start,
      end: today.end,
      opening: (day[0] ?? today).start,
      hasHoursToday: true,
      openNow: !!open,
    };
  }

  isOpenForBusiness(): boolean {
    return this.getHoursForToday().openNow;
  }

  /** Orders are taken while the store is open, and before it opens. */
  isOpenNowOrLaterToday(): boolean {
    const { openNow, start } = this.getHoursForToday();
    return openNow || (!!start && start.valueOf() > Date.now());
  }

  determineIfOpen(): void {
    this.isOpen = this.isOpenForBusiness();
  }

  getLabel(range: Pick<CalendarRange, 'start' | 'end'> | HoursToday | null | undefined): string {
    const hoursFrom = this.quorva?.calendars_source;
    if (hoursFrom && hoursFrom !== 'olo') return ''; // the ordering service's hours would contradict the store's own
    if (!range || !hasTimes(range)) return 'Closed';
    const fromMidnight = isMidnight(range.start);
    const toMidnight = isMidnight(range.end);
    if (fromMidnight && toMidnight) return '24 hours';
    return `${range.start.format('h:mm A')} to ${toMidnight ? 'midnight' : range.end.format('h:mm A')}`;
  }

  /** The entry of a range, or that of a day without one. */
  getLabelObj(range: CalendarRange | string): HoursLabel {
    if (typeof range === 'string') return { day: range, hours: this.getLabel(null) };
    return { day: range.start!.format('dddd'), hours: this.getLabel(range) };
  }

  /** Each weekday with all its ranges; of a calendar that reaches further than a week, the first such day counts. */
  generateLabels(type: string): HoursLabel[] {
    const ranges = (this.getHoursFrom(type)?.ranges ?? []).filter(hasTimes).sort(byStart);
    return WEEKDAYS.map((day) => {
      const first = ranges.find((range) => range.weekday === day.slice(0, 3));
      if (!first) return this.getLabelObj(day);
      const labels = ranges.filter(({ start }) => start.isSameDay(first.start)).map((range) => this.getLabel(range));
      return { ...this.getLabelObj(first), hours: [...new Set(labels)].join(', ') };
    });
  }

  initializeHours(): void {
    this.carryoutHoursLabel = this.generateLabels('business');
    this.dispatchHoursLabel = this.generateLabels(this.candeliver ? 'delivery' : 'dispatch');
    const today = this.getHoursForToday();
    this.hasHoursForToday = today.hasHoursToday;
    this.hoursLabelToday = this.getLabel(today);
    this.isOpen = today.openNow;
  }
}

function hasTimes<T extends { start?: unknown; end?: unknown }>(
  range: T,
): range is T & { start: OffsetDate; end: OffsetDate } {
  return range.start instanceof OffsetDate && range.end instanceof OffsetDate;
}

function byStart(one: { start: OffsetDate }, other: { start: OffsetDate }): number {
  return one.start.valueOf() - other.start.valueOf();
}

function isMidnight(time: OffsetDate): boolean {
  return time.get('hour') === 0 && time.get('minute') === 0;
}
