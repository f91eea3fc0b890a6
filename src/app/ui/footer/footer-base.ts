/*
 * Gives site footers what they share: the environment, a way to open other sites, and a collection
 * of subscriptions that ends with the component.
 */
import { Directive, type OnDestroy, inject } from '@angular/core';
import { Subscription } from 'rxjs';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { environment } from '../../core/settings/environment';

/** What every site footer has. */
@Directive()
export abstract class FooterBase implements OnDestroy {
  private readonly browserLauncherService = inject(BrowserLauncherService);
  protected readonly subs = new Subscription();
  readonly environment = environment;

  /**
   * A subclass with its own `ngOnDestroy` has to call this one too, or what it added to `subs`
   * lives on.
   */
  ngOnDestroy(): void {
    this.subs.unsubscribe();
  }

  getMoment(): Date {
    return new Date();
  }

  /** In a new tab, or inside the phone app. */
  externalSite(address: string): void {
    void this.browserLauncherService.launchBrowser(address);
  }
}
