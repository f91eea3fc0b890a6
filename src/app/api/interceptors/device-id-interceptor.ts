/*
 * Puts the phone's identifier into the X-Device-Id header of requests made by the installed app;
 * others go out unchanged.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { type Observable, from, switchMap } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { deviceIdentifier } from './device';

@Injectable({ providedIn: 'root' })
export class DeviceIdInterceptor implements HttpInterceptor {
  private readonly platform = inject(Platform);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    // The setting alone isn't enough: "hybrid" holds only inside a native shell, so the same build
    // opened in a browser skips the plugin.
    if (!settingsStore.isMobileApp || !this.platform.is('hybrid')) return next.handle(request);
    // The identifier arrives as a promise, so the request is sent only once it is known.
    return from(deviceIdentifier()).pipe(
      switchMap((identifier) => next.handle(request.clone({ setHeaders: { 'X-Device-Id': identifier } }))),
    );
  }
}
