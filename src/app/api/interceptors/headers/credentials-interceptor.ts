import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { needsSiteCookies } from './request-marks';

/** Sends the site's cookies along with requests to the site's own host. */
@Injectable({ providedIn: 'root' })
export class CredentialsInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(needsSiteCookies(request.url) ? request.clone({ withCredentials: true }) : request);
  }
}
