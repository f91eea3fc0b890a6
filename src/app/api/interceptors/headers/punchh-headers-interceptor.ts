import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { parseAddress } from '../../request/addresses';

/** The loyalty service wants to know the phone behind a sign-in and a loyalty call. */
@Injectable({ providedIn: 'root' })
export class PunchhHeadersInterceptor implements HttpInterceptor {
  private readonly appStateSelectors = inject(AppStateSelectors);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.isMobileApp || !(settingsStore.punchh || settingsStore.par)) return next.handle(request);
    const { punchhDeviceId, punchhUserAgent } = this.appStateSelectors.snapshot.mobileAppSettings ?? {};
    if (!punchhDeviceId || !punchhUserAgent || !this.isLoyaltyCall(request.url)) return next.handle(request);
    const setHeaders = { 'punchh-app-device-id': punchhDeviceId, 'punchh-user-agent': punchhUserAgent };
    return next.handle(request.clone({ setHeaders }));
  }

  private isLoyaltyCall(url: string): boolean {
    // automated runs may start without a base address, which then stands as "undefined" in the text
    const address = settingsStore.automation ? url.replace('undefined', settingsStore.apiBaseUrl!) : url;
    return /punchh|apple\/signin|profiles/.test(parseAddress(address).pathname);
  }
}
