/*
 * Catches challenge failures, obtains clearance in one of three ways and repeats the request. The
 * native app opens an in-app browser, a page on the API's own host can show the Turnstile overlay,
 * and other pages leave for the challenge page. A flag in sessionStorage marks a running
 * challenge, and a window event carries its outcome to the requests that wait. A solver therefore
 * has to end with signal or redirect, or the waiting requests hang.
 */
import {
  type HttpEvent,
  type HttpHandler,
  HttpErrorResponse,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  type Observable,
  catchError,
  endWith,
  filter,
  firstValueFrom,
  from,
  fromEvent,
  map,
  switchMap,
  take,
  throwError,
} from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { parseAddress } from '../request/addresses';
import { keepClearance } from './clearance';
import { InAppBrowser } from './native/in-app-browser';
import { PageAddress } from './page-address';
import { TurnstileOverlay } from './turnstile-overlay';

const ACTIVE = 'turnstile_active';
const COMPLETE = 'turnstile_complete';
const IN_APP_OPTIONS = 'location=no,clearcache=yes,cleardata=yes,clearsessioncache=yes,footer=no,toolbar=no';

interface Completion {
  success: boolean;
  error?: unknown;
}

/**
 * Obtains clearance when the API's bot defence challenges a request, and sends the request again. One request of a tab
 * solves the challenge; those challenged meanwhile wait for its outcome and share it.
 */
@Injectable({ providedIn: 'root' })
export class CloudflareManagedChallengeInterceptor implements HttpInterceptor {
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly turnstileOverlay = inject(TurnstileOverlay);
  private readonly pageAddress = inject(PageAddress);

  constructor() {
    sessionStorage.removeItem(ACTIVE); // a reload in the middle of a challenge leaves nobody who would end it
  }

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!settingsStore.enableCloudflareManagedChallengeInterceptor) return next.handle(request);
    const isCrossOriginCall = !this.isNative && this.isCrossOrigin && parseAddress(request.url).host === this.apiHost;
    const sent = isCrossOriginCall ? request.clone({ withCredentials: true }) : request; // the clearance is a cookie of the API host
    return next.handle(sent).pipe(
      catchError((failure: unknown) => {
        if (!isChallenge(failure)) return throwError(() => failure);
        // Errors of the repeated request aren't caught here, so a second challenge reaches the
        // caller and no loop arises.
        return from(this.clear(failure)).pipe(switchMap(() => next.handle(sent)));
      }),
    );
  }

  private get isNative(): boolean {
    return Boolean(settingsStore.isMobileApp && settingsStore.enableNativeHTTP);
  }

  private get apiHost(): string {
    return parseAddress(settingsStore.apiBaseUrl!).host;
  }

  private get isCrossOrigin(): boolean {
    return location.host !== this.apiHost;
  }

  /** Resolves when the request may be sent again. */
  private clear(failure: unknown): Promise<void> {
    if (sessionStorage.getItem(ACTIVE)) return this.outcomeOfOther();
    const hasTurnstile = settingsStore.enableCloudflareTurnstile && settingsStore.cloudflareTurnstileSiteKey;
    // Leaving the page solves nothing for this request, so it fails with its original error. The
    // flag isn't set on this path, as no outcome will be signalled.
    if (!this.isNative && (this.isCrossOrigin || !hasTurnstile)) {
      this.redirect();
      return Promise.reject(failure);
    }
    // Set before the solver starts, without an await in between, so that two failures in a row
    // can't both open a challenge.
    sessionStorage.setItem(ACTIVE, 'true');
    return this.isNative ? this.solveInApp() : this.solveWithTurnstile();
  }

  private async outcomeOfOther(): Promise<void> {
    // The listener is attached synchronously, within the same call that saw the flag, so the event
    // can't slip by in between.
    const { detail } = await firstValueFrom(fromEvent<CustomEvent<Completion>>(window, COMPLETE));
    if (!detail.success) throw detail.error;
  }

  private solveWithTurnstile(): Promise<void> {
    return new Promise((resolve, reject) => {
      // Reached when the script doesn't load or the widget reports an error; the guest is then
      // sent to the challenge page instead.
      const fail = (error: unknown) => {
        this.redirect();
        this.turnstileOverlay.hide();
        this.signal({ success: false, error });
        reject(error);
      };
      const solved = (preClearanceObtained: boolean) => {
        if (preClearanceObtained) {
          this.turnstileOverlay.hide();
          this.signal({ success: true });
          return resolve();
        }
        // The overlay stays open here, so the guest may answer again. This request and the waiting
        // ones have already failed by then; a later success closes the overlay, and resolve has no
        // effect on the settled promise.
        const error = new Error('Unable to obtain pre-clearance');
        this.signal({ success: false, error });
        reject(error);
      };
      this.turnstileOverlay.show(solved, fail).catch(fail);
    });
  }

  private async solveInApp(): Promise<void> {
    const landingPage = `https://${this.apiHost}/hello`;
    const browser = this.inAppBrowser.open(this.challengePage(btoa(landingPage)), '_blank', IN_APP_OPTIONS);
    const outcome = browser.loadStarts.pipe(
      map((address) => {
        const { origin, pathname, hash } = new URL(address);
        if (origin + pathname === landingPage) return hash.slice(1);
        return address.includes('cf_fail') ? null : undefined;
      }),
      filter((clearance) => clearance !== undefined),
      endWith(null), // closed by hand
      take(1),
    );
    const clearance = await firstValueFrom(outcome);
    if (clearance === null) {
      const error = new Error('Unable to obtain challenge clearance');
      this.signal({ success: false, error });
      throw error;
    }
    // Kept before the signal, so that the clearance is in storage when the waiting requests are
    // sent again.
    keepClearance(clearance);
    browser.close();
    this.signal({ success: true });
  }

  /** Leaves the app for the API host's challenge page, which sends the guest back here. */
  private redirect(): void {
    sessionStorage.removeItem(ACTIVE);
    this.pageAddress.leaveFor(this.challengePage(this.pageAddress.encoded()));
  }

  private challengePage(returnAddress: string): string {
    return `https://${this.apiHost}/managed-challenge-redirect?url=${returnAddress}`;
  }

  private signal(detail: Completion): void {
    window.dispatchEvent(new CustomEvent(COMPLETE, { detail }));
    // Waiting requests continue in microtasks, after this line has run. One that is challenged
    // again thus finds no flag and starts a new challenge, rather than waiting for an event that
    // has passed.
    sessionStorage.removeItem(ACTIVE);
  }
}

function isChallenge(failure: unknown): boolean {
  if (!(failure instanceof HttpErrorResponse)) return false;
  const headers: { get?: unknown } = failure.headers; // a plain record when the phone's HTTP client failed
  if (typeof headers.get === 'function') return failure.headers.get('cf-mitigated') === 'challenge';
  // HttpHeaders ignores the case of names but a plain record doesn't, so "CF-Mitigated" has to be
  // matched by hand.
  return Object.entries(headers).some(
    ([name, value]) => name.toLowerCase() === 'cf-mitigated' && value === 'challenge',
  );
}
