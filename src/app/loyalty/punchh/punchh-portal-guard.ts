/*
 * Decides whether an account page may open, and refuses by starting another way out before it
 * answers false. Sites for guests only go home; where the redirect portal is in use, the guest
 * goes to the address built by `PunchhService`, in the in-app browser or in the page itself.
 */
import { Injectable, inject } from '@angular/core';
import { type CanActivate, Router } from '@angular/router';
import { take, filter } from 'rxjs';
import { InAppBrowser } from '../../api/interceptors/native/in-app-browser';
import { PageAddress } from '../../api/interceptors/page-address';
import { SsoProviderType } from '../../core/models/enumerations';
import { settingsStore } from '../../core/settings/settings-store';
import { toUrl } from '../../core/util/addresses/web-address';
import { PunchhService } from './punchh-service';

/** Keeps account pages from sites without accounts, and sends guests to the loyalty service's own pages where it keeps them. */
@Injectable({ providedIn: 'root' })
export class PunchhPortalGuard implements CanActivate {
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly pageAddress = inject(PageAddress);
  private readonly punchhService = inject(PunchhService);
  private readonly router = inject(Router);

  canActivate(): boolean {
    // Comes first, so a site for guests only leads home even when the portal is switched on.
    if (settingsStore.guestOnly) {
      void this.router.navigateByUrl('/');
      return false;
    }
    if (settingsStore.ssoProvider !== SsoProviderType.PUNCHH || !settingsStore.punchhUseRedirectPortal) return true;
    if (settingsStore.isMobileApp) this.openPortal();
    else this.pageAddress.leaveFor(this.punchhService.redirectUri());
    return false;
  }

  private openPortal(): void {
    const page = this.inAppBrowser.open(this.punchhService.redirectUri(), '_blank', 'location=no, clearcache=yes');
    // The filter must stand before `take(1)`: the other way round, the first page to load would
    // use up the only turn.
    page.loadStarts.pipe(filter(isWayBack), take(1)).subscribe((address) => {
      const { pathname, search } = new URL(address);
      void this.router.navigateByUrl(pathname + search);
      page.close();
    });
  }
}

/** The sign-in page carries the way back in its query, so the text alone does not tell. */
function isWayBack(address: string): boolean {
  const reached = toUrl(address);
  // Needs a full address in the settings, since `URL` throws on anything else.
  const expected = new URL(settingsStore.punchhRedirectUri!);
  return reached?.origin === expected.origin && reached.pathname === expected.pathname;
}
