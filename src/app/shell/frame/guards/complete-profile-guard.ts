import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router } from '@angular/router';
import { SsoProviderType } from '../../../core/models/enumerations';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';

/** Asks guests of one account service for what their profile lacks, before the app's first page. */
@Injectable({ providedIn: 'root' })
export class CompleteProfileGuard implements CanActivate {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly router = inject(Router);

  canActivate(): boolean {
    const { sessionmUser } = this.appStateSelectors.snapshot;
    const asks = settingsStore.ssoProvider === SsoProviderType.SESSIONM && settingsStore.requireCompleteProfile;
    if (!asks || !sessionmUser) return true;
    const { user_profile: profile, phone_numbers } = sessionmUser;
    if (profile?.favorite_location_1 && profile.accepted_terms && phone_numbers) return true;
    void this.router.navigateByUrl('/account/complete-profile');
    return false;
  }
}
