/*
 * Derives a short platform name from the app's own platform label and sets it as a header on each
 * request it handles.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { UtilService } from '../../../core/util/util-service';

/** Tells where the guest orders: "web", "ios", "android" or "kiosk". */
@Injectable({ providedIn: 'root' })
export class PlatformHeaderInterceptor implements HttpInterceptor {
  private readonly utilService = inject(UtilService);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    // Lower case has to come first, since replace heeds case: "iOS App" becomes "ios app", then
    // "ios " and, trimmed, "ios".
    const platform = this.utilService.getPlatform().toLowerCase().replace('app', '').trim();
    return next.handle(request.clone({ setHeaders: { 'quorva-platform': platform } }));
  }
}
