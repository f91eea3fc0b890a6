import type { OloPayAdapter } from '../contracts/olo-pay-adapter';

/**
 * Every setting of the app, as the build fixes it. All keys are optional: an absent key means that its feature is off, or
 * that the reader's own default holds.
 */
export interface Settings {
  // Build and shell
  /** Off: diagnostic lines and alerts, development pages. */
  production?: boolean;
  /** "prod", or a name that shows sample messages and diagnostic lines. */
  envName?: string;
  /** "WEB" or "hybrid-app". */
  quorvaEnv?: string;
  /** Phone app with native plugins, onboarding and deep links. */
  isMobileApp?: boolean;
  isKiosk?: boolean;
  /** The store that a kiosk orders from. */
  kioskLocationId?: number;
  /** Kiosk receipts go through the kiosk's hardware hub. */
  supportsHIM?: boolean;
  useCustomKioskKeyboard?: boolean;
  /** Phone app: outside links open inside the app. */
  supportsInAppBrowser?: boolean;
  requireOnBoarding?: boolean;
  /** Phone app: refuses versions below the one that `firebaseUpdateKey` names in the remote configuration. */
  requireForcedUpdate?: boolean;
  firebaseUpdateKey?: string;
  supportsBarcodeScanning?: boolean;
  showComponentFooter?: boolean;
  /** The finder starts without its map, and pages test for a phone layout. */
  canDisableMap?: boolean;
  baseUrl?: string;
  mealTimeMenubaseUrl?: string;
  cateringbaseUrl?: string;
  /** Survey for guests who are not happy with the app. */
  reviewFeedbackURL?: string;
  iosAppLink?: string;
  androidAppLink?: string;
  /** Phone app: its bundle id on iOS and its package name on Android. */
  phoneAppId?: string;
  /** Phone app: its number in Apple's store. */
  iosAppStoreId?: string;

  // Platform API, content, request protection
  apiBaseUrl?: string;
  /** The brand at the platform. */
  apiClientId?: string;
  supportsAPIv5?: boolean;
  /** Server errors are also posted to the platform's log. */
  supportsApiLogger?: boolean;
  enableNativeHTTP?: boolean;
  enableApiCdn?: boolean;
  sendXhrWithCredentials?: boolean;
  /** Web: requests go to the page's own host. */
  switchApiHostToHostDomainForWeb?: boolean;
  /** Prefix of the content types, as in "TarvosContentPage". */
  quorvaCMSClient?: string;
  /** The store whose menu is the chain-wide one; absent or 0: there is none. */
  globalMenuId?: number;
  /** Menus hold products that are sold out, too. */
  include86ItemsInMenuRequestOlo?: boolean;
  include86ModifiersInModifiersRequestOlo?: boolean;
  /** Days of opening hours asked for; 7 when absent. */
  maxCalendarDayRequest?: number;
  /** References of stores that no search or list shows. */
  hiddenLocationExtRefs?: string[];
  /** A category whose metadata value "display" equals this is left out of the menu. */
  filterCategory?: string | null;
  /** Option images under the storage address `s3Bucket` are loaded from `s3CDNUrl`. */
  s3Bucket?: string;
  s3CDNUrl?: string;
  s3LocationImages?: string;
  pxEnabled?: boolean;
  enableCloudflareManagedChallengeInterceptor?: boolean;
  enableCloudflareTurnstile?: boolean;
  cloudflareTurnstileSiteKey?: string;
  notifyCloudflareOnRouteChange?: boolean;
  kount?: boolean;
  kountDeviceIdUrl?: string | null;
  /** Password of the phone app's client certificate, in Base64; absent: no certificate. */
  cfpd?: string;
  /** Requests to addresses that hold "undefined" are told apart by `apiBaseUrl`. */
  automation?: boolean;
  requestSubcategorizedMenu?: boolean;
  /** Names beside "all": log, info, trace, debug, warn, error, fatal. */
  loggerLevels?: string[] | string;
  logToApiEnabled?: boolean;

  // Ordering
  /** Minutes after the store's lead time between which an order is ready. */
  orderWindow?: MinuteWindow;
  /** The same for an empty bag. */
  emptyBasketLeadTime?: MinuteWindow;
  /** Pickup and curbside are ready `orderTimeOffsetMinutes` from now at the earliest. */
  offsetOrderTime?: boolean;
  orderTimeOffsetMinutes?: number;
  showTimeReadyRange?: boolean;
  countDownReadyTime?: boolean;
  alwaysRequireTimeSelection?: boolean;
  timeSelectionAtCheckout?: boolean;
  /** With `timeSelectionAtCheckout`: pickup skips the choice of the handoff mode. */
  bypassHandoffModeSelection?: boolean;
  canSelectFutureDay?: boolean;
  /** Minutes after opening, where a store takes no orders before it opens. */
  dosNotSupportOrdersAtOpeningOffset?: number;
  /** Minutes before closing, where a store takes no orders until it closes. */
  dosNotSupportOrders2CloseOffset?: number;
  deliveryMustBeAdvance?: boolean;
  disableDelivery?: boolean;
  validateMinimumDelivery?: boolean;
  displayMinimumOrderConfirmation?: boolean;
  displayDeliveryUnavailableModal?: boolean;
  /** Stores tried, nearest first, for one that delivers to an address. */
  limitDispatchAttemptStores?: number;
  /** Curbside is hidden when a product in the bag is not sold that way. */
  hideHandoffWhenItemNotSupported?: boolean;
  stronglySuggestCurbside?: boolean;
  redirectToCartAfterAddItem?: boolean;
  redirectToFirstCategory?: boolean;
  submitSpecialInstructionsViaButton?: boolean;
  crossSellMaxProducts?: number;
  /** Amount of an order from which it counts as catering. */
  cateringThreshold?: number;
  utensilCategorySlug?: string | null;
  /** Calories follow the chosen options. */
  dynamicCalories?: boolean;
  /** Metadata value to the letters of its icon. */
  nutritionalIconMapping?: Record<string, string>;
  supportsDynamicIcons?: boolean;
  /** Guests with a store and a bag go from the chain-wide menu to their store's. */
  globalMenuAutoRedirect?: boolean;
  searchForAssociatedFavorite?: boolean;
  singleFavoriteOnly?: boolean;
  showOrderDetailsInModal?: boolean;
  autoDeleteDuplicateAddresses?: boolean;
  alertCouponError?: boolean;
  canCombineCouponsWithRewards?: boolean;
  canStackRewards?: boolean;
  /** After a change of rewards the basket is read again, not validated. */
  disableValidationOnDiscounts?: boolean;
  precheckValidateBasketValidity?: boolean;
  enableProductAvailibilityChecks?: boolean;
  alwaysNotifyOnModifyOrder?: boolean;
  canCheckForHandoffParam?: boolean;
  /** Days up to which a past order is a recent one; 90 when absent. */
  recentOrdersDays?: number;
  tipAmountDollars?: number[];
  tipAmountPercents?: number[];
  /** Below `tipThreshold` amounts are offered, from there on percentages. */
  tipThresholdEnabled?: boolean;
  tipThreshold?: number;
  tipIndexDefault?: number;
  /** The default tip is set and follows the bag. */
  tipAuto?: boolean;
  tipResetOnThresholdChange?: boolean;
  resetTipAfterCheckout?: boolean;
  supportsDynamicCMSTips?: boolean;
  /** Names of the image groups that the menu's pictures come from. */
  productImageId?: string;
  productMobileImageId?: string;
  productCategoryImageId?: string;
  productMobileCategoryImageId?: string;
  categoryImageId?: string;
  categoryMobileImageId?: string;
  modifierImageId?: string;
  modifierMobileImageId?: string;
  emptyProductImage?: string;
  emptyCategoryImage?: string;
  emptyRewardImage?: string;
  /** Structured data of the menu pages; absent: none. */
  menuSchema?: {
    type?: string;
    priceRange?: string;
    servesCuisine?: string;
  };
  /** Below this window width modals take their phone form; 1024 when absent. */
  modalMobileBreakpoint?: number;

  // Places and maps
  /** "radar", "mapbox" or "google", which is also the default. */
  geocodeProvider?: string;
  geocodeFallback?: string | null;
  radarBaseUrl?: string;
  radarKey?: string;
  radarLimitRegionOnly?: string;
  radarLimitToCountries?: string;
  /** Under the markers of Radar's maps: its streets in `radarMapStyle`, or, also when absent, the outlines of states. */
  mapGround?: 'streets' | 'outlines';
  radarMapStyle?: string;
  radarMapCssUrl?: string;
  /** "radar", "mapbox" or "google", which is also the default. */
  mapProvider?: string;
  mapboxAccessToken?: string;
  mapboxStyleUrl?: string;
  mapboxVersionUrlJs?: string;
  mapboxVersionUrlCss?: string;
  mapDropletImageMobile?: string;
  mapDropletImageDesktop?: string;
  gmapKey?: string;
  /** Miles; 20 when absent. */
  locationSearchRadius?: number;
  /** 6 when absent. */
  locationSearchLimit?: number;
  /** Milliseconds without typing before a search runs. */
  locationSearchDebounce?: number;
  locationCheckInterval?: number;
  enhancedMapFeatures?: EnhancedMapFeatures;
  /** Names by two-letter code. */
  states?: Record<string, string>;
  provinces?: Record<string, string>;
  canadianCode?: string;
  canadianCurrency?: string;
  canadianCurrencySymbol?: string;

  // Payment
  /** Card numbers are typed into the secure fields of the card-entry product. */
  requirePCI?: boolean;
  activePciCheckoutProduct?: string;
  fallbackPciCheckoutProduct?: string;
  oloCheckoutJs?: string;
  oloCheckoutBrandAccessId?: string;
  pciProxyJs?: string;
  pciProxyMerchantId?: string;
  disablePciProxyEndpoints?: boolean;
  /** New cards go into Olo Pay's card elements, provided that there is an `oloPayAdapter`. */
  olopay?: boolean;
  /** Fetches what speaks with Olo Pay in a browser. Absent: the checkout script takes new cards, and no wallet shows. */
  oloPayAdapter?: () => Promise<OloPayAdapter>;
  olopayEnv?: string;
  /** The processors of the loyalty card form: only their messages count. */
  trustedPaymentOrigins?: string[];
  /** The brand at Apple Pay. */
  merchantIdentifier?: string;
  /** Payment types and names of billing schemes that are gift cards. */
  giftCardTypes?: string[];
  excludeBillingSchemesById?: (number | string)[];
  excludeBillingSchemesByName?: string[];
  addCreditCardViaButton?: boolean;
  enableGiftCardRecaptcha?: boolean;
  /** The custom tip is read as cents. */
  autoFormatCurrencyInput?: boolean;
  parPayments?: { adapter_code?: string };
  prepaidProvider?: { scripts?: string[]; [option: string]: unknown };

  // Accounts and loyalty
  /** A member name of `SsoProviderType`. */
  ssoProvider?: string;
  /** A member name of `LoyaltyProviderType`. */
  loyaltyProvider?: string;
  oauthProvider?: string;
  guestOnly?: boolean;
  requireCompleteProfile?: boolean;
  /** Profiles carry the marketing block: opt-ins, birthday, zip code. */
  salesForceProfile?: boolean;
  supportsEditAccountInfo?: boolean;
  supportsQuorvaMFA?: boolean;
  defaultEmailOptIn?: boolean;
  loginRedirectToDashboard?: boolean;
  recaptchaKey?: string | null;
  /** Profile fields that are sent as null when empty. */
  apiV5NullableProfileFields?: string[];
  /** Parts of addresses that never get the session's bearer token. */
  idpInterceptorIgnoredRoutes?: string[];
  punchh?: boolean;
  punchhResponseType?: string;
  punchhClientId?: string;
  punchhEndpoint?: string;
  punchhRedirectUri?: string;
  punchhUseRedirectPortal?: boolean;
  facebookAppId?: string;
  siwaWebClientId?: string;
  siwaRedirectURI?: string;
  siwaJSLibrary?: string;
  par?: boolean;
  parRedirectUri?: string;
  sessionm?: boolean;
  sessionmUseOauth?: boolean;
  sessionmSfSync?: boolean;
  sessionmRedirectUri?: string | null;
  sessionmClientId?: string | null;
  sessionmApiKey?: string | null;
  cognitoRedirectUri?: string;
  azure?: boolean;
  azureResponseType?: string | null;
  azureClientId?: string | null;
  azureEndpoint?: string | null;
  azureUserinfoEndpoint?: string | null;
  azureSignupEndpoint?: string | null;
  azureLogoutEndpoint?: string | null;
  azureRedirectUri?: string | null;
  azureLogoutRedirectUri?: string | null;
  thanxRedirectUri?: string | null;

  // Analytics
  enableGTMTracking?: boolean;
  tagManagerIds?: string[];
  gtmGAVersion?: string;
  /** Event format where `gtmGAVersion` is absent. */
  gaEventBuilder?: string;
  disableAnalyticsAutoInit?: boolean;
  /** An empty e-commerce entry goes before each e-commerce event. */
  supportsNullificationOfAnalyticsEcom?: boolean;
  enableFirebaseAnalytics?: boolean;
  firebaseInitOptions?: Record<string, string>;
  /** Keeps the token of guests who come from a reservation link. */
  canTrackRWGToken?: boolean;

  // Texts and links
  vendorName?: string;
  seoKeywords?: string;
  deleteFavoriteTitle?: string;
  deleteFavoriteDescription?: string;
  continueDelete?: string;
  discardDelete?: string;
  addFavoriteTitle?: string;
  addFavoriteSubTitle?: string;
  addFavoriteDescription?: string;
  continueAdding?: string;
  discardAdding?: string;
  /** For a store without online ordering that gives no message of its own. */
  availabilityMessage?: string;
  /** A store's own message to the one shown instead. */
  availabilityMessages?: Record<string, string>;
  defaultPickupMessage?: string;
  defaultCurbsideMessage?: string;
  defaultDispatchMessage?: string;
  facebook_uri?: string;
  twitter_uri?: string;
  pinterest_uri?: string;
  youtube_uri?: string;
  instagram_uri?: string;
  URLs?: BrandLinks;

  // Diagnosis
  /** Opens the "are you here" alert for `debugAreYouHereVendorId` after the start. */
  debugLaunchAreYouHereModal?: boolean;
  debugAreYouHereVendorId?: string;
  debugAlertCheckoutVendorId?: boolean;
  /** Typed as a coupon, they copy this tab's trace or session id. */
  traceIdCouponWord?: string;
  sessionIdCouponWord?: string;
}

export interface MinuteWindow {
  lower: number;
  upper: number;
}

export interface EnhancedMapFeatures {
  autoScrollLocationList?: boolean;
  pollForLocationPermissions?: boolean;
  showSearchRadius?: boolean;
  searchRadiusHollow?: boolean;
  searchRadiusFillColor?: string;
  searchRadiusBorderThickness?: number;
  animateMapPinOnInteract?: boolean;
  disablePitch?: boolean;
  offsetMapCenter?: boolean;
  offsetTopPadding?: number;
  offsetBottomPadding?: number;
  offsetLeftPadding?: number;
  offsetRightPadding?: number;
  offsetShowPaddingDebugVisuals?: boolean;
  suppressLocationMarkerEvent?: boolean;
  suppressSearchThisArea?: boolean;
  trackUserLocation?: boolean;
}

/** The brand's own pages and sites. */
export interface BrandLinks {
  newsAndStories?: string;
  giftCards?: string;
  nutritionAndAllergens?: string;
  merch?: string;
  mediaKit?: string;
  franchising?: string;
  fundraising?: string;
  careers?: string;
  contactUs?: string;
  needHelp?: string;
  privacyPolicy?: string;
  noticeOfCollection?: string;
  termsAndCondition?: string;
  deleteAccount?: string;
  /** A "mailto:" link. */
  guestRelations?: string;
  aboutCatering?: string;
}

/** The settings in force: filled once at start, before anything reads them, and only read from then on. */
export const settingsStore: Settings = {};
