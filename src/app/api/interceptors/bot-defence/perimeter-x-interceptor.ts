import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { botDefenceHeaders } from '../headers/request-marks';

/** Hands the bot defence's cookies of this page to the services that ask for them. */
@Injectable({ providedIn: 'root' })
export class PerimeterXInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(request.clone({ setHeaders: botDefenceHeaders() }));
  }
}
