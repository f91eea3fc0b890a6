import { Injectable, inject } from '@angular/core';
import { AppStateSelectors } from './app-state-selectors';

/**
 * Tells whose session it is right now. Whoever waits for an answer compares the number before and after: when it has
 * changed, the answer belongs to another guest and must be neither shown nor kept. Renewing the token of a session
 * doesn't change it.
 */
@Injectable({ providedIn: 'root' })
export class SessionIdentity {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private count = 0;
  private hasToken = false;
  private guest: unknown = null;

  constructor() {
    this.appStateSelectors.authenticationOauth.subscribe((token) => {
      if (Boolean(token) === this.hasToken) return;
      this.hasToken = Boolean(token);
      this.count++;
    });
    this.appStateSelectors.authentication.subscribe((user) => {
      const guest = user ? (user.userguid ?? user.userId ?? user.authtoken ?? null) : null;
      if (guest === this.guest) return;
      // with a token at hand, the first user only completes the sign-in that the token began
      if (this.guest !== null || !this.hasToken) this.count++;
      this.guest = guest;
    });
  }

  get current(): number {
    return this.count;
  }
}
