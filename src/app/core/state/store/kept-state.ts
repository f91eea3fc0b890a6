import { LastSessionOrder } from '../../models/orders/last-session-order';
import { MobileAppSettings } from '../../models/screens/mobile-app-settings';
import { OAuthToken } from '../../models/guests/oauth-token';
import { PendingConfirmation } from '../../models/guests/pending-confirmation';
import { Restaurant } from '../../models/stores/restaurant';
import { valueAt } from '../../util/outside-data';
import type { AppState } from './app-state';
import type { LocalAppState } from './local-app-state';
import { fromReferenceText, toReferenceText } from './reference-text';
import type { RootState } from './root-state';

/** What outlives a reload, in the order in which it is stored. */
const APP_KEYS = [
  'authentication',
  'pendingAccountConfirmation',
  'basket',
  'lastSessionOrder',
  'redirect',
  'tipIndex',
  'userTip',
  'defaultTip',
  'authenticationOauth',
  'confirmationPageViewed',
  'mobileAppSettings',
  'selectedLocation',
  'formerGuestsBasket',
] as const satisfies (keyof AppState)[];
const LOCAL_KEYS = ['activeOrders', 'userEnteredGeofence'] as const satisfies (keyof LocalAppState)[];

type AppKey = (typeof APP_KEYS)[number];
type Kept = { [Key in AppKey]-?: NonNullable<AppState[Key]> };

/** Menus are large and old after a reload, and a basket's lines come back with its first read: neither is stored. */
const STORED_FORMS: { [Key in AppKey]?: (value: Kept[Key]) => unknown } = {
  basket: (basket) =>
    basket.standsInFor === undefined
      ? without(basket, [...BASKET_PARTS, 'linesUnread'])
      : storedForm('basket', basket.standsInFor),
  selectedLocation: (store) => without(store, ['menu']),
  lastSessionOrder: ({ basket, orderResponse, ...order }) => ({
    ...order,
    basket: without(basket, ['crosssell', 'quorva', 'restaurant']),
    // The order just placed names no store, whose clock its times need.
    orderResponse: orderResponse && {
      ...orderResponse,
      restaurant: without(orderResponse.restaurant ?? basket?.restaurant, ['menu']),
    },
  }),
};
const BASKET_PARTS = ['products', 'restaurant', 'crosssell', 'quorva'];

/** How a stored copy becomes what it was. Basket, store and user are rebuilt by `rehydrateAppState`, which links them. */
const RESTORED_FORMS: { [Key in AppKey]?: (copy: Kept[Key], current: Kept[Key] | null | undefined) => unknown } = {
  authenticationOauth: (token) => new OAuthToken(token),
  pendingAccountConfirmation: (confirmation) => new PendingConfirmation(confirmation),
  mobileAppSettings: (settings) => new MobileAppSettings(settings),
  lastSessionOrder: ({ basket, orderResponse, ...order }) => {
    const restaurant = orderResponse?.restaurant && new Restaurant(orderResponse.restaurant);
    return new LastSessionOrder({
      ...order,
      basket: basket && { ...basket, restaurant },
      orderResponse: orderResponse && { ...orderResponse, restaurant },
    });
  },
  // Changed in another tab: the lines shown here stay until they are read anew.
  basket: (basket, current) => ({
    ...(current && current.id === basket.id && current.vendorid === basket.vendorid ? only(current, BASKET_PARTS) : {}),
    ...basket,
    linesUnread: true,
  }),
};

/** The kept values themselves, to see whether one was replaced. */
export function keptValues({ appState, localAppState }: RootState): unknown[] {
  return [...APP_KEYS.map((key) => appState[key]), ...LOCAL_KEYS.map((key) => localAppState[key])];
}

export function toStoredText({ appState, localAppState }: RootState): string {
  return toReferenceText({
    appState: Object.fromEntries(APP_KEYS.map((key) => [key, storedForm(key, appState[key])])),
    eventState: {},
    locationState: {},
    localAppState: only(localAppState, LOCAL_KEYS),
  });
}

/**
 * The state with the kept values of the text, each taken whole: half of one guest's record and half of another's is nobody.
 * A value that equals the present one leaves that in place, with its menu or its lines. Throws when the text is damaged.
 */
export function withStoredText(root: RootState, text: string): RootState {
  const stored = fromReferenceText<RootState>(text);
  const appState: Record<string, unknown> = { ...root.appState };
  for (const key of APP_KEYS) {
    const copy = stored.appState[key];
    const current = root.appState[key];
    if (copy === undefined || toReferenceText([copy]) === toReferenceText([storedForm(key, current)])) continue;
    appState[key] = restoredForm(key, copy, current);
  }
  // An order on trial stays in this tab's hands, whatever another one does to the guest's own bag.
  const { basket } = root.appState;
  if (basket?.standsInFor !== undefined && appState['basket'] !== basket)
    appState['basket'] = { ...basket, standsInFor: appState['basket'] };
  return {
    ...root,
    appState: appState as unknown as AppState,
    localAppState: { ...root.localAppState, ...only(stored.localAppState, LOCAL_KEYS) },
  };
}

function storedForm<Key extends AppKey>(key: Key, value: Kept[Key] | null | undefined): unknown {
  const form = STORED_FORMS[key];
  return value && form ? form(value) : value;
}

function restoredForm<Key extends AppKey>(
  key: Key,
  copy: Kept[Key] | null,
  current: Kept[Key] | null | undefined,
): unknown {
  return (copy && RESTORED_FORMS[key]?.(copy, current)) ?? copy;
}

function without(record: object | null | undefined, names: string[]): unknown {
  return record && Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)));
}

function only(record: object | undefined, names: readonly string[]): Record<string, unknown> {
  return Object.fromEntries(
    names.map((name) => [name, valueAt(record, name)]).filter(([, value]) => value !== undefined),
  );
}
