import type { Address } from '../../models/places/address';
import type { AlertContent } from '../../models/screens/alert-content';
import type { Basket } from '../../models/basket/basket';
import type { BillingAccount } from '../../models/payment/billing-account';
import type { CategoryRedirect } from '../../models/menu/category-redirect';
import type { CognitoUser } from '../../models/providers/cognito-user';
import type { ContactDetails } from '../../models/guests/contact-details';
import type { ContactOptions } from '../../models/guests/contact-options';
import type { FavoriteOrder } from '../../models/orders/favorite-order';
import type { LastSessionOrder } from '../../models/orders/last-session-order';
import type { LoyaltyChallenge } from '../../models/loyalty/loyalty-challenge';
import type { LoyaltyPointsSummary } from '../../models/loyalty/loyalty-points-summary';
import type { LoyaltyReward } from '../../models/loyalty/loyalty-reward';
import type { LoyaltyScheme } from '../../models/loyalty/loyalty-scheme';
import type { Menu } from '../../models/menu/menu';
import type { MobileAppSettings } from '../../models/screens/mobile-app-settings';
import type { OAuthToken } from '../../models/guests/oauth-token';
import type { OptionGroup } from '../../models/menu/option-group';
import type { Order } from '../../models/orders/order';
import type { PendingConfirmation } from '../../models/guests/pending-confirmation';
import type { ProductRedirect } from '../../models/menu/product-redirect';
import type { PunchhUser } from '../../models/providers/punchh-user';
import type { PurchasableReward } from '../../models/loyalty/purchasable-reward';
import type { PushTokens } from '../../models/guests/push-tokens';
import type { Restaurant } from '../../models/stores/restaurant';
import type { SavedProduct } from '../../models/menu/saved-product';
import type { SessionMUser } from '../../models/providers/session-m-user';
import type { User } from '../../models/guests/user';
import type { WalletReward } from '../../models/loyalty/wallet-reward';
import type { OffsetDate } from '../../util/time/offset-date';

/** Ordering, the signed-in guest, loyalty and the flags of the screens. A key is absent until something writes it. */
export interface AppState {
  /** What the last store search found. */
  searchLocations?: Restaurant[] | null;
  /** The store that the guest orders from, with its menu once loaded. */
  selectedLocation?: Restaurant | null;
  activeDrawerLocation?: Restaurant | null;
  /** Whether the drawer with a store's details is open. */
  isOpen?: boolean;
  googleMap?: unknown;

  selectedMenu?: Menu | null;
  globalMenu?: Menu | null;
  /** Option groups of the product that the guest is customising. */
  selectedProductModifiers?: OptionGroup[] | null;
  /** What to open once a store has been chosen. */
  categoryRedirect?: CategoryRedirect | null;
  productRedirect?: ProductRedirect | null;

  basket?: Basket | null;
  /** Names of the products that the new store did not take when the basket moved there. */
  itemsnottransferred?: string[] | null;
  refreshed?: boolean;
  /** Whether the basket passed the server's check since its last change. */
  basketWasValidated: boolean;
  /** Exactly one of the two is true once a tip was set: the store's suggestion or the guest's choice. */
  defaultTip?: boolean;
  userTip?: boolean;
  tipIndex?: number | null;
  /** Until then, "as soon as possible" is not offered: the store has too many orders. */
  orderVolumeErrorMoment?: OffsetDate | null;
  /** The one that has too many. */
  orderVolumeErrorStore?: number;

  authentication?: User | null;
  authenticationOauth?: OAuthToken | null;
  authenticationOauthLoyalty?: OAuthToken | null;
  pendingAccountConfirmation?: PendingConfirmation | null;
  /** The guest signed out since the app started. */
  logout?: boolean;
  /** The id of the basket that a guest left at sign-out: the server would place its order in their name. */
  formerGuestsBasket?: string | null;
  /** How many guests have left since the app started; see `guestChanged`. */
  guestsGone?: number;
  pushTokens?: PushTokens | null;
  mobileAppSettings?: MobileAppSettings | null;
  /** Null until the guest was asked. */
  enableBiometricLogin: boolean | null;
  requiresLogoutForBiometric: boolean;
  /** The remembered sign-in address, enciphered. */
  riddleInTheDark?: string | null;
  kountSessionId: string | null;

  contactOptions?: ContactOptions | null;
  contactDetails?: ContactDetails | null;
  addresses?: Address[] | null;
  /** Typed without an account, newest first. */
  addressesGuest?: Address[] | null;
  billingAccounts?: BillingAccount[] | null;
  favoriteLocations?: Restaurant[] | null;
  favoriteOrders?: FavoriteOrder[] | null;
  savedProducts?: SavedProduct[] | null;
  recent?: Order[] | null;
  lastSessionOrder?: LastSessionOrder | null;
  /** Orders whose store already knows that the guest has arrived. */
  curbsideArrivalOrders: Order[];

  rewards?: LoyaltyReward[] | null;
  loyaltyScheme?: LoyaltyScheme | null;
  loyaltyPoints?: LoyaltyPointsSummary | null;
  walletRewards?: WalletReward[] | null;
  purchasableRewards?: PurchasableReward[] | null;
  loyaltyChallenges: LoyaltyChallenge[] | null;
  sessionmUser?: SessionMUser | null;
  punchhUser?: PunchhUser | null;
  parUser?: PunchhUser | null;
  cognitoUser?: CognitoUser | null;

  /** The last failure, or a list of messages to show together. */
  errors?: unknown;
  openAlert?: boolean;
  alertContent?: AlertContent | null;
  confirmAlert: boolean;
  /** Names of the alerts that are shown once a session and were. */
  shownModals?: string[];
  favoriteName: string;
  /** Where to go after sign-in or after choosing a store. */
  redirect?: string | null;
  current?: unknown;
  declinedToOpenApp: boolean;
  confirmationPageViewed?: boolean;
  viewedRewards?: boolean;
  viewedChallengeTab: boolean;
}

/** Which tip is chosen, and by whom. */
export type TipChoice = Pick<AppState, 'tipIndex' | 'userTip' | 'defaultTip'>;

export const initialAppState: AppState = {
  kountSessionId: null,
  confirmAlert: false,
  favoriteName: '',
  declinedToOpenApp: false,
  viewedChallengeTab: false,
  basketWasValidated: false,
  curbsideArrivalOrders: [],
  loyaltyChallenges: [],
  enableBiometricLogin: null,
  requiresLogoutForBiometric: false,
};
