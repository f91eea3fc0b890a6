import { DestroyRef, Injectable, inject } from '@angular/core';
import type { Subscription } from 'rxjs';
import type { OAuthToken } from '../models/guests/oauth-token';
import { AppStateActions } from '../state/actions/app-state-actions';
import { AppStateSelectors } from '../state/app-state-selectors';
import { LoggerService } from '../util/logger-service';

const CHECK_MS = 3000;
const RENEW_AHEAD_S = 3600;

/**
 * Unused by this brand. A deployment whose sign-in provider leaves renewal to the app injects it once at start. It looks
 * at the first whole token of this run and has it renewed when an hour or less is left.
 */
@Injectable({ providedIn: 'root' })
export class AuthRefreshWatcherService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly loggerService = inject(LoggerService).for('AuthRefreshWatcherService');
  private readonly subscription: Subscription;
  private readonly timer = this.setCheckInterval();
  private token?: OAuthToken | null;

  constructor() {
    this.subscription = inject(AppStateSelectors).authenticationOauth.subscribe((token) => (this.token = token));
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  private setCheckInterval() {
    return setInterval(() => this.checkAuth(), CHECK_MS);
  }

  private checkAuth(): void {
    if (!this.token?.access_token || !this.token.created_at || !this.token.expires_in) return;
    this.stop();
    if (this.token.expires_at - Date.now() / 1000 <= RENEW_AHEAD_S) void this.refreshAuth();
  }

  private async refreshAuth(): Promise<void> {
    try {
      await this.appStateActions.refreshSessionMAuthentication();
    } catch (failure) {
      this.loggerService.error('renewing the session failed: ', failure);
    }
  }

  private stop(): void {
    clearInterval(this.timer);
    this.subscription.unsubscribe();
  }
}
