/*
 * Turns a placed order into a model with nested models and times on the store's clock. The
 * constructor works on a copy of the source: it converts the nested records, then the times, then
 * looks for a wanted time among the custom fields, and hands over the result last. The mode
 * methods compare `deliverymode` and `timemode` with fixed words; for manual-fire orders the flag
 * set in the constructor decides between as soon as possible and later.
 */
import { OffsetDate } from '../../util/time/offset-date';
import { BaseModel, type Source } from '../base-model';
import type { Coupon } from '../basket/basket-facts';
import { BasketProduct } from '../basket/basket-product';
import { CustomFieldValue } from '../basket/custom-field-value';
import { DeliveryAddress } from '../places/delivery-address';
import { DeliveryStatus } from './delivery-status';
import { Discount } from '../basket/discount';
import { Fee } from '../basket/fee';
import type { LoyaltyReward } from '../loyalty/loyalty-reward';
import { withModels } from '../model-conversion';
import { STATUS_SCHEDULED } from './order-status';
import type { Restaurant } from '../stores/restaurant';
import { clockNow, clockOffset } from '../stores/store-clock';
import { TaxLine } from '../basket/tax-line';

/** An order that has been placed. */
export class Order extends BaseModel {
  id: string | null = null;
  /** The ordering service's own id. */
  oloid: string | null = null;
  orderref: string | null = null;
  /** "Scheduled", "Completed", "Canceled", "Pending Manual Fire" and others of the ordering service. */
  status: string | null = null;
  vendorid: number | null = null;
  vendorname: string | null = null;
  vendorextref: string | null = null;
  restaurant: Restaurant | null = null;
  deliverymode: string | null = null;
  mode: string | null = null;
  timemode: string | null = null;
  /** The API's text as long as the store is unknown, like `readytime`. */
  timeplaced: OffsetDate | null = null;
  readytime?: OffsetDate | null;
  leadtimeestimateminutes?: number;
  products: BasketProduct[] | null = null;
  unavailableproducts: BasketProduct[] | null = null;
  taxes: TaxLine[] | null = null;
  deliveries: DeliveryStatus[] | null = null;
  discounts: Discount[] | null = null;
  discount: number | null = null;
  coupon?: Coupon | null;
  appliedrewards?: LoyaltyReward[] | null;
  customfields: CustomFieldValue[] | null = null;
  deliveryaddress: DeliveryAddress | null = null;
  fees?: Fee[];
  subtotal: number | null = null;
  salestax: number | null = null;
  tip: number | null = null;
  total: number | null = null;
  customerhandoffcharge: number | null = null;
  iseditable: boolean | null = null;
  /** Where the guest is, for curbside and dine-in. */
  arrivalstatus: string | null = null;
  hasolopass: boolean | null = null;
  posreferenceresponse: unknown = null;
  billingaccountid: string | number | null = null;
  billingaccountids: (string | number)[] | null = null;
  error: string | null = null;
  success: boolean | null = null;
  /** A manual-fire order that the guest wants at a certain time. */
  manualFireAsScheduledTime = false;

  constructor(source?: Source<Order>) {
    super();
    const copy = withModels(source, {
      products: BasketProduct,
      unavailableproducts: BasketProduct,
      taxes: TaxLine,
      deliveries: DeliveryStatus,
      discounts: Discount,
      customfields: CustomFieldValue,
      deliveryaddress: DeliveryAddress,
      fees: Fee,
    });
    // `withModels` gives null without a source; the order then keeps the defaults of its fields.
    if (!copy) return;
    const offset = clockOffset(copy.restaurant);
    // Without a store the times stay text, whatever their declared type says.
    // `LastSessionOrder.isLongOver` allows for this and reads them with the offset of the basket's
    // store.
    if (copy.restaurant) {
      if (copy.timeplaced) copy.timeplaced = OffsetDate.from(copy.timeplaced, offset);
      if (copy.readytime) copy.readytime = OffsetDate.from(copy.readytime, offset);
    }
    // The first field that has both the label and a value counts, so an empty "timewanted" is
    // passed over.
    const scheduled = copy.customfields?.find(
      (field: CustomFieldValue) => field.label === 'timewanted' && field.value,
    )?.value;
    // The wanted time replaces the `readytime` converted above, so this step has to follow it. It
    // also runs when the store is unknown. The flag is set whatever the `timemode`, but
    // `inASAPMode` and `inLaterMode` heed it only for "manualfire".
    if (scheduled) {
      copy.readytime = OffsetDate.from(scheduled, offset);
      copy.manualFireAsScheduledTime = true;
    }
    // Has to run here and not in the base constructor: field initializers run right after
    // `super()`, so the defaults above would overwrite values set earlier.
    this.initialize(copy);
  }

  getDeliveryMode(): string | null {
    return this.deliverymode;
  }

  /**
   * True for both "dispatch" and "delivery"; `isDispatch` tells the first from the second.
   */
  isDelivery(): boolean {
    return this.isDispatch() || this.deliverymode === 'delivery';
  }

  isDispatch(): boolean {
    return this.deliverymode === 'dispatch';
  }

  /** Leaves out drive-through, which a basket counts. */
  isPickup(): boolean {
    return this.isInStorePickup() || this.isCurbside();
  }

  isInStorePickup(): boolean {
    return this.deliverymode === 'pickup';
  }

  isCurbside(): boolean {
    return this.deliverymode === 'curbside';
  }

  isDriveThru(): boolean {
    return this.deliverymode === 'drivethru';
  }

  /**
   * A "manualfire" order without a "timewanted" value counts as ASAP; with one, it counts as later
   * instead. Without a `timemode`, both this and `inLaterMode` are false.
   */
  inASAPMode(): boolean {
    return this.timemode === 'asap' || (this.inManualFireMode() && !this.manualFireAsScheduledTime);
  }

  inLaterMode(): boolean {
    return (
      this.timemode === 'advance' ||
      this.timemode === 'later' ||
      (this.inManualFireMode() && this.manualFireAsScheduledTime)
    );
  }

  inManualFireMode(): boolean {
    return this.timemode === 'manualfire';
  }

  /**
   * Goes by the `status` of the ordering service, not by `timemode`: an "advance" order whose
   * status has moved on to "In Progress" is no longer scheduled here, though `inLaterMode` stays
   * true.
   */
  isScheduledOrder(): boolean {
    return this.status === STATUS_SCHEDULED;
  }

  /** Now on the store's clock. */
  getCurrentTime(): OffsetDate {
    return clockNow(clockOffset(this.restaurant));
  }
}
