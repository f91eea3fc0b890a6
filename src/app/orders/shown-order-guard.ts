import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { readActiveOrders } from '../core/models/orders/active-orders';
import { AppStateSelectors } from '../core/state/app-state-selectors';
import { LocalAppStateSelectors } from '../core/state/local-app-state-selectors';
import { deviceStorage } from '../core/util/browser-storage';
import { isWithoutAccount } from './status-banner/banner-rules';

/**
 * By order: the signed-in guest to whom this device has shown it. It outlives a sign-out, as the browser's history does, and
 * holds only the ends of the orders' ids, which open nothing.
 */
const SHOWN_ORDERS = 'shownOrders';
/** The oldest give way, as they do in the history. */
const MOST = 300;

/** An order opens by its id alone, so the history would show the next person at the device where the former guest lives. */
export const shownOrderGuard: CanActivateFn = ({ paramMap, queryParamMap }) => {
  const id = paramMap.get('id') ?? queryParamMap.get('selectedorder');
  const order = id?.slice(-12);
  if (!order) return true;
  const user = inject(AppStateSelectors).snapshot.authentication;
  const guest = user?.userguid ?? user?.userId;
  const shown = new Map(Object.entries(deviceStorage.getJson<Record<string, string>>(SHOWN_ORDERS) ?? {}));
  if (shown.has(order)) return shown.get(order) === guest || isFollowed(id!) || inject(Router).parseUrl('/');
  if (guest) deviceStorage.setJson(SHOWN_ORDERS, Object.fromEntries([...shown.set(order, guest)].slice(-MOST)));
  return true;
};

/** The banner leads to an order without an account, whoever signs in or out. */
function isFollowed(id: string): boolean {
  const order = readActiveOrders(inject(LocalAppStateSelectors).snapshot.activeOrders).get(id);
  return !!order && isWithoutAccount(order);
}
