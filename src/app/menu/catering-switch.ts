import { Injectable, Injector, inject } from '@angular/core';
import { linesKnown } from '../core/models/lines-known';
import { BrowserLauncherService } from '../core/services/browser-launcher-service';
import { settingsStore } from '../core/settings/settings-store';
import { AppStateSelectors } from '../core/state/app-state-selectors';

/** The way from a menu to the catering site, which has a bag of its own. */
@Injectable({ providedIn: 'root' })
export class CateringSwitch {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly injector = inject(Injector);

  /** Guests who would leave a filled bag behind are asked first. */
  async confirmSwitchToCatering(isCateringMenu: boolean): Promise<void> {
    const { basket } = this.appStateSelectors.snapshot;
    if (basket && (basket.products.length || !linesKnown(basket))) {
      const { MenuDialogs } = await import('./menu-dialogs');
      await this.injector.get(MenuDialogs).warnBeforeCatering(isCateringMenu);
    } else {
      await this.browserLauncherService.launchBrowser(`${settingsStore.cateringbaseUrl}/menu`);
    }
  }
}
