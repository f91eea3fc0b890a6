/*
 * Opens an address in Capacitor's in-app web view and gives the caller a stream of loaded
 * addresses with a function to close it. `open` returns at once, while the listeners are
 * registered and the view is opened behind it. A closed browser, a failed opening and a call of
 * `close` all lead to `end`, which completes the stream and removes the listeners.
 */
import { Injectable, NgZone, inject } from '@angular/core';
import type { PluginListenerHandle } from '@capacitor/core';
import { DefaultWebViewOptions, InAppBrowser, type WebViewOptions } from '@capacitor/inappbrowser';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { LoggerService } from '../../../core/util/logger-service';
import type { InAppBrowserPage } from './in-app-browser';

/** The in-app browser on a phone. It tells an address once its page has loaded. */
@Injectable({ providedIn: 'root' })
export class PhoneWebView {
  private readonly translateService = inject(TranslateService);
  private readonly ngZone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('PhoneWebView');

  open(url: string, options: string): InAppBrowserPage {
    const loadStarts = new Subject<string>();
    const listeners: PluginListenerHandle[] = [];
    // May run twice, by `close` and by `browserClosed`: completing a finished Subject does
    // nothing, and `splice(0)` leaves no listener for a second removal.
    const end = () => {
      this.ngZone.run(() => loadStarts.complete());
      for (const listener of listeners.splice(0)) void listener.remove();
    };
    const fail = (failure: unknown) => {
      this.loggerService.error('the in-app browser failed', failure);
      end();
    };
    const show = async () => {
      // Registered before the opening, so that an early page load isn't missed.
      listeners.push(
        await InAppBrowser.addListener('browserClosed', end),
        await InAppBrowser.addListener('browserPageNavigationCompleted', (page) =>
          this.ngZone.run(() => page.url && loadStarts.next(page.url)),
        ),
      );
      await InAppBrowser.openInWebView({ url, options: this.webViewOptions(options) });
    };
    show().catch(fail);
    return { loadStarts, close: () => void InAppBrowser.close().then(end, fail) };
  }

  /**
   * Options are found as fragments of the text: "location=no,clearcache=yes" hides the address and
   * clears the cache.
   */
  private webViewOptions(options: string): WebViewOptions {
    return {
      ...DefaultWebViewOptions,
      showURL: !options.includes('location=no'),
      clearCache: options.includes('clearcache=yes'),
      clearSessionCache: options.includes('clearsessioncache=yes'),
      showToolbar: true, // whatever was asked: its button is an iPhone's only way out of a page that leads nowhere
      showNavigationButtons: false,
      closeButtonText: this.translateService.instant('Common.Labels.Close'),
    };
  }
}
