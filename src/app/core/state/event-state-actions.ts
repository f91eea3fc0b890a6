/*
 * Wraps every report in one store action: the method fixes the action's type and hands over the
 * caller's value as the payload, neither checked nor copied on the way. Nothing is kept here, so
 * the methods need no order among themselves. `StateDispatcher` returns once the state has changed
 * and its listeners have heard of it, except inside a listener, where the action is queued. Action
 * types are plain strings there, so a misspelt one still compiles.
 */
import { Injectable, inject } from '@angular/core';
import type { AccountCreatedEvent } from '../models/events/account-created-event';
import type { AccountLoginEvent } from '../models/events/account-login-event';
import type { AccountUpdatedEvent } from '../models/events/account-updated-event';
import type { AddedToBasketEvent } from '../models/events/added-to-basket-event';
import type { CartViewedEvent } from '../models/events/cart-viewed-event';
import type { CheckoutClickedEvent } from '../models/events/checkout-clicked-event';
import type { CheckoutEvent } from '../models/events/checkout-event';
import type { DiscountAddedEvent } from '../models/events/discount-added-event';
import type { GenericTrackingEvent } from '../models/events/generic-tracking-event';
import type { LocationSearchedEvent } from '../models/events/location-searched-event';
import type { MenuViewedEvent } from '../models/events/menu-viewed-event';
import type { OrderCancelledEvent } from '../models/events/order-cancelled-event';
import type { PageViewedEvent } from '../models/events/page-viewed-event';
import type { ProductClickedEvent } from '../models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../models/events/product-impression-event';
import type { ProductViewedEvent } from '../models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../models/events/removed-from-basket-event';
import type { StartOrderEvent } from '../models/events/start-order-event';
import type { StoreViewedEvent } from '../models/events/store-viewed-event';
import { StateDispatcher } from './state-dispatcher';

/**
 * The door for analytics: everyone reports here, and the trackers listen to the state. They forward a record once, so
 * build a new one for every event, and pass lists where a list is asked for, even for one product.
 */
@Injectable({ providedIn: 'root' })
export class EventStateActions {
  /**
   * Its payload is `unknown`, so the parameter types of the methods below are what holds a record
   * to the shape that belongs to its action.
   */
  private readonly stateDispatcher = inject(StateDispatcher);

  storeViewed(event: StoreViewedEvent): void {
    this.stateDispatcher.dispatch('STORE_VIEWED', event);
  }

  locationSearched(event: LocationSearchedEvent): void {
    this.stateDispatcher.dispatch('LOCATION_SEARCHED', event);
  }

  accountUpdated(event: AccountUpdatedEvent): void {
    this.stateDispatcher.dispatch('ACCOUNT_UPDATED', event);
  }

  accountLogin(event: AccountLoginEvent): void {
    this.stateDispatcher.dispatch('ACCOUNT_LOGIN', event);
  }

  accountCreated(event: AccountCreatedEvent): void {
    this.stateDispatcher.dispatch('ACCOUNT_CREATED', event);
  }

  /**
   * All products of one step travel in one action: three products are one array of three and one
   * dispatch, not three. An empty array is dispatched as well.
   */
  addedToBasket(events: AddedToBasketEvent[]): void {
    this.stateDispatcher.dispatch('ADD_TO_BASKET', events);
  }

  removedFromBasket(events: RemovedFromBasketEvent[]): void {
    this.stateDispatcher.dispatch('REMOVE_FROM_BASKET', events);
  }

  productClicked(event: ProductClickedEvent): void {
    this.stateDispatcher.dispatch('PRODUCT_CLICKED', event);
  }

  /**
   * Takes a list, unlike `productClicked` and `productViewed`, which take a single record.
   */
  productImpression(events: ProductImpressionEvent[]): void {
    this.stateDispatcher.dispatch('PRODUCT_IMPRESSION', events);
  }

  productViewed(event: ProductViewedEvent): void {
    this.stateDispatcher.dispatch('PRODUCT_VIEWED', event);
  }

  /**
   * An action of its own beside `CHECKOUT`, so the click and the order stay apart in the state's
   * history of actions.
   */
  checkoutClicked(event: CheckoutClickedEvent): void {
    this.stateDispatcher.dispatch('CHECKOUT_CLICKED', event);
  }

  checkout(event: CheckoutEvent): void {
    this.stateDispatcher.dispatch('CHECKOUT', event);
  }

  /** Kept in the state only: an order is reported by `checkout`. */
  confirmation(event: unknown): void {
    // The parameter is `unknown`, so the compiler accepts a value of whatever shape, and a reader
    // gets no help from its type.
    this.stateDispatcher.dispatch('CONFIRMATION', event);
  }

  cancel(event: OrderCancelledEvent): void {
    this.stateDispatcher.dispatch('CANCEL', event);
  }

  /** The list that a product was picked from. */
  context(list: string): void {
    // Text is compared by value: the same list given twice is no news to a stream made by
    // `SliceSelectors`, whereas a new record with equal contents is.
    this.stateDispatcher.dispatch('CONTEXT', list);
  }

  pageViewed(event: PageViewedEvent): void {
    this.stateDispatcher.dispatch('PAGE_VIEWED', event);
  }

  genericEvent(event: GenericTrackingEvent): void {
    this.stateDispatcher.dispatch('GENERIC_TRACKING_EVENT', event);
  }

  cartViewed(event: CartViewedEvent): void {
    this.stateDispatcher.dispatch('CART_VIEWED', event);
  }

  menuViewed(event: MenuViewedEvent): void {
    this.stateDispatcher.dispatch('MENU_VIEWED', event);
  }

  discountAdded(event: DiscountAddedEvent): void {
    this.stateDispatcher.dispatch('DISCOUNT_ADDED', event);
  }

  startOrder(event: StartOrderEvent): void {
    this.stateDispatcher.dispatch('START_ORDER', event);
  }

  /** The referral token of the link that the guest came by; null forgets it. */
  setRWGToken(token: string | null): void {
    // null travels as the payload just as a token does; an empty string isn't turned into null
    // here.
    this.stateDispatcher.dispatch('RWG_TOKEN', token);
  }
}
