import { productionSettings } from './production-settings';
import type { Settings } from './settings-store';

/** What the development platform doesn't offer, or leaves to the defaults of those who read it. */
// prettier-ignore
const ABSENT: (keyof Settings)[] = [
  'baseUrl', 'mealTimeMenubaseUrl', 'cateringbaseUrl', 'URLs', 'facebook_uri', 'twitter_uri', 'pinterest_uri', 'youtube_uri',
  'instagram_uri', 'addFavoriteSubTitle', 'supportsAPIv5', 'supportsApiLogger', 'enableNativeHTTP', 'enableApiCdn',
  'sendXhrWithCredentials', 'switchApiHostToHostDomainForWeb', 'include86ItemsInMenuRequestOlo', 'maxCalendarDayRequest',
  'pxEnabled', 'enableCloudflareManagedChallengeInterceptor', 'enableCloudflareTurnstile', 'cloudflareTurnstileSiteKey',
  'timeSelectionAtCheckout', 'bypassHandoffModeSelection', 'radarBaseUrl', 'radarKey', 'mapProvider', 'mapGround', 'radarMapStyle',
  'mapboxAccessToken', 'mapboxStyleUrl', 'mapDropletImageMobile', 'mapDropletImageDesktop', 'locationCheckInterval',
  'enhancedMapFeatures', 'olopay', 'olopayEnv', 'parPayments', 'trustedPaymentOrigins', 'ssoProvider', 'loyaltyProvider',
  'defaultEmailOptIn', 'supportsNullificationOfAnalyticsEcom', 'enableFirebaseAnalytics', 'firebaseInitOptions',
  'canTrackRWGToken', 'debugLaunchAreYouHereModal', 'debugAreYouHereVendorId',
];

/**
 * The settings for work against the platform's development system. A build takes this record or the production one as a
 * whole: what is absent here stays absent.
 */
export const devEnvironment: Settings = {
  ...Object.fromEntries(Object.entries(productionSettings).filter(([key]) => !ABSENT.includes(key as keyof Settings))),

  production: false,
  envName: 'local',
  isMobileApp: false,
  firebaseUpdateKey: 'sandbox_forced_update',
  showComponentFooter: true,
  reviewFeedbackURL: 'https://survey.tarvos.test/app',
  apiBaseUrl: 'https://dev.tarvos.test/api',
  quorvaCMSClient: "Tarvo's",
  globalMenuId: 2000,
  hiddenLocationExtRefs: [],

  showTimeReadyRange: true,
  canSelectFutureDay: true,
  validateMinimumDelivery: false,
  displayDeliveryUnavailableModal: false,
  hideHandoffWhenItemNotSupported: true,
  redirectToCartAfterAddItem: true,
  crossSellMaxProducts: 9,
  cateringThreshold: 200,
  utensilCategorySlug: null,
  dynamicCalories: false,
  tipAmountDollars: [2, 4, 6],
  tipAmountPercents: [10, 15, 20],
  tipIndexDefault: 2,
  categoryImageId: 'desktop-customize',
  categoryMobileImageId: 'mobile-webapp-menu',
  emptyProductImage: '/assets/images/blank-product.jpg',
  emptyCategoryImage: '/assets/images/blank-product.jpg',
  emptyRewardImage: '/assets/images/blank-product.jpg',
  geocodeProvider: 'mapbox',
  geocodeFallback: null,
  locationSearchRadius: 15,
  locationSearchDebounce: 1500,

  oloCheckoutJs: 'https://card-fields.test/1.1.0/checkout.js',
  oloCheckoutBrandAccessId: 'EXAMPLE0SANDBOX0ACCESS0ID0000000',
  pciProxyJs: 'https://card-proxy.test/1.0.0/inline.js',
  pciProxyMerchantId: '0000000000',
  merchantIdentifier: 'merchant.example.tarvos.ordering.prelive',
  giftCardTypes: ['giftcard', "Tarvo's Test Gift Card", "Tarvo's Gift Card"],
  punchhClientId: '1'.repeat(64),
  punchhEndpoint:
    'https://loyalty.test/authorize?client_id=CLIENT_ID&force_logout=true&redirect_uri=REDIRECT_URI&response_type=code&sso=true',
  punchhRedirectUri: 'https://dev.tarvos.test/oauth/callback',
  siwaRedirectURI: 'https://dev.tarvos.test/apple/signin',
  facebookAppId: '000000000000000',
  recaptchaKey: '0'.repeat(40),
  requireCompleteProfile: true,

  seoKeywords: '',
  addFavoriteTitle: 'Favorite order',
  continueAdding: 'Done',
  discardAdding: 'Nevermind, I changed my mind',
};
