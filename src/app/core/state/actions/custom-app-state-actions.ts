import { Injectable } from '@angular/core';
import { AppStateActions } from './app-state-actions';

/** The brand's facade; the app configuration binds it in place of `AppStateActions`. */
@Injectable({ providedIn: 'root' })
export class CustomAppStateActions extends AppStateActions {
  /** A coupon belongs to the guest who entered it: it isn't carried over to another identity. */
  override initializeBasket(): Promise<void> {
    return this.later(({ renewal }) => renewal.initializeBasket(false));
  }
}
