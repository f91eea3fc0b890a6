import { Injectable } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { Observable, catchError, of, switchMap } from 'rxjs';
import { loadCipher } from '../../core/util/session-cipher';

/** Milliseconds that belong to the first screen, its data and its pictures, from the moment its page is opened. */
const FIRST_SCREEN = 4000;
const LATEST_START = 10_000;
const WITHOUT_IDLE_SIGNAL = 5000;

/** Fetches the other pages and operations once the browser has nothing better to do, so that they answer at once. */
@Injectable({ providedIn: 'root' })
export class IdlePreloadingStrategy implements PreloadingStrategy {
  constructor() {
    idle.subscribe(() => {
      Promise.all([import('../../core/state/actions/later-groups'), loadCipher()]).catch(() => {
        // the first operation that needs them tries again
      });
    });
  }

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return idle.pipe(
      switchMap(load),
      catchError(() => of(null)), // a guest who goes there loads the page then
    );
  }
}

let firstOpened: number | undefined;

const idle = new Observable<void>((subscriber) => {
  const start = () => {
    subscriber.next();
    subscriber.complete();
  };
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(start, WITHOUT_IDLE_SIGNAL);
    return () => clearTimeout(timer);
  }
  let request = 0;
  const now = performance.now(); // a slow phone opens its first page late
  const wait = Math.max(0, (firstOpened ??= now) + FIRST_SCREEN - now);
  const timer = setTimeout(() => (request = requestIdleCallback(start, { timeout: LATEST_START - wait })), wait);
  return () => {
    clearTimeout(timer);
    cancelIdleCallback(request);
  };
});
