import { Component, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { LoggerService } from '../../../core/util/logger-service';
import { deepLinkAddress } from './deep-link-address';

/** The page of a deep link in a browser: it only leads on. */
@Component({ selector: 'app-deeplink-web', template: '' })
export class DeeplinkWebComponent {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly loggerService = inject(LoggerService).for('DeeplinkWebComponent');

  /** Not in the constructor: a guest who is sent back to the link, after signing in, meets the page that is still there. */
  ionViewWillEnter(): void {
    void this.handleDeeplink(this.route.snapshot.params['id']);
  }

  async handleDeeplink(code: string): Promise<void> {
    this.loggerService.log('Deeplink detected-web:', code);
    await this.redirectPage(deepLinkAddress(encodeURIComponent(code), this.appStateSelectors.snapshot));
  }

  /** Takes the link's place in the history, or going back would lead here and on again. */
  async redirectPage(address: string): Promise<void> {
    await this.router.navigateByUrl(address, { replaceUrl: true });
  }
}
