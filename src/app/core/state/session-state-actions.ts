import { Injectable, inject } from '@angular/core';
import type { OAuthToken } from '../models/guests/oauth-token';
import type { User } from '../models/guests/user';
import { StateDispatcher } from './state-dispatcher';

/** Changes the session in the state. For the providers that renew it, which must not know the action facade. */
@Injectable({ providedIn: 'root' })
export class SessionStateActions {
  private readonly stateDispatcher = inject(StateDispatcher);

  setUser(user: User | null): void {
    this.stateDispatcher.dispatch('AUTHENTICATE', user);
  }

  setOAuthToken(token: OAuthToken | null): void {
    this.stateDispatcher.dispatch('AUTHENTICATE_OAUTH', token);
  }

  /**
   * Forgets all that was loaded or ordered in a guest's name, stored text included: addresses, cards, orders, rewards,
   * points; `guestChanged` follows. For a guest without account: a sign-out does all this itself, and ends the session too.
   */
  clearGuestData(): void {
    this.stateDispatcher.dispatch('CLEAR_GUEST_DATA');
  }
}
