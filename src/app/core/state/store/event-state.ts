/*
 * Gives the shape of the slice that holds analytics events, one optional key per kind. The event
 * reducer writes a payload whole, so a key tells what happened last and keeps no history.
 */
import type { AccountCreatedEvent } from '../../models/events/account-created-event';
import type { AccountLoginEvent } from '../../models/events/account-login-event';
import type { AccountUpdatedEvent } from '../../models/events/account-updated-event';
import type { AddedToBasketEvent } from '../../models/events/added-to-basket-event';
import type { CartViewedEvent } from '../../models/events/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../models/events/checkout-clicked-event';
import type { CheckoutEvent } from '../../models/events/checkout-event';
import type { DiscountAddedEvent } from '../../models/events/discount-added-event';
import type { GenericTrackingEvent } from '../../models/events/generic-tracking-event';
import type { LocationSearchedEvent } from '../../models/events/location-searched-event';
import type { MenuViewedEvent } from '../../models/events/menu-viewed-event';
import type { OrderCancelledEvent } from '../../models/events/order-cancelled-event';
import type { PageViewedEvent } from '../../models/events/page-viewed-event';
import type { ProductClickedEvent } from '../../models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../../models/events/product-impression-event';
import type { ProductViewedEvent } from '../../models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../models/events/removed-from-basket-event';
import type { StartOrderEvent } from '../../models/events/start-order-event';
import type { StoreViewedEvent } from '../../models/events/store-viewed-event';

/** The last analytics event of each kind; the trackers forward every new one. */
export interface EventState {
  /**
   * One action can carry several products. The next one replaces the list and does not add to it.
   */
  addedToBasket?: AddedToBasketEvent[];
  removedFromBasket?: RemovedFromBasketEvent[];
  productClicked?: ProductClickedEvent;
  productViewed?: ProductViewedEvent;
  /**
   * Replaced as a whole as well, so it holds one batch of impressions.
   */
  productImpressions?: ProductImpressionEvent[];
  checkoutClicked?: CheckoutClickedEvent;
  /**
   * Separate from `checkoutClicked`, so that neither event overwrites the other.
   */
  checkout?: CheckoutEvent;
  orderCancelled?: OrderCancelledEvent;
  /** Name of the list that a product was picked from. */
  context?: string;
  /**
   * Written by `PAGE_VIEWED`, an action that the app state ignores.
   */
  pageViewed?: PageViewedEvent;
  startOrder?: StartOrderEvent;
  accountCreated?: AccountCreatedEvent;
  accountLogin?: AccountLoginEvent;
  accountUpdated?: AccountUpdatedEvent;
  locationSearched?: LocationSearchedEvent;
  storeViewed?: StoreViewedEvent;
  /**
   * Set by `CONFIRMATION`. The app state has a key of the same name, but that one is a flag with
   * its own action, `CONFIRMATION_PAGE_VIEWED`.
   */
  confirmationPageViewed?: unknown;
  genericTrackingEvent?: GenericTrackingEvent;
  cartViewed?: CartViewedEvent;
  menuViewed?: MenuViewedEvent;
  discountAdded?: DiscountAddedEvent;
  /** Referral token that the guest's link carried. */
  rwgToken?: string | null;
}
