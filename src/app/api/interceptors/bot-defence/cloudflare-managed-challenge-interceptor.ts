/*
 * Lets requests through, and when one fails with a challenge, waits for the solver and then
 * repeats it once. The solver's code is loaded on the first challenge, so ordinary requests don't
 * pay for it.
 */
import {
  type HttpEvent,
  type HttpHandler,
  HttpErrorResponse,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { type Observable, catchError, from, switchMap, throwError } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { needsClearanceCookie } from '../headers/request-marks';

/** Has the challenge solved with which the API's bot defence met a request, and sends the request again. */
@Injectable({ providedIn: 'root' })
export class CloudflareManagedChallengeInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.enableCloudflareManagedChallengeInterceptor) return next.handle(request);
    const sent = needsClearanceCookie(request.url) ? request.clone({ withCredentials: true }) : request;
    // The first try and the repeat both use this request, so both carry credentials where the
    // clearance cookie needs them.
    return next.handle(sent).pipe(
      catchError((failure: unknown) => {
        if (!isChallenge(failure)) return throwError(() => failure);
        // The repeat runs outside this catchError: a second challenge goes to the caller as a
        // failure and can't cause a loop. If clear rejects, nothing is repeated.
        return from(this.clear(failure)).pipe(switchMap(() => next.handle(sent)));
      }),
    );
  }

  private async clear(failure: unknown): Promise<void> {
    const { ChallengeSolver } = await import('./challenge-solver');
    await this.injector.get(ChallengeSolver).clear(failure);
  }
}

function isChallenge(failure: unknown): boolean {
  return failure instanceof HttpErrorResponse && failure.headers.get('cf-mitigated') === 'challenge';
}
