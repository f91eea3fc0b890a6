import { settingsStore } from '../../settings/settings-store';
import { toUSD } from '../../util/numbers';
import { OffsetDate } from '../../util/time/offset-date';
import { BaseModel, type Source } from '../base-model';
import type { BasketFacts, Coupon, LineFacts, RefusedLine } from './basket-facts';
import { BasketProduct } from './basket-product';
import type { CustomFieldValue } from './custom-field-value';
import { DeliveryAddress } from '../places/delivery-address';
import { Discount } from './discount';
import { Donation } from './donation';
import { Fee } from './fee';
import { LoyaltyReward } from '../loyalty/loyalty-reward';
import { linesKnown } from './lines-known';
import { findProductByProperty } from '../menu/menu-search';
import { withModels } from '../model-conversion';
import { Product } from '../menu/product';
import type { Restaurant } from '../stores/restaurant';
import { clockNow, clockOffset } from '../stores/store-clock';

const CALENDARS: Record<string, string> = {
  delivery: 'delivery',
  dispatch: 'dispatch',
  curbside: 'curbsidepickup',
  drivethru: 'drivethru',
  pickup: 'carryout',
};

/** The guest's open order at one store. The API answers each change with a new one. */
export class Basket extends BaseModel {
  static readonly ASAP = 'asap';
  static readonly LATER = 'later';
  static readonly MODE_PICKUP = 'pickup';
  static readonly MODE_DISPATCH = 'dispatch';
  static readonly MODE_CURBSIDE = 'curbside';
  static readonly MODE_DELIVERY = 'delivery';
  static readonly MODE_DRIVE_THRU = 'drivethru';

  id?: string;
  vendorid?: number;
  restaurant?: Restaurant;
  restaurantExtRef?: string | null;
  products: BasketProduct[] = [];
  /** "pickup", "curbside", "drivethru", "dinein", "delivery" by the store or "dispatch" by a delivery service. */
  deliverymode?: string;
  /** "asap", "later", "advance", or "manualfire": held until the guest asks for it. */
  timemode = '';
  timewanted?: OffsetDate | null;
  readytime?: OffsetDate | null;
  earliestreadytime?: OffsetDate | null;
  leadtimeestimateminutes?: number;
  appliedrewards?: LoyaltyReward[];
  discounts?: Discount[];
  discount?: number;
  coupon?: Coupon | null;
  coupondiscount?: number;
  discountlabel?: string;
  deliveryaddress?: DeliveryAddress | null;
  customfields?: CustomFieldValue[];
  tip?: number;
  allowstip?: boolean;
  fees?: Fee[];
  totalfees?: number;
  donations?: Donation[];
  salestax?: number;
  subtotal?: number;
  total?: number;
  customerhandoffcharge?: number;
  /** The platform's own block: facts on the lines, and suggested products. */
  quorva?: BasketFacts;
  crosssell: Product[] = [];
  /** Names of the products that a move to another store left behind. */
  itemsnottransferred: string[] = [];
  isExclusive = false;
  /** Only on the answer to adding or changing lines. */
  errors?: RefusedLine[];
  /** The placed order that this basket changes, which only the app knows; empty when a guest who has left had placed it. */
  reopenedOrder?: string;
  /** While `reopenedOrder` is on trial: the guest's own bag, or null for none, which is stored in place of this one. */
  standsInFor?: Basket | null;
  /** See `linesKnown`. */
  linesUnread?: boolean;

  constructor(source?: Source<Basket>) {
    super();
    const copy = withModels(source, {
      products: BasketProduct,
      appliedrewards: LoyaltyReward,
      deliveryaddress: DeliveryAddress,
      discounts: Discount,
      fees: Fee,
      donations: Donation,
    });
    if (!copy) return;
    copy.products ??= [];
    setTimes(copy);
    if (copy.restaurant) copy.restaurantExtRef = copy.restaurant.extref;
    if (copy.tip) copy.tip = toUSD(copy.tip);
    if (copy.appliedrewards?.length) copy.discountlabel = copy.appliedrewards[0].label;
    if (copy.discounts?.length) {
      copy.coupondiscount = copy.discounts[0].amount;
      if (copy.coupon) copy.discountlabel = copy.coupon.couponcode;
    }
    if (copy.quorva?.cross_sell) copy.crosssell = copy.quorva.cross_sell;
    if (copy.crosssell) {
      const ids = new Set<unknown>();
      const isFirst = ({ id }: Product) => !ids.has(id) && !!ids.add(id);
      copy.crosssell = copy.crosssell.filter(isFirst).map((product: Product) => new Product(product));
    }
    this.initialize(copy);
  }

  static isPickupMode(mode: string | null | undefined): boolean {
    return mode === Basket.MODE_PICKUP || mode === Basket.MODE_CURBSIDE;
  }

  getDeliveryMode(): string | undefined {
    return this.deliverymode;
  }

  isDelivery(): boolean {
    return this.isDispatch() || this.isInHouseDelivery();
  }

  isInHouseDelivery(): boolean {
    return this.deliverymode === Basket.MODE_DELIVERY;
  }

  isDispatch(): boolean {
    return this.deliverymode === Basket.MODE_DISPATCH;
  }

  /** Counts drive-through, which an order does not. */
  isPickup(): boolean {
    return this.isInStorePickup() || this.isCurbside() || this.isDriveThru();
  }

  isInStorePickup(): boolean {
    return this.deliverymode === Basket.MODE_PICKUP;
  }

  isCurbside(): boolean {
    return this.deliverymode === Basket.MODE_CURBSIDE;
  }

  isDriveThru(): boolean {
    return this.deliverymode === Basket.MODE_DRIVE_THRU;
  }

  inASAPMode(): boolean {
    return this.timemode === Basket.ASAP || (this.inManualFireMode() && !this.timewanted);
  }

  inLaterMode(): boolean {
    return this.timemode === 'advance' || this.timemode === Basket.LATER;
  }

  inManualFireMode(): boolean {
    return this.timemode === 'manualfire';
  }

  /** The type of the store's calendar that this order keeps to. */
  getCalendarKey(): string {
    return CALENDARS[this.deliverymode ?? ''] ?? 'business';
  }

  /** Now on the store's clock. */
  getCurrentTime(): OffsetDate {
    return clockNow(clockOffset(this.restaurant));
  }

  /** The time the guest has chosen, else now. */
  getTimeWanted(): OffsetDate {
    return this.timeOf(this.timewanted);
  }

  getEarliestReadyTime(): OffsetDate {
    return this.timeOf(this.earliestreadytime);
  }

  /** The product that must be ordered alone, if one is in the basket. */
  exclusiveProduct(): LineFacts | Product | null {
    const facts = this.quorva?.products;
    if (!facts?.length) return null;
    return (
      facts.find((product) => product.isExclusive === true) ??
      this.products.find((line) => line.categoryProduct?.isExclusive)?.categoryProduct ??
      null
    );
  }

  /** All lines, or those that guests see: what costs money, or is on the menu outside hidden categories. Unknown without a menu. */
  getTotalProducts(all = false): number | undefined {
    if (all || !this.products.length) return this.products.length;
    const menu = this.restaurant?.menu;
    if (!menu) return undefined;
    return this.products.filter((line) => {
      const category = findProductByProperty('id', line.productId, menu)?.category;
      return line.totalcost || (category && !category.hiddenCategory());
    }).length;
  }

  /** Known to hold nothing: lines that were not read yet count as food. */
  isEmpty(): boolean {
    return !this.products?.length && linesKnown(this);
  }

  /** The same order as if it stood at another store: the wanted time stays on the clock, "now" is that store's. */
  atStore(store: Restaurant): Basket {
    return new Basket({ ...this, restaurant: store, vendorid: store.id });
  }

  private timeOf(value: unknown): OffsetDate {
    return OffsetDate.from(value, clockOffset(this.restaurant)) ?? this.getCurrentTime();
  }
}

/**
 * Puts the times on the store's clock. An answer of the API, told by its own form of times, also gets its earliest ready
 * time moved: that time is meant for the lines it has, and an empty basket needs a few minutes to be filled.
 */
function setTimes(copy: Partial<Basket>): void {
  const offset = clockOffset(copy.restaurant);
  const fromApi = /^\d{8} /.test(String(copy.earliestreadytime));
  for (const field of ['timewanted', 'readytime', 'earliestreadytime'] as const) {
    if (copy[field]) copy[field] = OffsetDate.from(copy[field], offset);
  }
  if (!fromApi) return;

  const lead = copy.leadtimeestimateminutes!;
  let minutes = 0;
  if (!copy.products?.length) minutes += lead < 15 ? 16 : 1;
  const soonest = settingsStore.orderTimeOffsetMinutes ?? 0;
  if (settingsStore.offsetOrderTime && lead < soonest && Basket.isPickupMode(copy.deliverymode)) {
    minutes += soonest - lead;
    copy.leadtimeestimateminutes = soonest;
  }
  const fromReadyTime = copy.readytime && copy.timemode === Basket.ASAP;
  copy.earliestreadytime = (fromReadyTime ? copy.readytime : copy.earliestreadytime)!.add(minutes, 'minute');
  if (fromReadyTime) copy.readytime = copy.earliestreadytime;
}
