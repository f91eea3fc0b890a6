import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { goesToApiHost } from '../request/addresses';
import { cdnAddress, cdnHeaders } from './headers/request-marks';

/** Marks API requests for the content network in front of the API, or sends them through the site's own host. */
@Injectable({ providedIn: 'root' })
export class ApiCdnInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.enableApiCdn || !goesToApiHost(request.url)) return next.handle(request);
    return next.handle(request.clone({ setHeaders: cdnHeaders(), url: cdnAddress(request.url) }));
  }
}
