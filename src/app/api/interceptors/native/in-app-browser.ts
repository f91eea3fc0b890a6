import { Injectable, Injector, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { type Observable, distinctUntilChanged, filter, from, interval, map, switchMap, takeWhile } from 'rxjs';

/** A page opened over the app whose way can be followed. */
export interface InAppBrowserPage {
  /** The address of each page that the window reaches; completes when it was closed, or could not be opened. */
  readonly loadStarts: Observable<string>;
  close(): void;
}

/**
 * The phone's in-app browser. Off the phone a window of the browser serves, which tells its address only on pages of the
 * app's own origin.
 */
@Injectable({ providedIn: 'root' })
export class InAppBrowser {
  private readonly injector = inject(Injector);

  /** The options are written as for `window.open`: "location=no,clearcache=yes". */
  open(address: string, target: string, options: string): InAppBrowserPage {
    if (!this.injector.get(Platform).is('hybrid')) return openWindow(address, target, options);
    const page = import('./phone-web-view').then((file) => this.injector.get(file.PhoneWebView).open(address, options));
    return {
      loadStarts: from(page).pipe(switchMap(({ loadStarts }) => loadStarts)),
      close: () => void page.then((opened) => opened.close()),
    };
  }
}

function openWindow(address: string, target: string, options: string): InAppBrowserPage {
  const opened = window.open(address, target, options);
  const loadStarts = interval(250).pipe(
    takeWhile(() => Boolean(opened && !opened.closed)),
    map(() => addressOf(opened!)),
    filter((present) => present !== null),
    distinctUntilChanged(),
  );
  return { loadStarts, close: () => opened?.close() };
}

function addressOf(opened: Window): string | null {
  try {
    return opened.location.href;
  } catch {
    return null; // on a page of another origin
  }
}
