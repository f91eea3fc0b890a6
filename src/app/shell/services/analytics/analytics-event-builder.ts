/*
 * Sets the contract between the code that reports guest actions and the builders that shape them
 * for an analytics format. The keys of the payload map are the operation names, and the builder
 * type is derived from them, so a key added there must be implemented by each builder before the
 * program compiles. An operation's payload goes into the builder function of the same name, and an
 * outgoing event or null comes back.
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
import type { PageViewedEvent } from '../../../core/models/events/page-viewed-event';
import type { ProductClickedEvent } from '../../../core/models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../../../core/models/events/product-impression-event';
import type { ProductViewedEvent } from '../../../core/models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../../core/models/events/removed-from-basket-event';
import type { StartOrderEvent } from '../../../core/models/events/start-order-event';
import type { StoreViewedEvent } from '../../../core/models/events/store-viewed-event';

/** What happened, by the name of the operation that reports it. */
export interface AnalyticsPayloads {
  /**
   * A list, because several products can go out together in one event.
   */
  addedToBasket: AddedToBasketEvent[];
  removedFromBasket: RemovedFromBasketEvent[];
  productClicked: ProductClickedEvent;
  productImpressions: ProductImpressionEvent[];
  productViewed: ProductViewedEvent;
  checkoutClicked: CheckoutClickedEvent;
  checkoutConversion: CheckoutEvent;
  /**
   * Takes the same payload as checkoutConversion but is an operation of its own, so a builder can
   * shape the two differently.
   */
  confirmation: CheckoutEvent;
  orderCancelled: OrderCancelledEvent;
  pageViewed: PageViewedEvent;
  accountCreated: AccountCreatedEvent;
  accountLogin: AccountLoginEvent;
  accountUpdated: AccountUpdatedEvent;
  locationSearched: LocationSearchedEvent;
  storeViewed: StoreViewedEvent;
  genericTrackingEvent: GenericTrackingEvent;
  cartViewed: CartViewedEvent;
  menuViewed: MenuViewedEvent;
  discountAdded: DiscountAddedEvent;
  startOrder: StartOrderEvent;
}

/** As the analytics service wants it: a record of the data layer, or a name with its params. */
export interface OutgoingEvent {
  event?: string;
  name?: string;
  /**
   * Has the type of the event itself, so the same set of facts can be spread at the top level or
   * placed under params.
   */
  params?: OutgoingEvent;
  ecommerce?: Record<string, unknown>;
  /**
   * Lets a format add its own fields. The price is that a misspelt field name still compiles, and
   * that a field not listed above is read as unknown.
   */
  [more: string]: unknown;
}

/** Turns what happened into the event that goes out; null where its format has none. */
export type AnalyticsEventBuilder = {
  [Operation in keyof AnalyticsPayloads]: (payload: AnalyticsPayloads[Operation]) => OutgoingEvent | null;
};
