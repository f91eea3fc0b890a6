/*
 * Decides from the current settings and the signed-in user whether a navigation goes on or turns
 * to the profile page.
 */
import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router, type UrlTree } from '@angular/router';
import { SsoProviderType } from '../../../core/models/enumerations';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';

/** Asks guests of one account service for what their profile lacks, before the app's first page. */
@Injectable({ providedIn: 'root' })
export class CompleteProfileGuard implements CanActivate {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly router = inject(Router);

  canActivate(): boolean | UrlTree {
    const { sessionmUser } = this.appStateSelectors.snapshot;
    const asks = settingsStore.ssoProvider === SsoProviderType.SESSIONM && settingsStore.requireCompleteProfile;
    // Without a user there is nothing to complete, so the guest passes.
    if (!asks || !sessionmUser) return true;
    const { user_profile: profile, phone_numbers } = sessionmUser;
    // A missing profile counts as incomplete; otherwise the favorite store, the accepted terms and
    // the phone numbers must all be present.
    const complete = !!profile?.favorite_location_1 && !!profile.accepted_terms && !!phone_numbers;
    // Returning an address tree makes the router redirect, where false would merely cancel the
    // navigation.
    return complete || this.router.parseUrl('/account/complete-profile');
  }
}
