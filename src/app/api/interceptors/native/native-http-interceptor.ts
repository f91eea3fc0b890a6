import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { type Observable, defer } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';

/** Ends the chain in the phone app: requests leave through the phone's HTTP client instead of the web view's. */
@Injectable({ providedIn: 'root' })
export class NativeHttpInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.isMobileApp || !settingsStore.enableNativeHTTP) return next.handle(request);
    return defer(async () => {
      const { NativeTransport } = await import('./native-transport');
      return this.injector.get(NativeTransport).send(request);
    });
  }
}
