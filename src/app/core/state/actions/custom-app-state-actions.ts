import { Injectable } from '@angular/core';
import { AppStateActions } from './app-state-actions';

/** The brand's facade; the app configuration binds it in place of `AppStateActions`. */
@Injectable({ providedIn: 'root' })
export class CustomAppStateActions extends AppStateActions {
  /** A coupon belongs to the guest who entered it: it isn't carried over to another identity. */
  override initializeBasket(): Promise<void> {
    return this.later(({ renewal }) => renewal.initializeBasket(false));
  }

  /** The next request of this tab begins a session id of its own: nothing links it to the guest who left. */
  override clearAuthentication(skipProviderLogout = false): Promise<void> {
    sessionStorage.removeItem('qv_session_id');
    return super.clearAuthentication(skipProviderLogout);
  }
}
