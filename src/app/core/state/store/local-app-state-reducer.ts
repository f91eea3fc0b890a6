/*
 * Keeps the brand's own flags, nearly all by storing the payload under a key. `CLEAR_GUEST_DATA`
 * and `SIGN_OUT` are also actions of the app state, and here both empty the scan-to-pay data.
 */
import { initialLocalAppState, type LocalAppState } from './local-app-state';
import { sliceReducer } from './slice-reducer';

/**
 * The cards become an empty list, since their type does not allow null.
 */
const withoutGuest = () => ({ parPaymentCards: [], preferredCard: null, preferredReward: null, scanCode: null });

export const localAppStateReducer = sliceReducer<LocalAppState>(initialLocalAppState, {
  SET_LOCATION_DRAWER_STATE: 'openLocationDrawer',
  SET_LOCATION_DRAWER_RETURN_FOCUS_LOCATION_ID: 'locationDrawerReturnFocusLocationId',
  SET_CATEGORY_ORDER: 'categoryOrder',
  SET_HIDDEN_FAV_LOCATION_EXREF_LIST: 'hiddenFavLocationExrefList',
  SET_SHOW_LOCATION_FLYOUT: 'showLocationsFlyout',
  SET_ACTIVE_ORDERS: 'activeOrders',
  SET_USER_ENTERED_GEOFENCE: 'userEnteredGeofence',
  SET_ADMIN_OPTIONS: 'adminOptions',
  SET_PAR_PAYMENT_CARDS: 'parPaymentCards',
  SET_PREFERRED_CARD: 'preferredCard',
  SET_PREFERRED_REWARD: 'preferredReward',
  SET_SCAN_CODE: 'scanCode',
  CLEAR_GUEST_DATA: withoutGuest,
  SIGN_OUT: withoutGuest,
});
