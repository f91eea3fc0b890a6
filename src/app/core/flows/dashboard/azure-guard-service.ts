import { Injectable, inject } from '@angular/core';
import { type ActivatedRouteSnapshot, type CanActivate, Router } from '@angular/router';
import { filter, map, take } from 'rxjs';
import { AzureService } from '../../../api/identity/azure-service';
import { InAppBrowser } from '../../../api/interceptors/native/in-app-browser';
import { PageAddress } from '../../../api/interceptors/page-address';
import { settingsStore } from '../../settings/settings-store';
import { AppStateSelectors } from '../../state/app-state-selectors';

const WINDOW = 'location=no, beforeload=yes, clearcache=yes, footer=yes';
const SIGN_IN_WINDOW = 'location=no, beforeload=yes, clearcache=yes, cleardata=yes, footer=yes';

/** Signs guests in and out on pages that Azure hosts, for deployments with the setting `azure`. No route lists it. */
@Injectable({ providedIn: 'root' })
export class AzureGuardService implements CanActivate {
  private readonly router = inject(Router);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly azureService = inject(AzureService);
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly pageAddress = inject(PageAddress);

  /** Sends the guest to the hosted page in place of a sign-in page of our own. */
  canActivate({ data }: Pick<ActivatedRouteSnapshot, 'data'>): boolean {
    if (settingsStore.guestOnly) {
      void this.router.navigateByUrl('/');
      return false;
    }
    if (!settingsStore.azure) return true;
    const isSignup = !!data['isSignup'];
    if (settingsStore.isMobileApp) this.ionicLogin(isSignup);
    else this.pageAddress.leaveFor(this.azureService.redirectUri(isSignup));
    return false;
  }

  /** The hosted page over the phone app, which takes the guest back at the address they are sent to afterwards. */
  ionicLogin(isSignup = false): void {
    this.open(this.azureService.redirectUri(isSignup), SIGN_IN_WINDOW, (address) => {
      if (isAt(address, settingsStore.azureRedirectUri)) return pathOf(address);
      return isAt(address, settingsStore.azureLogoutRedirectUri) ? '/' : null;
    });
  }

  logout(): void {
    const address = this.azureService.logout();
    if (!settingsStore.isMobileApp) return this.pageAddress.leaveFor(address);
    this.open(address, WINDOW, (loading) =>
      isAt(loading, settingsStore.azureLogoutRedirectUri)
        ? this.appStateSelectors.snapshot.redirect || '/location'
        : null,
    );
  }

  /** Follows the hosted pages until `routeFor` names the page of the app to go on at. */
  private open(address: string, options: string, routeFor: (loading: string) => string | null): void {
    const page = this.inAppBrowser.open(address, '_blank', options);
    const routes = page.loadStarts.pipe(map(routeFor), filter(Boolean), take(1));
    routes.subscribe((route) => {
      void this.router.navigateByUrl(route);
      page.close();
    });
  }
}

/** Hosted pages carry the return address in their query, so only the beginning counts. */
function isAt(address: string, returnAddress?: string | null): boolean {
  return !!returnAddress && address.startsWith(returnAddress);
}

function pathOf(address: string): string {
  const { pathname, search, hash } = new URL(address);
  return pathname + search + hash;
}
