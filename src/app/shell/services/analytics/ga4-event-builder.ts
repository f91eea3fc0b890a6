/*
 * Translates the app's events into a name with flat params, the shape Firebase Analytics takes.
 * The class holds no state, so a result depends on the event passed in, the vendor name from the
 * settings and the fixed currency. Events about several bag lines go through one helper that
 * builds the items and their summed value together, so the two can't disagree. Events about a
 * single menu product use the item helper directly. Null marks an event that has no counterpart
 * here.
 */
import type { AccountCreatedEvent } from '../../../core/models/events/account-created-event';
import type { AccountLoginEvent } from '../../../core/models/events/account-login-event';
import type { AccountUpdatedEvent } from '../../../core/models/events/account-updated-event';
import type { AddedToBasketEvent } from '../../../core/models/events/added-to-basket-event';
import type { CartViewedEvent } from '../../../core/models/events/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../../core/models/events/checkout-clicked-event';
import type { CheckoutEvent } from '../../../core/models/events/checkout-event';
import type { DiscountAddedEvent } from '../../../core/models/events/discount-added-event';
import type { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import type { LocationSearchedEvent } from '../../../core/models/events/location-searched-event';
import type { MenuViewedEvent } from '../../../core/models/events/menu-viewed-event';
import type { OrderCancelledEvent } from '../../../core/models/events/order-cancelled-event';
import type { ProductClickedEvent } from '../../../core/models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../../../core/models/events/product-impression-event';
import type { ProductViewedEvent } from '../../../core/models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../../core/models/events/removed-from-basket-event';
import type { StoreViewedEvent } from '../../../core/models/events/store-viewed-event';
import { settingsStore } from '../../../core/settings/settings-store';
import type { AnalyticsEventBuilder, OutgoingEvent } from './analytics-event-builder';
import { asTracked, placeOf, type TrackedProduct, valueOf } from './event-facts';

/**
 * The code is attached to the amounts as they stand; nothing in this builder converts them.
 */
const currency = 'USD';

/** Builds plain GA4 events for Firebase Analytics, without facts of the open basket. */
export class GA4EventBuilder implements AnalyticsEventBuilder {
  /**
   * The purchase is already reported by checkoutConversion, so the confirmation adds no second
   * event.
   */
  confirmation(): null {
    return null;
  }

  pageViewed(): null {
    return null;
  }

  startOrder(): null {
    return null;
  }

  /**
   * One event covers all lines added together, and its value is their sum: two at 4.50 and one at
   * 3.00 give 12.
   */
  addedToBasket(events: AddedToBasketEvent[]): OutgoingEvent {
    return { name: 'add_to_cart', params: trade(events) };
  }

  removedFromBasket(events: RemovedFromBasketEvent[]): OutgoingEvent {
    return { name: 'remove_from_cart', params: trade(events) };
  }

  /**
   * Only menu facts go into the item, so it has no price or quantity, and the event has no value.
   */
  productClicked(event: ProductClickedEvent): OutgoingEvent {
    return { name: 'select_item', params: { item_list_name: event.list, items: [productItem(event)] } };
  }

  productImpressions(events: ProductImpressionEvent[]): OutgoingEvent {
    // Places count from 1, so position 0 becomes index 1. The item facts spread after it hold no
    // index of their own and can't overwrite it.
    const items = events.map((event) => ({ index: placeOf(event.position), ...productItem(event) }));
    // The list name is taken from the last event, so one call should hold impressions of one list.
    // An empty call gives an empty name and no items.
    return { name: 'view_item_list', params: { item_list_name: events.at(-1)?.list ?? '', items } };
  }

  productViewed(event: ProductViewedEvent): OutgoingEvent {
    // The value is the menu's cost, since the summing helper counts bag lines only and would give
    // 0 for a product that isn't in the bag.
    return { name: 'view_item', params: { currency, items: [productItem(event)], value: event.categoryProduct?.cost } };
  }

  checkoutClicked({ products }: CheckoutClickedEvent): OutgoingEvent {
    return { name: 'begin_checkout', params: trade(products) };
  }

  checkoutConversion({ location: store, lastSessionOrder, products, paymentType }: CheckoutEvent): OutgoingEvent {
    const order = lastSessionOrder?.orderResponse;
    // Taken from the basket kept with the last order, not from the event's products. It serves
    // twice below: as it is under coupon, and with a fallback text under discount_name.
    const coupon = lastSessionOrder?.basket?.discountlabel;
    // The value comes from the event's products alone; shipping and tax are reported beside it and
    // aren't part of it. The fallbacks use "or" rather than a null check, so a discount of 0 or an
    // empty label also becomes "no discount".
    const params = {
      coupon,
      ...trade(products),
      handoff_mode: order?.deliverymode,
      shipping: order?.customerhandoffcharge,
      tax: order?.taxes?.[0]?.tax ?? 0,
      transaction_id: order?.oloid,
      discount_name: coupon || 'no discount',
      discount_amount: order?.discount || 'no discount',
      location: store?.name,
      payment_type: paymentType || 'Unspecified',
    };
    return { name: 'purchase', params };
  }

  orderCancelled({ orderResponse: order }: OrderCancelledEvent): OutgoingEvent {
    // The cancelled order brings its own lines, which are wrapped as tracked entries only to sum
    // them; no items are sent. With no order the value is 0, and transaction_id, which ties the
    // refund to its purchase, is undefined.
    const params = {
      coupon: order?.discount,
      currency,
      shipping: order?.customerhandoffcharge,
      tax: order?.taxes?.[0]?.tax ?? 0,
      transaction_id: order?.oloid,
      value: valueOf(asTracked(order?.products)),
    };
    return { name: 'refund', params };
  }

  accountCreated({ type }: AccountCreatedEvent): OutgoingEvent {
    return { name: 'sign_up', params: { method: type } };
  }

  accountLogin({ type }: AccountLoginEvent): OutgoingEvent {
    return { name: 'login', params: { method: type } };
  }

  accountUpdated({ type }: AccountUpdatedEvent): OutgoingEvent {
    return { name: 'account_updated', params: { method: type } };
  }

  locationSearched({ term, orderType }: LocationSearchedEvent): OutgoingEvent {
    return { name: 'search', params: { search_term: term, order_type: orderType } };
  }

  storeViewed({ location: store }: StoreViewedEvent): OutgoingEvent {
    return { name: 'location_view', params: { location_id: store?.extref } };
  }

  genericTrackingEvent({ event_name, event, params, category, action, label }: GenericTrackingEvent): OutgoingEvent {
    // event_name wins over event. Given params replace category, action and label altogether, even
    // when they are an empty object; the three are sent only if params is null or undefined. So
    // event "test" with params holding example "a" gives the name "test" and that one param.
    return { name: event_name ?? event, params: params ?? { category, action, label } };
  }

  cartViewed({ products }: CartViewedEvent): OutgoingEvent {
    return { name: 'view_cart', params: trade(products) };
  }

  menuViewed({ handoffMode, locationName }: MenuViewedEvent): OutgoingEvent {
    return { name: 'view_menu', params: { handoff_mode: handoffMode, location_name: locationName } };
  }

  /** Named by what the bag calls it: "promo_applied" or "reward_applied". */
  discountAdded({ discount_event, ...discount }: DiscountAddedEvent): OutgoingEvent {
    // Only these three are passed on. Anything else the event holds, such as discount_id, stays
    // out of the params.
    const { discount_name, discount_amount, loyalty_value } = discount;
    return { name: discount_event, params: { discount_name, discount_amount, loyalty_value } };
  }
}

/**
 * Reads the menu side of an entry. Without a menu product the brand remains and the other fields
 * are undefined.
 */
function productItem({ categoryProduct: product }: TrackedProduct) {
  return {
    item_brand: settingsStore.vendorName,
    item_category: product?.category?.name,
    item_id: product?.chainproductid,
    item_name: product?.name,
  };
}

/**
 * The default stands in for an undefined list only, so callers must not pass null. An undefined
 * list gives no items and the value 0.
 */
function trade(entries: TrackedProduct[] = []) {
  const items = entries.map((entry) => {
    // Price is for one piece; the quantity is applied only in the value. An entry without a bag
    // line gets neither, and adds 0 to the sum.
    const { costperproduct: price, quantity } = entry.basketProduct ?? {};
    return { ...productItem(entry), price, quantity };
  });
  return { currency, items, value: valueOf(entries) };
}
