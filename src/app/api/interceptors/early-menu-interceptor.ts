import {
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { Injectable } from '@angular/core';
import { type Observable, from, of, switchMap } from 'rxjs';
import { takeEarlyMenu } from './early-menu';

/** Answers the first request for the chain-wide menu with what was asked for before the app had started. */
@Injectable({ providedIn: 'root' })
export class EarlyMenuInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const early = takeEarlyMenu(request.urlWithParams);
    if (!early) return next.handle(request);
    const body = early.then((answer) => (answer.ok ? answer.json() : null)).catch(() => null);
    return from(body).pipe(
      switchMap((menu) => (menu ? of(new HttpResponse({ body: menu, url: request.url })) : next.handle(request))),
    );
  }
}
