/*
 * Puts a bearer on loyalty calls and on user deletions when `punchh` is set and `supportsAPIv5`
 * isn't. `intercept` checks the settings, the address and the held session in turn, and passes the
 * request on unchanged if one of them doesn't fit. `token` then picks the bearer by the sign-in
 * provider.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { isPlatformAddress, parseAddress } from '../../request/addresses';

/** Authorises loyalty calls with the loyalty provider's token, where the platform keeps no sessions of its own. */
@Injectable({ providedIn: 'root' })
export class LoyaltyAuthInterceptor implements HttpInterceptor {
  private readonly appStateSelectors = inject(AppStateSelectors);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const isInUse = settingsStore.punchh && !settingsStore.supportsAPIv5;
    if (!isInUse || !this.qualifies(request) || !this.appStateSelectors.snapshot.authenticationOauth)
      return next.handle(request);
    const setHeaders = { 'Content-Type': 'application/json', Authorization: `Bearer ${this.token()}` };
    return next.handle(request.clone({ setHeaders }));
  }

  private qualifies({ url, method }: HttpRequest<unknown>): boolean {
    // Only the path is searched, so a `punchhv2` in the query doesn't count.
    const { pathname } = parseAddress(url);
    return (
      isPlatformAddress(url) &&
      (pathname.includes('punchhv2') || (pathname.includes('user') && method.toUpperCase() === 'DELETE'))
    );
  }

  private token(): string | undefined {
    const { authenticationOauth, authenticationOauthLoyalty, authentication } = this.appStateSelectors.snapshot;
    if (settingsStore.ssoProvider !== 'COGNITO') return authenticationOauth?.access_token;
    const profile = authentication?.idpProfile;
    // `||` also passes over empty text: without a loyalty token and with an empty
    // `primary_idp_id`, `sub` is taken.
    return authenticationOauthLoyalty?.access_token || profile?.primary_idp_id || profile?.sub || profile?.uuid;
  }
}
