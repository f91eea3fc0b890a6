/*
 * Sets withCredentials on web requests to the page's own hostname when the settings ask for it,
 * and passes others on unchanged.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { parseAddress } from '../request/addresses';

/** Sends the site's cookies along with requests to the site's own host. */
@Injectable({ providedIn: 'root' })
export class CredentialsInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const isWanted = settingsStore.sendXhrWithCredentials && !settingsStore.isMobileApp;
    // Hostnames leave out the port, so localhost:4200 and localhost:8080 match; browsers treat
    // these as different origins and need the flag for cookies.
    if (!isWanted || parseAddress(request.url).hostname !== location.hostname) return next.handle(request);
    return next.handle(request.clone({ withCredentials: true }));
  }
}
