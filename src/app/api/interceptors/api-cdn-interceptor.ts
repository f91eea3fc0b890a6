import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { goesToApiHost, parseAddress } from '../request/addresses';

/** Marks API requests for the content network in front of the API, or sends them through the site's own host. */
@Injectable({ providedIn: 'root' })
export class ApiCdnInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.enableApiCdn || !goesToApiHost(request.url)) return next.handle(request);
    const setHeaders = {
      clientid: settingsStore.apiClientId ?? '',
      'x-quorva-api': '1',
      'Content-Type': 'application/json',
    };
    return next.handle(request.clone({ setHeaders, url: this.address(request.url) }));
  }

  private address(url: string): string {
    const isServedSite = !settingsStore.isMobileApp && !location.origin.includes('localhost');
    if (!isServedSite || !settingsStore.switchApiHostToHostDomainForWeb) return url;
    const { pathname, search } = parseAddress(url);
    return location.origin + pathname + search;
  }
}
