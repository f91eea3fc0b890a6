import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router, type UrlTree } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../../settings/settings-store';

/** For pages of the phone app. */
@Injectable({ providedIn: 'root' })
export class MobileAppGuard implements CanActivate {
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);

  canActivate(): boolean | UrlTree {
    const inPhoneApp = !!settingsStore.isMobileApp && this.platform.is('hybrid');
    return inPhoneApp || this.router.parseUrl('/');
  }
}
