/*
 * While `pxEnabled` is set, copies the page's cookies that start with `_px` into a `perimeterX`
 * header.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';

/** Hands the bot defence's cookies of this page to the services that ask for them. */
@Injectable({ providedIn: 'root' })
export class PerimeterXInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.pxEnabled) return next.handle(request);
    const cookies = document.cookie.split('; ').filter((cookie) => cookie.startsWith('_px'));
    // Without such cookies the length is 0, and spreading 0 adds nothing, so the header is left
    // out instead of being sent empty.
    const setHeaders = { 'Content-Type': 'application/json', ...(cookies.length && { perimeterX: cookies }) };
    return next.handle(request.clone({ setHeaders }));
  }
}
