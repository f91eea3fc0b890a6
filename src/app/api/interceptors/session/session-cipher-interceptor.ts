/*
 * Makes renewals, and answers that bring a refresh token, wait for `loadCipher`, while other
 * traffic passes without delay.
 */
import {
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { Injectable } from '@angular/core';
import { type Observable, concatMap, from, map, of, switchMap } from 'rxjs';
import { valueAt } from '../../../core/util/outside-data';
import { loadCipher } from '../../../core/util/session-cipher';
import { renewsSession } from '../../identity/session-token';

/** Session tokens build themselves without waiting, so their cipher is there before a renewal is sent or an answer brings one. */
@Injectable({ providedIn: 'root' })
export class SessionCipherInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const events = renewsSession(request)
      ? from(loadCipher()).pipe(switchMap(() => next.handle(request)))
      : next.handle(request);
    // `concatMap` keeps the events in order: one that follows a waiting answer waits too.
    return events.pipe(
      concatMap((event) => (bringsRefreshToken(event) ? from(loadCipher()).pipe(map(() => event)) : of(event))),
    );
  }
}

/**
 * The token may lie at the top of the body or under `authToken`. Events without a full response,
 * such as upload progress, count as having no body.
 */
function bringsRefreshToken(event: HttpEvent<unknown>): boolean {
  const body = event instanceof HttpResponse ? event.body : null;
  return Boolean(valueAt(body, 'refreshToken') || valueAt(body, 'authToken', 'refreshToken'));
}
