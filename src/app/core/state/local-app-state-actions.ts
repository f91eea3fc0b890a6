/*
 * Sends the values that `LocalAppStateSelectors` offers as streams. Each setter is one dispatch of
 * the value it was given, with no merging into what the state holds already. Only the active
 * orders change their form on the way, from a map to JSON text.
 */
import { Injectable, inject } from '@angular/core';
import type { ActiveOrder } from '../models/orders/active-order';
import type { AdminOption } from '../models/screens/admin-option';
import type { ParPaymentCard } from '../models/loyalty/par-payment-card';
import type { ScanCodeCache } from '../models/loyalty/scan-code-cache';
import type { UnifiedReward } from '../models/loyalty/unified-reward';
import { StateDispatcher } from './state-dispatcher';

@Injectable({ providedIn: 'root' })
export class LocalAppStateActions {
  private readonly stateDispatcher = inject(StateDispatcher);

  setLocationDrawerState(open: boolean): void {
    this.stateDispatcher.dispatch('SET_LOCATION_DRAWER_STATE', open);
  }

  /** The store whose control takes the focus back when the drawer closes. */
  setLocationDrawerReturnFocusLocationId(id: number | string | null): void {
    this.stateDispatcher.dispatch('SET_LOCATION_DRAWER_RETURN_FOCUS_LOCATION_ID', id);
  }

  setCategoryOrder(slugs: string[]): void {
    this.stateDispatcher.dispatch('SET_CATEGORY_ORDER', slugs);
  }

  /**
   * The action type says `EXREF`, without the t in the method's name. It is a plain string, so the
   * compiler wouldn't notice if the spelling changed on one side only.
   */
  setHiddenFavLocationExtrefList(references: string[]): void {
    this.stateDispatcher.dispatch('SET_HIDDEN_FAV_LOCATION_EXREF_LIST', references);
  }

  setShowLocationsFlyout(show: boolean): void {
    this.stateDispatcher.dispatch('SET_SHOW_LOCATION_FLYOUT', show);
  }

  /** By order id. The state holds them as text, and so do the browser's storage and older versions of the app. */
  setActiveOrders(orders: Map<string, ActiveOrder>): void {
    // A Map by itself would become '{}' in JSON, hence the plain object. One order with the id 7
    // gives '{"7":{...}}', and an empty map gives '{}', which `hasActiveOrders` takes for none.
    // Ids that are whole numbers come out in ascending order, whatever order the map had.
    this.stateDispatcher.dispatch('SET_ACTIVE_ORDERS', JSON.stringify(Object.fromEntries(orders)));
  }

  setUserEnteredGeofence(entered: boolean): void {
    this.stateDispatcher.dispatch('SET_USER_ENTERED_GEOFENCE', entered);
  }

  setAdminOptions(options: AdminOption[]): void {
    this.stateDispatcher.dispatch('SET_ADMIN_OPTIONS', options);
  }

  setParPaymentCards(cards: ParPaymentCard[]): void {
    this.stateDispatcher.dispatch('SET_PAR_PAYMENT_CARDS', cards);
  }

  /**
   * null stands for no preferred card.
   */
  setPreferredCard(card: ParPaymentCard | null): void {
    this.stateDispatcher.dispatch('SET_PREFERRED_CARD', card);
  }

  setPreferredReward(reward: UnifiedReward | null): void {
    this.stateDispatcher.dispatch('SET_PREFERRED_REWARD', reward);
  }

  setScanCode(codes: ScanCodeCache | null): void {
    this.stateDispatcher.dispatch('SET_SCAN_CODE', codes);
  }
}
