/*
 * Stores the payload of each analytics action under its own key. No entry looks at the former
 * state, so a new event replaces the last of its kind and leaves the other kinds alone.
 */
import type { EventState } from './event-state';
import { sliceReducer } from './slice-reducer';

/**
 * Starts empty: a key stays undefined until its first event.
 */
export const eventStateReducer = sliceReducer<EventState>(
  {},
  {
    ADD_TO_BASKET: 'addedToBasket',
    REMOVE_FROM_BASKET: 'removedFromBasket',
    PRODUCT_CLICKED: 'productClicked',
    PRODUCT_VIEWED: 'productViewed',
    PRODUCT_IMPRESSION: 'productImpressions',
    CHECKOUT_CLICKED: 'checkoutClicked',
    CHECKOUT: 'checkout',
    CANCEL: 'orderCancelled',
    CONTEXT: 'context',
    PAGE_VIEWED: 'pageViewed',
    START_ORDER: 'startOrder',
    ACCOUNT_CREATED: 'accountCreated',
    ACCOUNT_LOGIN: 'accountLogin',
    ACCOUNT_UPDATED: 'accountUpdated',
    LOCATION_SEARCHED: 'locationSearched',
    STORE_VIEWED: 'storeViewed',
    CONFIRMATION: 'confirmationPageViewed',
    GENERIC_TRACKING_EVENT: 'genericTrackingEvent',
    CART_VIEWED: 'cartViewed',
    MENU_VIEWED: 'menuViewed',
    DISCOUNT_ADDED: 'discountAdded',
    RWG_TOKEN: 'rwgToken',
  },
);
