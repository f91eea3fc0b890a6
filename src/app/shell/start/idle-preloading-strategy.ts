import { Injectable, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, type PreloadingStrategy, type Route, Router } from '@angular/router';
import { type Observable, catchError, defer, fromEvent, of, switchMap } from 'rxjs';
import { type Download, downloads, fetchAhead, stepAt } from './downloads/downloads';

/** Milliseconds that belong to the first screen, its pictures and the next step, before anything else is fetched. */
const FIRST_SCREEN = 4000;
const LATEST_START = 10_000;
const WITHOUT_IDLE_SIGNAL = 5000;
/** Milliseconds that belong to a tap, and between two looks at whether the guest still waits. */
const AFTER_TAP = 300;
const LOOK_AGAIN = 50;

/** A page that is about to show, or waits for the server. */
const BUSY = '.ion-page-invisible, [aria-busy="true"]:not(.ion-page-hidden *)';

const hasIdleSignal = () => 'requestIdleCallback' in window;
const pause = () => new Promise((done) => setTimeout(done, LOOK_AGAIN));
const idle = () => (hasIdleSignal() ? new Promise((done) => requestIdleCallback(done)) : pause());

/**
 * Fetches script before the guest asks for it, so that every tap answers at once: first what follows the page in view, later
 * all other pages. One thing at a time, and not while the guest is waiting for something else.
 */
@Injectable({ providedIn: 'root' })
export class IdlePreloadingStrategy implements PreloadingStrategy {
  private readonly zone = inject(NgZone);
  private readonly router = inject(Router);

  private readonly missing = new Set(Object.keys(downloads) as Download[]);
  private nextSteps: Download[] = [];
  /** Each lets the router load one route. */
  private readonly waitingRoutes = new Set<() => void>();
  private firstOpened = Infinity;
  private lastOpened = 0;
  private lastTap = -Infinity;
  private isFetching = false;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      this.lastOpened = performance.now();
      this.firstOpened = Math.min(this.firstOpened, this.lastOpened); // a slow phone opens its first page late
      this.nextSteps = ['frame', ...stepAt(event.urlAfterRedirects).next];
      this.zone.runOutsideAngular(() => void this.fetchInTurn());
    });
    this.zone.runOutsideAngular(() =>
      fromEvent(document, 'pointerdown', { capture: true })
        .pipe(takeUntilDestroyed())
        .subscribe(() => (this.lastTap = performance.now())),
    );
  }

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return defer(() => this.zone.runOutsideAngular(() => this.turnOfRoute())).pipe(
      switchMap(load),
      catchError(() => of(null)), // a guest who goes there loads the page then
    );
  }

  private turnOfRoute(): Promise<void> {
    return new Promise((done) => {
      const start = () => {
        clearTimeout(latest);
        this.waitingRoutes.delete(start);
        done();
      };
      const latest = setTimeout(start, hasIdleSignal() ? LATEST_START : WITHOUT_IDLE_SIGNAL);
      if (hasIdleSignal()) this.waitingRoutes.add(start);
      void this.fetchInTurn();
    });
  }

  private async fetchInTurn(): Promise<void> {
    if (this.isFetching) return;
    this.isFetching = true;
    while (this.missing.size || this.waitingRoutes.size) {
      await idle();
      await (this.guestWaits() ? pause() : this.fetchOne());
    }
    this.isFetching = false;
  }

  private async fetchOne(): Promise<unknown> {
    const nextStep = this.nextSteps.find((step) => this.missing.has(step));
    if (!nextStep && performance.now() < this.firstOpened + FIRST_SCREEN) return pause();
    const download = nextStep ?? [...this.missing].at(0);
    const [startRoute] = this.waitingRoutes;
    if (!download) return startRoute?.();
    this.missing.delete(download);
    return fetchAhead(download);
  }

  private guestWaits(): boolean {
    const now = performance.now();
    if (now < this.lastTap + AFTER_TAP || this.router.currentNavigation()) return true;
    return now < this.lastOpened + LATEST_START && !!document.querySelector(BUSY);
  }
}
