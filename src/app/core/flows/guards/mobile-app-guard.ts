/*
 * Opens a route when the settings mark the mobile app and the platform has a phone shell.
 * Otherwise it answers with the URL tree of '/', so the router redirects there instead of just
 * cancelling the navigation.
 */
import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router, type UrlTree } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../../settings/settings-store';
import { hasPhoneShell } from '../phone-shell';

/** For pages of the phone app. */
@Injectable({ providedIn: 'root' })
export class MobileAppGuard implements CanActivate {
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);

  canActivate(): boolean | UrlTree {
    const inPhoneApp = !!settingsStore.isMobileApp && hasPhoneShell(this.platform);
    return inPhoneApp || this.router.parseUrl('/');
  }
}
