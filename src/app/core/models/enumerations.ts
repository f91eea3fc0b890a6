/** Who keeps the guests' accounts; QUORVA is the platform's own profile service. */
export enum SsoProviderType {
  PAYTRONIX = 'PAYTRONIX',
  SESSIONM = 'SESSIONM',
  PUNCHH = 'PUNCHH',
  PAR = 'PAR',
  PING = 'PING',
  THANX = 'THANX',
  AZURE = 'AZURE',
  COGNITO = 'COGNITO',
  OLO = 'OLO',
  NONE = 'NONE',
  QUORVA = 'QUORVA',
}

export enum LoyaltyProviderType {
  NONE = 'NONE',
  SESSIONM = 'SESSIONM',
  PUNCHH = 'PUNCHH',
  PAYTRONIX = 'PAYTRONIX',
  PAR = 'PAR',
}

/** Names that the platform test of the interface kit knows. */
export enum DevicePlatform {
  Mobileweb = 'mobileweb',
  Hybrid = 'hybrid',
  IOS = 'ios',
  Android = 'android',
  Electron = 'electron',
}

/** A device permission as the phone's plugins report it. */
export enum PermissionState {
  prompt = 'prompt',
  'prompt-with-rationale' = 'prompt-with-rationale',
  granted = 'granted',
  denied = 'denied',
}

export enum PushProviderType {
  punchh = 'punchh',
  par = 'par',
  firebase = 'firebase',
  paytronix = 'paytronix',
}

/** Layout of a product's option form; the metadata value "pdp-form", in upper case, names the member. */
export enum PdpFormType {
  DEFAULT = 'default',
  MODAL_DEFAULT = 'modal_default',
  IMAGES_GRID = 'images_grid',
  PIZZA_BUILDER = 'pizza_builder',
  ACCORDION = 'accordion',
}

/** Layout of a product page; the metadata value "pdp-layout", in upper case, names the member. */
export enum PdpLayout {
  MODAL = 'modal',
  PRODUCT_IMAGE_RIGHT = 'product_image_right',
  PRODUCT_IMAGE_LEFT = 'product_image_left',
  PRODUCT_IMAGE_TOP = 'product_image_top',
}

export enum MapProviderType {
  MAPBOX = 'mapbox',
  GOOGLE = 'google',
  RADAR = 'radar',
}

/** Element ids of the places that a map can be drawn into. */
export enum MapContainer {
  desktop = 'mapbox',
  mobile = 'mapboxM',
  modal = 'mapboxModal',
}

/** Where maps start when no place is known: the middle of the United States. */
export const defaultMapCenter = { lat: 39.8283, lng: -98.5795 };
export const defaultMapZoom = 10;

export enum DigitalWalletType {
  GooglePay = 'Google Pay',
  ApplePay = 'Apple Pay',
}

/** How a basket was started. */
export enum OrderOrigin {
  NEW = 'new',
  REORDER = 'reorder',
  FAVORITE = 'favorite',
  TRANSFER = 'transfer',
}

/** Where in the app a product was added to the bag. */
export enum AddMethod {
  PDP = 'pdp',
  CROSS_SELL = 'cross-sell',
  FAVORITES = 'favorites',
  REORDER = 'reorder',
  UPSELL = 'upsell',
  QUICK_ADD = 'quick-add',
  CART = 'cart',
}

export enum LoyaltyHistoryEventType {
  REDEMPTION = 'Redemption',
  CHECKIN = 'Checkin',
}

/** Sources of a loyalty discount. */
export enum RewardSourceType {
  PURCHASABLE_REWARD = 'purchasable_reward',
  PUNCHH_REWARD = 'punchh_reward',
  ACTIVE_REDEMPTION = 'active_redemption',
}

/** The lists that products stand in, as analytics names them. */
export enum ProductList {
  Carousel = 'Homepage Featured Carousel',
  Menu = 'Menu Category Page',
  Recommended = 'Cart Recommended Additions',
  Featured = 'Featured Item Menu Carousel',
}
