import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { AppStateSelectors } from '../core/state/app-state-selectors';
import { tabStorage } from '../core/util/browser-storage';

/** By order: the signed-in guest to whom this tab has shown it. It outlives a sign-out, as the tab's history does. */
const SHOWN_ORDERS = 'shownOrders';

/** An order opens by its id alone, so Back would show the next person at the device where the former guest lives. */
export const shownOrderGuard: CanActivateFn = ({ paramMap, queryParamMap }) => {
  const order = paramMap.get('id') ?? queryParamMap.get('selectedorder');
  if (!order) return true;
  const user = inject(AppStateSelectors).snapshot.authentication;
  const guest = user?.userguid ?? user?.userId;
  const shown = new Map(Object.entries(tabStorage.getJson<Record<string, string>>(SHOWN_ORDERS) ?? {}));
  if (shown.has(order)) return shown.get(order) === guest || inject(Router).parseUrl('/');
  if (guest) tabStorage.setJson(SHOWN_ORDERS, Object.fromEntries(shown.set(order, guest)));
  return true;
};
