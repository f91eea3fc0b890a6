import type { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import type { Query } from './client-requests';
import { type Identified, idOf } from './path-parts';

/** The signed-in guest, or only the guest's classic token. */
export type Guest = User | string | null | undefined;

export function orderingBase(): string {
  return `${settingsStore.apiBaseUrl}${settingsStore.supportsAPIv5 ? '/olo' : ''}`;
}

export function menuAddress(store: Identified, includeDisabled = false, deliveryMode?: string | null) {
  const extras = settingsStore.requestSubcategorizedMenu ? ',nested-menu' : '';
  const query: Query = [
    ['quorva', `add-restaurant-to-menu${extras}`],
    ...menuSwitches(includeDisabled || settingsStore.include86ItemsInMenuRequestOlo, deliveryMode),
  ];
  return { url: apiPath`${orderingBase()}/restaurants/${idOf(store)}/menu`, query };
}

export function menuSwitches(includeDisabled: boolean | undefined, deliveryMode: string | null | undefined): Query {
  const query: Query = includeDisabled ? [['includedisabled', true]] : [];
  return deliveryMode ? [...query, ['deliverymode', deliveryMode]] : query;
}

export function basketUrl(basket: Identified<string>, path = ''): string {
  return apiPath`${orderingBase()}/baskets/${idOf(basket)}${path}`;
}

export function orderUrl(order: Identified<string>, path = ''): string {
  return apiPath`${orderingBase()}/orders/${idOf(order)}${path}`;
}

/** A guest without a classic token stands in the path as null, until the session's token takes that segment's place. */
export function guestUrl(user: Guest, path: string): string {
  return apiPath`${orderingBase()}/users/${tokenOf(user)}${path}`;
}

export function savedProductsUrl(user: Guest): string {
  return settingsStore.supportsAPIv5 ? `${orderingBase()}/users/savedproducts` : guestUrl(user, '/savedproducts');
}

/** Where the data of cards is taken in, beside the ordering service. */
export function cardUrl(basket: Identified<string>): string {
  return apiPath`${settingsStore.apiBaseUrl}/pci/submit/${idOf(basket)}`;
}

/** Names the guest in the query, which only counts before profiles. */
export function classicToken(name: string, user: Guest): Query {
  return user && !settingsStore.supportsAPIv5 ? [[name, String(tokenOf(user))]] : [];
}

export function brandQuery(): Query {
  return [['clientid', settingsStore.apiClientId ?? '']];
}

function tokenOf(user: Guest): string | null {
  return (typeof user === 'object' ? user?.authtoken : user) ?? null;
}
