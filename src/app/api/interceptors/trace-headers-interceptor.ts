/*
 * Adds trace, session, client and version headers to requests that go to the API host and leaves
 * others unchanged. The headers are gathered asynchronously, so the request is sent once they are
 * there; if gathering them fails, the caller gets that failure and nothing is sent.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { type Observable, from, switchMap } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { goesToApiHost } from '../request/addresses';
import { appVersion } from './device';
import { sessionId, traceId } from './trace-ids';

/** Names the brand, the device, the visit and the app's version to the platform API. */
@Injectable({ providedIn: 'root' })
export class TraceHeadersInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!goesToApiHost(request.url)) return next.handle(request);
    return from(this.headers()).pipe(switchMap((setHeaders) => next.handle(request.clone({ setHeaders }))));
  }

  private async headers(): Promise<Record<string, string>> {
    // In a browser the version stays undefined, and the spread below then adds no `x-app-version`
    // at all.
    const version = settingsStore.isMobileApp ? await appVersion() : undefined;
    return {
      clientid: settingsStore.apiClientId ?? '',
      'Content-Type': 'application/json',
      'x-qvapi-trace-id': await traceId(),
      'x-qvapi-session-id': sessionId(),
      ...(version && { 'x-app-version': version }),
    };
  }
}
