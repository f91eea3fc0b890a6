/*
 * Watches failed responses for signs of a Cloudflare challenge and, on finding one, leaves the app
 * for a security page. challengeKind sorts the failure into a kind that becomes part of the
 * address, and the current page goes along as originalUrl. The caller still gets the failure,
 * because tap only observes it.
 */
import {
  type HttpEvent,
  type HttpHandler,
  HttpErrorResponse,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { PageAddress } from '../page-address';

/** Sends a challenged web guest to the site's own challenge pages, where challenges aren't solved inside the app. */
@Injectable({ providedIn: 'root' })
export class CloudflareChallengeInterceptor implements HttpInterceptor {
  private readonly pageAddress = inject(PageAddress);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (settingsStore.isMobileApp || settingsStore.enableCloudflareManagedChallengeInterceptor)
      return next.handle(request);
    return next.handle(request).pipe(
      tap({
        error: (failure: unknown) => {
          const kind = failure instanceof HttpErrorResponse ? challengeKind(failure) : 'no-challenge';
          if (kind !== 'no-challenge')
            this.pageAddress.leaveFor(`/security-${kind}?originalUrl=${this.pageAddress.encoded()}`);
        },
      }),
    );
  }
}

function challengeKind({ headers, status, error }: HttpErrorResponse): string {
  const mitigated = headers.get('cf-mitigated');
  if (mitigated) return mitigated;
  const isPage = headers.get('content-type')?.includes('text') && headers.get('server') === 'cloudflare';
  if (!isPage || ![403, 503].includes(status)) return 'no-challenge';
  // The body decides only after content type, server and status have matched; an error that is a
  // plain object becomes "[object Object]" here and counts as no challenge.
  const text = String(error);
  // Must come before the wider test: a 403 page with both "captcha" and "cloudflare" has to lead
  // to /security-challenge, not to /security-js-challenge.
  if (text.includes('captcha')) return 'challenge';
  return /challenge|cloudflare/.test(text) ? 'js-challenge' : 'no-challenge';
}
