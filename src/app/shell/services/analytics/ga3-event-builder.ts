/*
 * Turns the app's events into plain objects for the data layer, without sending anything or
 * keeping state beyond the platform and version texts given at construction. Shopping events end
 * in one wrapper that puts the event name and platform around an ecommerce block. Account and
 * store search events have wrappers of their own, with category, action and label instead. The
 * functions at the end of the file shape the products: one gives the menu facts, one adds price
 * and quantity from the bag line, and one gathers the totals of an order.
 */
import type { AccountCreatedEvent } from '../../../core/models/events/account-created-event';
import type { AccountLoginEvent } from '../../../core/models/events/account-login-event';
import type { AccountUpdatedEvent } from '../../../core/models/events/account-updated-event';
import type { AddedToBasketEvent } from '../../../core/models/events/added-to-basket-event';
import type { CartViewedEvent } from '../../../core/models/events/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../../core/models/events/checkout-clicked-event';
import type { CheckoutEvent } from '../../../core/models/events/checkout-event';
import type { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import type { LocationSearchedEvent } from '../../../core/models/events/location-searched-event';
import type { MenuViewedEvent } from '../../../core/models/events/menu-viewed-event';
import type { OrderCancelledEvent } from '../../../core/models/events/order-cancelled-event';
import type { PageViewedEvent } from '../../../core/models/events/page-viewed-event';
import type { ProductClickedEvent } from '../../../core/models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../../../core/models/events/product-impression-event';
import type { ProductViewedEvent } from '../../../core/models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../../core/models/events/removed-from-basket-event';
import type { StoreViewedEvent } from '../../../core/models/events/store-viewed-event';
import { settingsStore } from '../../../core/settings/settings-store';
import type { AnalyticsEventBuilder, OutgoingEvent } from './analytics-event-builder';
import { placeOf, type TrackedProduct, addressForAnalytics } from './event-facts';

/** Builds the data layer's enhanced e-commerce records of the third generation, for containers that still read them. */
export class GA3EventBuilder implements AnalyticsEventBuilder {
  /** The versions are known in the phone app only. */
  constructor(
    private readonly platform: string,
    private readonly osVersion?: string,
    private readonly appVersion?: string,
  ) {}

  /**
   * There is no record for the start of an order, nor for an added discount below; null stands for
   * nothing to report.
   */
  startOrder(): null {
    return null;
  }

  discountAdded(): null {
    return null;
  }

  /**
   * All lines that were added together share one record, so three events give one addToCart with
   * three products.
   */
  addedToBasket(events: AddedToBasketEvent[]): OutgoingEvent {
    return this.trade('addToCart', { add: { products: events.map(lineRecord) } });
  }

  removedFromBasket(events: RemovedFromBasketEvent[]): OutgoingEvent {
    return this.trade('removeFromCart', { remove: { products: events.map(lineRecord) } });
  }

  /**
   * Uses the menu facts alone, so a clicked product has neither price nor quantity. The list it
   * was clicked in belongs to the action, not to the product.
   */
  productClicked(event: ProductClickedEvent): OutgoingEvent {
    return this.trade('productClick', {
      click: { actionField: { list: event.list }, products: [productRecord(event)] },
    });
  }

  /**
   * Each product carries its own list and place here, unlike the click and detail records, where
   * the list sits in actionField. A position of 0 is reported as 1, and a missing position stays
   * undefined.
   */
  productImpressions(events: ProductImpressionEvent[]): OutgoingEvent {
    return this.trade('productImpression', {
      impressions: events.map((event) => ({
        ...productRecord(event),
        list: event.list,
        position: placeOf(event.position),
      })),
    });
  }

  productViewed(event: ProductViewedEvent): OutgoingEvent {
    return this.trade('productView', {
      detail: { actionField: { list: event.list }, products: [productRecord(event)] },
    });
  }

  /**
   * A missing products list stays undefined in the record; it doesn't become an empty list.
   */
  checkoutClicked({ products }: CheckoutClickedEvent): OutgoingEvent {
    return this.trade('checkout', { checkout: { products: products?.map(lineRecord) } });
  }

  checkoutConversion(event: CheckoutEvent): OutgoingEvent {
    const order = event.lastSessionOrder?.orderResponse;
    const purchase = purchaseRecord(event);
    // Adds to the record in place. That is harmless to confirmation, because purchaseRecord builds
    // a new object on each call. A missing tip is reported as 0.
    Object.assign(purchase.actionField, { tip: order?.tip ?? 0 });
    // handoffMode lies beside the ecommerce block, not inside it.
    return { ...this.trade('purchase', { purchase }), handoffMode: order?.deliverymode };
  }

  /**
   * Carries the same totals and lines as the purchase, but under its own event name and without
   * the tip and the handoff mode.
   */
  confirmation(event: CheckoutEvent): OutgoingEvent {
    return this.trade('confirmation', { purchase: purchaseRecord(event) });
  }

  orderCancelled({ orderResponse }: OrderCancelledEvent): OutgoingEvent {
    // In enhanced e-commerce a refund that names only the transaction covers the whole order, so
    // no products are listed. The id is the same oloid that the purchase record carried.
    return this.trade('refund', { refund: { actionField: { id: orderResponse?.oloid } } });
  }

  pageViewed({ title, url }: PageViewedEvent): OutgoingEvent {
    // The address is stripped before it leaves: "/order-details/123?code=9&x=1" becomes
    // "/order-details?x=1". An event without a url counts as the root page.
    return { event: 'pageLoad', platform: this.platform, title, url: addressForAnalytics(url ?? '/') };
  }

  accountCreated(event: AccountCreatedEvent): OutgoingEvent {
    return this.account('accountCreate', event);
  }

  accountLogin(event: AccountLoginEvent): OutgoingEvent {
    return this.account('accountLogin', event);
  }

  accountUpdated(event: AccountUpdatedEvent): OutgoingEvent {
    return this.account('accountUpdate', event);
  }

  locationSearched({ term }: LocationSearchedEvent): OutgoingEvent {
    return this.storeSearch('search', term);
  }

  storeViewed({ location: store }: StoreViewedEvent): OutgoingEvent {
    return this.storeSearch('viewStoreDetail', store?.extref);
  }

  genericTrackingEvent({ event, category, action, label }: GenericTrackingEvent): OutgoingEvent {
    // Here platform is an object with the versions in it, whereas the other records hold it as
    // plain text. A container that reads the field has to expect both forms.
    const platform = { platform_name: this.platform, os_version: this.osVersion, app_version: this.appVersion };
    return { event, platform, category, action, label };
  }

  cartViewed({ products }: CartViewedEvent): OutgoingEvent {
    return this.trade('cartView', { cart: { products: products?.map(lineRecord) } });
  }

  menuViewed({ locationName }: MenuViewedEvent): OutgoingEvent {
    return { category: 'menu', value: locationName, action: 'view' };
  }

  /**
   * The shared envelope of the shopping records. The key inside ecommerce (add, remove, click,
   * detail and so on) is chosen by the caller and has to suit the event name.
   */
  private trade(event: string, ecommerce: OutgoingEvent): OutgoingEvent {
    return { event, platform: this.platform, ecommerce };
  }

  private account(event: string, { type, success }: AccountLoginEvent): OutgoingEvent {
    // The event's type becomes the action, and a success that is false or missing is labelled
    // "fail".
    return { event, platform: this.platform, category: 'account', action: type, label: success ? 'success' : 'fail' };
  }

  private storeSearch(action: string, label?: string | null): OutgoingEvent {
    // Searches and store views share the event name "click"; the action tells them apart, and the
    // label holds the search term or the store's extref.
    return { event: 'click', category: 'storeSearch', platform: this.platform, action, label };
  }
}

/**
 * Accepts an entry without a menu product: the brand is still filled in and the other fields are
 * undefined.
 */
function productRecord({ categoryProduct: product }: TrackedProduct) {
  return {
    name: product?.name,
    id: product?.chainproductid,
    brand: settingsStore.vendorName,
    category: product?.category?.name,
    categoryid: product?.category?.id,
  };
}

function lineRecord(entry: TrackedProduct) {
  // The empty object lets an entry without a bag line through, with price and quantity undefined.
  const { costperproduct: price, quantity } = entry.basketProduct ?? {};
  return { ...productRecord(entry), price, quantity };
}

/**
 * The lines come from the event's products, while the totals come from the order that was answered
 * last. Without such an order the totals are undefined, except tax, which falls back to 0, as it
 * also does for an empty taxes list.
 */
function purchaseRecord({ location: store, lastSessionOrder, products }: CheckoutEvent) {
  const order = lastSessionOrder?.orderResponse;
  const actionField = {
    id: order?.oloid,
    affiliation: store?.extref,
    revenue: order?.total,
    tax: order?.taxes?.[0]?.tax ?? 0,
    shipping: order?.customerhandoffcharge,
    coupon: lastSessionOrder?.basket?.discountlabel,
  };
  return { actionField, products: products?.map(lineRecord) };
}
