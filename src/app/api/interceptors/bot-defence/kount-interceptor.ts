/*
 * Adds two headers, the selected restaurant's reference and the Kount session, to requests that
 * submit a payment. Other requests, and sites without the kount setting, pass unchanged.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { parseAddress } from '../../request/addresses';

/** Ties a payment to the fraud check's session that began at checkout. */
@Injectable({ providedIn: 'root' })
export class KountInterceptor implements HttpInterceptor {
  private readonly appStateSelectors = inject(AppStateSelectors);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    // Only the path is compared, so "pci/submit" inside a query doesn't count.
    if (!settingsStore.kount || !parseAddress(request.url).pathname.includes('pci/submit')) return next.handle(request);
    // Read anew for each payment, so a restaurant or session chosen after the app started is the
    // one sent.
    const { selectedLocation, kountSessionId } = this.appStateSelectors.snapshot;
    const setHeaders = { RestaurantExtRef: String(selectedLocation?.extref), KountSessionId: String(kountSessionId) };
    return next.handle(request.clone({ setHeaders }));
  }
}
