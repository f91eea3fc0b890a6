import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { type Observable, catchError, from, switchMap, throwError } from 'rxjs';
import { QuorvaSSOProvider } from '../../../core/contracts/tokens';
import { OAuthToken } from '../../../core/models/guests/oauth-token';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { SessionIdentity } from '../../../core/state/session-identity';
import { failureKind, failureStatus } from '../../../core/util/failures';
import { LoggerService } from '../../../core/util/logger-service';
import { endsSoon, renewsSession } from '../../identity/session-token';
import { isPlatformAddress, placesOrder } from '../../request/addresses';

/**
 * Puts the guest's session on requests to the platform and renews it unseen: ahead of its end, or once when the server
 * refuses it. Only a refusal signs the guest out; a lost connection leaves the session for the next try.
 */
@Injectable()
export class IdpAuthInterceptor implements HttpInterceptor {
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly loggerService = inject(LoggerService).for('IdpAuthInterceptor');

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (request.headers.has('Authorization')) return next.handle(request); // the end of a session that is held no more
    const token = this.heldToken();
    if (!settingsStore.supportsAPIv5 || !token || !carriesSession(request.url)) return next.handle(request);
    if (renewsSession(request) || !endsSoon(token, Date.now())) return this.authorise(request, next, token);
    return from(this.renewAhead(request)).pipe(
      switchMap((held) => (held ? this.authorise(request, next, held) : next.handle(request))),
    );
  }

  private authorise(
    request: HttpRequest<unknown>,
    next: HttpHandler,
    token: OAuthToken,
    isRetry = false,
  ): Observable<HttpEvent<unknown>> {
    const session = this.sessionIdentity.current;
    const bearer = renewsSession(request) ? token.getRefreshToken() : token.token;
    const authorised = request.clone({
      url: withoutNullSegment(request.url),
      setHeaders: { 'Content-Type': 'application/json', Authorization: `Bearer ${bearer}` },
    });
    return next.handle(authorised).pipe(
      catchError((refusal: unknown) => {
        // a late refusal says nothing about the guest who has signed in since
        if (!isRefused(refusal, request) || this.sessionIdentity.current !== session) return throwError(() => refusal);
        if (isRetry || renewsSession(request)) {
          this.endSession(token);
          return throwError(() => refusal);
        }
        return from(this.renewRefused(refusal, token)).pipe(
          switchMap((renewed) => this.authorise(request, next, renewed, true)),
        );
      }),
    );
  }

  /**
   * The token to go on with; none when the session is over or another guest's. Much of the platform answers anybody, but a
   * payment needs the renewed one: with the old, a saved card counts as declined.
   */
  private async renewAhead({ url }: HttpRequest<unknown>): Promise<OAuthToken | null> {
    const session = this.sessionIdentity.current;
    try {
      await this.quorvaSSOProvider.refreshAuthentication();
    } catch (failure) {
      if (failureKind(failure) === 'refusal') return null;
      if (placesOrder(url)) throw failure;
    }
    return this.sessionIdentity.current === session ? this.heldToken() : null;
  }

  /** The token to try once more with. Out of reach of the server, the caller learns that, not that the session is over. */
  private async renewRefused(refusal: unknown, refused: OAuthToken): Promise<OAuthToken> {
    const session = this.sessionIdentity.current;
    try {
      await this.quorvaSSOProvider.refreshAuthentication(refused.token);
    } catch (failure) {
      throw failureKind(failure) === 'refusal' ? refusal : failure;
    }
    const token = this.heldToken();
    if (!token || this.sessionIdentity.current !== session) throw refusal;
    return token;
  }

  /** Not awaited: the sign-out sends requests of its own, which come through here. */
  private endSession(refused: OAuthToken): void {
    if (this.heldToken()?.token !== refused.token) return; // renewed meanwhile by another request
    this.appStateActions
      .clearAuthentication(true)
      .catch((failure: unknown) => this.loggerService.error('sign-out failed: ', failure));
  }

  /** Restored state holds a plain record, which can't open its refresh token. */
  private heldToken(): OAuthToken | null {
    const held = this.appStateSelectors.snapshot.authenticationOauth;
    return held ? (held instanceof OAuthToken ? held : new OAuthToken(held)) : null;
  }
}

/** Any no to a renewal is about the session; of other requests, only 401 is. */
function isRefused(failure: unknown, request: HttpRequest<unknown>): boolean {
  return failureKind(failure) === 'refusal' && (renewsSession(request) || failureStatus(failure) === 401);
}

function carriesSession(url: string): boolean {
  const ignored = ['token-exchange', ...(settingsStore.idpInterceptorIgnoredRoutes ?? [])];
  return isPlatformAddress(url) && !ignored.some((fragment) => url.includes(fragment));
}

/** The guest's data is addressed by a classic token that such a guest lacks; the bearer names them instead. */
function withoutNullSegment(url: string): string {
  return url.replace(/^([^?]*?\/users)\/null(?=[/?]|$)/, '$1');
}
