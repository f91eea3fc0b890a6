import { Injectable } from '@angular/core';
import { type Observable, distinctUntilChanged, filter, interval, map, takeWhile } from 'rxjs';

/** A page opened over the app whose way can be followed. */
export interface InAppBrowserPage {
  /** The address of each page that begins to load; completes when the window was closed. */
  readonly loadStarts: Observable<string>;
  close(): void;
}

/**
 * The phone shell's in-app browser. The shell binds its plugin here; without one, a window of the browser serves, which
 * tells its address only on pages of the app's own origin.
 */
@Injectable({ providedIn: 'root' })
export class InAppBrowser {
  open(address: string, target: string, options: string): InAppBrowserPage {
    const opened = window.open(address, target, options);
    const loadStarts = interval(250).pipe(
      takeWhile(() => Boolean(opened && !opened.closed)),
      map(() => addressOf(opened!)),
      filter((present) => present !== null),
      distinctUntilChanged(),
    );
    return { loadStarts, close: () => opened?.close() };
  }
}

function addressOf(opened: Window): string | null {
  try {
    return opened.location.href;
  } catch {
    return null; // on a page of another origin
  }
}
