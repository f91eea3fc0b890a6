import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { type Observable, from, switchMap } from 'rxjs';
import { goesToApiHost } from '../../request/addresses';
import { traceHeaders } from './request-marks';

/** Names the brand, the device, the visit and the app's version to the platform API. */
@Injectable({ providedIn: 'root' })
export class TraceHeadersInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!goesToApiHost(request.url)) return next.handle(request);
    return from(traceHeaders()).pipe(switchMap((setHeaders) => next.handle(request.clone({ setHeaders }))));
  }
}
