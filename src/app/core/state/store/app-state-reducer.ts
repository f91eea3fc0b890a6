/*
 * Turns each action into a change of the app state through one table. A text entry names the key
 * that takes the payload; a function gets the state and the payload and returns just the keys to
 * replace. The helpers below the table deal with guests who leave: they clear what was theirs,
 * strip the basket they left and decide whether a kept order may stay when somebody signs in.
 * Sign-out records the basket's id and the order's owner survives with the order, and later
 * actions rely on both.
 */
import type { Address } from '../../models/places/address';
import type { AlertContent } from '../../models/screens/alert-content';
import { Basket } from '../../models/basket/basket';
import { User } from '../../models/guests/user';
import type { LastSessionOrder } from '../../models/orders/last-session-order';
import { showsOrder } from '../../util/addresses/order-pages';
import type { OffsetDate } from '../../util/time/offset-date';
import { type AppState, type TipChoice, initialAppState } from './app-state';
import { type StateChange, sliceReducer } from './slice-reducer';

const changes = {
  SEARCH_LOCATIONS: 'searchLocations',
  SET_LOCATION: 'selectedLocation',
  ACTIVE_DRAWER_LOCATION: 'activeDrawerLocation',
  TOGGLE_LOCATION_DRAWER: 'isOpen',
  SET_MAP: 'googleMap',
  SET_MENU: 'selectedMenu',
  SET_GLOBAL_MENU: 'globalMenu',
  SET_PRODUCT: 'selectedProductModifiers',
  SET_CATEGORY_REDIRECT: 'categoryRedirect',
  SET_PRODUCT_REDIRECT: 'productRedirect',

  // A later read of the basket left at sign-out can bring its owner's details back, so they are
  // stripped again. With 'b' remembered, a basket 'b' is stripped and a basket 'c' is stored as it
  // came.
  SET_BASKET: ({ formerGuestsBasket }, basket: Basket | null) => ({
    basket: formerGuestsBasket && basket?.id === formerGuestsBasket ? withoutOwner(basket) : basket,
  }),
  // A basket without such a list writes `undefined`, which also removes the notice of an earlier
  // move.
  BASKET_TRANSFER: (_, basket: Basket | null) => ({ basket, itemsnottransferred: basket?.itemsnottransferred }),
  CLEAR_NON_TRANSFERABLE: () => ({ itemsnottransferred: null }),
  SET_REFRESHED: 'refreshed',
  BASKET_VALIDATED: 'basketWasValidated',
  // The payload is ignored: even `false` makes this the chosen kind. Both flags are written
  // together so that they cannot both be true.
  SET_DEFAULT_TIP: () => ({ defaultTip: true, userTip: false }),
  SET_USER_TIP: () => ({ defaultTip: false, userTip: true }),
  SET_TIP_INDEX: 'tipIndex',
  // Puts back whichever keys the choice holds, flags included, without deriving one from the
  // other.
  RESTORE_TIP_CHOICE: (_, choice: TipChoice) => choice,
  // The store is read from the basket at the time of the action, so a later change of basket does
  // not alter it.
  SET_ORDER_VOLUME_ERROR_MOMENT: ({ basket }, orderVolumeErrorMoment: OffsetDate | null) => ({
    orderVolumeErrorMoment,
    orderVolumeErrorStore: basket?.vendorid,
  }),

  // The helper gets the state from before the sign-in; that is how it tells a new sign-in from a
  // refreshed user record.
  AUTHENTICATE: (state, user: User | null) => ({ authentication: user, ...withoutOrderOfAnother(state, user) }),
  AUTHENTICATE_OAUTH: 'authenticationOauth',
  AUTHENTICATE_OAUTH_LOYALTY: 'authenticationOauthLoyalty',
  // Builds a new `User`, so that whoever compares references notices the change. Without a guest
  // nothing is written, rather than a user made of one flag.
  SET_DASHBOARD_SEEN: ({ authentication }) =>
    authentication ? { authentication: new User({ ...authentication, dashboardseen: true }) } : {},
  PENDING_ACCOUNT_CONFIRMATION: 'pendingAccountConfirmation',
  USER_LOGGED_OUT: () => ({ logout: true }),
  PUSH_TOKENS: 'pushTokens',
  MOBILE_APP_SETTINGS: 'mobileAppSettings',
  ENABLE_BIOMETRIC_LOGIN: 'enableBiometricLogin',
  LOGOUT_FOR_BIOMETRIC_LOGIN: 'requiresLogoutForBiometric',
  RIDDLE_IN_THE_DARK: 'riddleInTheDark',
  KOUNT_SESSION: 'kountSessionId',

  USER_CONTACT_OPTIONS: 'contactOptions',
  USER_CONTACT_DETAILS: 'contactDetails',
  USER_ADDRESSES: 'addresses',
  ADD_GUEST_ADDRESS: (state, address: Address) => {
    const known = state.addressesGuest ?? [];
    // A known address keeps its place: adding home again to [work, home] does not move it to the
    // front.
    return { addressesGuest: known.some((other) => address.equals(other)) ? known : [address, ...known] };
  },
  USER_BILLING_ACCOUNTS: 'billingAccounts',
  USER_FAVORITE_LOCATIONS: 'favoriteLocations',
  FAVORITE_ORDERS: 'favoriteOrders',
  SAVED_PRODUCTS: 'savedProducts',
  RECENT: 'recent',
  // The stamp made here is what a later sign-in is compared with. An order placed without a
  // signed-in guest gets none.
  SET_LAST_SESSION_ORDER: ({ authentication }, order: LastSessionOrder | null) => {
    if (order && authentication) order.guest = idOf(authentication);
    return { lastSessionOrder: order };
  },
  CURBSIDE_ARRIVAL_ORDERS: 'curbsideArrivalOrders',
  CLEAR_GUEST_DATA: withoutGuest,
  // The order of the lines matters: `withoutGuest` nulls the last order, and the line further down
  // puts it back if it is to be kept. The redirect is cleared in either case, so one that should
  // survive must be set afterwards.
  SIGN_OUT: (state, how?: { keepsOrder: boolean }) => ({
    ...withoutGuest(state),
    ...sessionless,
    basket: state.basket && withoutOwner(state.basket),
    formerGuestsBasket: state.basket?.id ?? null,
    lastSessionOrder: how?.keepsOrder ? state.lastSessionOrder : null,
    logout: false, // unless the guest has pressed it, which is told next
  }),

  LIST_REWARDS: 'rewards',
  LOYALTY_SCHEME: 'loyaltyScheme',
  LOYALTY_POINTS: 'loyaltyPoints',
  WALLET_REWARDS: 'walletRewards',
  PURCHASABLE_REWARDS: 'purchasableRewards',
  SET_PUNCHH_CHALLENGES: 'loyaltyChallenges',
  SESSIONM_USER: 'sessionmUser',
  PUNCHH_USER: 'punchhUser',
  PAR_USER: 'parUser',
  COGNITO_USER: 'cognitoUser',

  SET_ERRORS: 'errors',
  OPEN_ALERT_MODAL: (_, alertContent: AlertContent) => ({ openAlert: true, alertContent }),
  CLOSE_ALERT_MODAL: () => ({ openAlert: false }),
  CONFIRM_ALERT: () => ({ confirmAlert: true }),
  // Opening an alert does not reset the previous answer; this does.
  DISCARD_ALERT: () => ({ confirmAlert: false }),
  // Appends without looking for duplicates: 'a' shown twice gives ['a', 'a'].
  SHOWN_MODAL: ({ shownModals }, name: string) => ({ shownModals: [...(shownModals ?? []), name] }),
  SET_FAVORITE_NAME: 'favoriteName',
  SET_REDIRECT: 'redirect',
  SET_CURRENT: 'current',
  DECLINED_TO_OPEN_APP: 'declinedToOpenApp',
  CONFIRMATION_PAGE_VIEWED: 'confirmationPageViewed',
  VIEWED_REWARDS: 'viewedRewards',
  VIEWED_CHALLENGE_TAB: 'viewedChallengeTab',
} satisfies Record<string, keyof AppState | StateChange<AppState>>;

/** The changes that may be asked for. */
export type AppStateActionType = keyof typeof changes;

export const appStateReducer = sliceReducer<AppState>(initialAppState, changes);

/**
 * Also used alone for `CLEAR_GUEST_DATA`, where sign-in and basket stay. The count is absent until
 * the first guest leaves, hence the default of 0.
 */
function withoutGuest({ guestsGone = 0 }: AppState): Partial<AppState> {
  return { ...guestless, guestsGone: guestsGone + 1 };
}

/** A session that has ended over its confirmation left the order to be seen: whoever signs in next must have placed it. */
function withoutOrderOfAnother(state: AppState, user: User | null): Partial<AppState> {
  const { authentication, lastSessionOrder, redirect, guestsGone = 0 } = state;
  const owner = lastSessionOrder?.guest;
  // Nothing changes when somebody was already signed in, when the user is null, when the order has
  // no owner, or when the owner is the one signing in.
  if (authentication || !user || !owner || owner === idOf(user)) return {};
  // Only a redirect that shows an order goes; any other still serves the new guest. The count
  // rises once more, from 1 at sign-out to 2.
  return { lastSessionOrder: null, redirect: showsOrder(redirect) ? null : redirect, guestsGone: guestsGone + 1 };
}

/**
 * `userId` counts only if `userguid` is null or undefined. Stamp and comparison both use this, so
 * they must keep the same preference.
 */
const idOf = ({ userguid, userId }: User) => userguid ?? userId;

/** Until it is copied, the bag of a guest who has left tells nobody where they live or what they drive. */
function withoutOwner(basket: Basket): Basket {
  // Keeps the fact that an order was reopened but not which one; null and undefined both count as
  // none.
  const reopenedOrder = basket.reopenedOrder == null ? undefined : '';
  // The overrides must follow the spread to win. `standsInFor` goes too, since it holds another
  // basket with details of its own.
  return new Basket({ ...basket, deliveryaddress: null, customfields: [], reopenedOrder, standsInFor: undefined });
}

const sessionless: Partial<AppState> = {
  authentication: null,
  authenticationOauth: null,
  authenticationOauthLoyalty: null,
  pendingAccountConfirmation: null,
};

/** What must be gone when the next person uses the device: all that was read or ordered in a guest's name. */
const guestless: Partial<AppState> = {
  redirect: null,
  contactOptions: null,
  contactDetails: null,
  addresses: null,
  addressesGuest: null,
  billingAccounts: null,
  favoriteLocations: null,
  favoriteOrders: null,
  savedProducts: null,
  recent: null,
  lastSessionOrder: null,
  curbsideArrivalOrders: [],
  rewards: null,
  loyaltyScheme: null,
  loyaltyPoints: null,
  walletRewards: null,
  purchasableRewards: null,
  loyaltyChallenges: [],
  sessionmUser: null,
  punchhUser: null,
  parUser: null,
  cognitoUser: null,
};
