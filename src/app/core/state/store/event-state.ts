import type { AccountCreatedEvent } from '../../models/account-created-event';
import type { AccountLoginEvent } from '../../models/account-login-event';
import type { AccountUpdatedEvent } from '../../models/account-updated-event';
import type { AddedToBasketEvent } from '../../models/added-to-basket-event';
import type { CartViewedEvent } from '../../models/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../models/checkout-clicked-event';
import type { CheckoutEvent } from '../../models/checkout-event';
import type { DiscountAddedEvent } from '../../models/discount-added-event';
import type { GenericTrackingEvent } from '../../models/generic-tracking-event';
import type { LocationSearchedEvent } from '../../models/location-searched-event';
import type { MenuViewedEvent } from '../../models/menu-viewed-event';
import type { OrderCancelledEvent } from '../../models/order-cancelled-event';
import type { PageViewedEvent } from '../../models/page-viewed-event';
import type { ProductClickedEvent } from '../../models/product-clicked-event';
import type { ProductImpressionEvent } from '../../models/product-impression-event';
import type { ProductViewedEvent } from '../../models/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../models/removed-from-basket-event';
import type { StartOrderEvent } from '../../models/start-order-event';
import type { StoreViewedEvent } from '../../models/store-viewed-event';

/** The last analytics event of each kind; the trackers forward every new one. */
export interface EventState {
  addedToBasket?: AddedToBasketEvent[];
  removedFromBasket?: RemovedFromBasketEvent[];
  productClicked?: ProductClickedEvent;
  productViewed?: ProductViewedEvent;
  productImpressions?: ProductImpressionEvent[];
  checkoutClicked?: CheckoutClickedEvent;
  checkout?: CheckoutEvent;
  orderCancelled?: OrderCancelledEvent;
  /** Name of the list that a product was picked from. */
  context?: string;
  pageViewed?: PageViewedEvent;
  startOrder?: StartOrderEvent;
  accountCreated?: AccountCreatedEvent;
  accountLogin?: AccountLoginEvent;
  accountUpdated?: AccountUpdatedEvent;
  locationSearched?: LocationSearchedEvent;
  storeViewed?: StoreViewedEvent;
  confirmationPageViewed?: unknown;
  genericTrackingEvent?: GenericTrackingEvent;
  cartViewed?: CartViewedEvent;
  menuViewed?: MenuViewedEvent;
  discountAdded?: DiscountAddedEvent;
  /** Referral token that the guest's link carried. */
  rwgToken?: string | null;
}
