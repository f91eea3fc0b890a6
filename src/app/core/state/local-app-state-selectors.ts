/*
 * Offers keys of `localAppState` as streams that are made once, with the service, and shared by
 * whoever injects it.
 */
import { Injectable } from '@angular/core';
import { map } from 'rxjs';
import { SliceSelectors } from './slice-selectors';

@Injectable({ providedIn: 'root' })
export class LocalAppStateSelectors extends SliceSelectors<'localAppState'> {
  /**
   * Field initialisers run after `super` has returned, so the store that `select` reads from is
   * already injected.
   */
  readonly openLocationDrawer = this.select('openLocationDrawer');
  readonly categoryOrder = this.select('categoryOrder');
  readonly showLocationsFlyout = this.select('showLocationsFlyout');
  readonly hiddenFavLocationExrefList = this.select('hiddenFavLocationExrefList');
  /**
   * The JSON text from `setActiveOrders`, not a map. `hasActiveOrders` is built from this field,
   * so it must stay below it; it gives true again when one set of orders replaces another.
   */
  readonly activeOrders = this.select('activeOrders');
  /** Whether orders are followed, for those who load what reads them only then. */
  readonly hasActiveOrders = this.activeOrders.pipe(map((orders) => Boolean(orders && orders !== '{}')));
  readonly userEnteredGeofence = this.select('userEnteredGeofence');
  readonly adminOptions = this.select('adminOptions');
  readonly parPaymentCards = this.select('parPaymentCards');
  readonly preferredCard = this.select('preferredCard');
  readonly preferredReward = this.select('preferredReward');
  readonly scanCode = this.select('scanCode');

  constructor() {
    super('localAppState');
  }
}
