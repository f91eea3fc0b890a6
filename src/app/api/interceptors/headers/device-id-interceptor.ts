/*
 * Adds the phone's identifier to requests from the installed app, and sends them without it when
 * the phone gives none.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { type Observable, from, switchMap } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { deviceIdentifier } from './device';

@Injectable({ providedIn: 'root' })
export class DeviceIdInterceptor implements HttpInterceptor {
  private readonly platform = inject(Platform);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.isMobileApp || !this.platform.is('hybrid')) return next.handle(request);
    // Both outcomes yield a request, so this promise doesn't reject when the identifier can't be
    // read.
    const marked = deviceIdentifier().then(
      (identifier) => request.clone({ setHeaders: { 'X-Device-Id': identifier } }),
      () => request, // a phone that doesn't name itself may order all the same
    );
    // Sending happens after that fallback, so a failed request isn't taken for a missing
    // identifier and sent a second time.
    return from(marked).pipe(switchMap((sent) => next.handle(sent)));
  }
}
