/*
 * Lets signed-in guests through and leads others to the start page, reading the state anew at each
 * navigation.
 */
import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router, type UrlTree } from '@angular/router';
import { settingsStore } from '../../settings/settings-store';
import { AppStateSelectors } from '../../state/app-state-selectors';

/** For pages of signed-in guests. */
@Injectable({ providedIn: 'root' })
export class AuthenticatedGuard implements CanActivate {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly router = inject(Router);

  canActivate(): boolean | UrlTree {
    // `guestOnly` outweighs a sign-in still held in the state, so such deployments close these
    // pages to everyone.
    const signedIn = !!this.appStateSelectors.snapshot.authentication && !settingsStore.guestOnly;
    return signedIn || this.router.parseUrl('/');
  }
}
