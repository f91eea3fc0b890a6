import type { AccountCreatedEvent } from '../../../core/models/account-created-event';
import type { AccountLoginEvent } from '../../../core/models/account-login-event';
import type { AccountUpdatedEvent } from '../../../core/models/account-updated-event';
import type { AddedToBasketEvent } from '../../../core/models/added-to-basket-event';
import type { CartViewedEvent } from '../../../core/models/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../../core/models/checkout-clicked-event';
import type { CheckoutEvent } from '../../../core/models/checkout-event';
import type { DiscountAddedEvent } from '../../../core/models/discount-added-event';
import type { GenericTrackingEvent } from '../../../core/models/generic-tracking-event';
import type { LocationSearchedEvent } from '../../../core/models/location-searched-event';
import type { MenuViewedEvent } from '../../../core/models/menu-viewed-event';
import type { OrderCancelledEvent } from '../../../core/models/order-cancelled-event';
import type { PageViewedEvent } from '../../../core/models/page-viewed-event';
import type { ProductClickedEvent } from '../../../core/models/product-clicked-event';
import type { ProductImpressionEvent } from '../../../core/models/product-impression-event';
import type { ProductViewedEvent } from '../../../core/models/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../../core/models/removed-from-basket-event';
import type { StartOrderEvent } from '../../../core/models/start-order-event';
import type { StoreViewedEvent } from '../../../core/models/store-viewed-event';

/** What happened, by the name of the operation that reports it. */
export interface AnalyticsPayloads {
  addedToBasket: AddedToBasketEvent[];
  removedFromBasket: RemovedFromBasketEvent[];
  productClicked: ProductClickedEvent;
  productImpressions: ProductImpressionEvent[];
  productViewed: ProductViewedEvent;
  checkoutClicked: CheckoutClickedEvent;
  checkoutConversion: CheckoutEvent;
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
  params?: OutgoingEvent;
  ecommerce?: Record<string, unknown>;
  [more: string]: unknown;
}

/** Turns what happened into the event that goes out; null where its format has none. */
export type AnalyticsEventBuilder = {
  [Operation in keyof AnalyticsPayloads]: (payload: AnalyticsPayloads[Operation]) => OutgoingEvent | null;
};
