import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../settings/settings-store';

@Injectable({ providedIn: 'root' })
export class BrowserLauncherService {
  private readonly platform = inject(Platform);

  /** Opens an outside address: in a new tab on the web, in the phone app inside the app or in the phone's own browser. */
  async launchBrowser(address: string, forceInApp = false): Promise<void> {
    if (!this.platform.is('hybrid')) {
      window.open(address, '_blank', 'noopener, noreferrer');
    } else if (settingsStore.supportsInAppBrowser || forceInApp || this.platform.is('ios')) {
      const { Browser } = await import('@capacitor/browser');
      await Browser.open({ url: address });
    } else {
      window.open(address, '_system');
    }
  }
}
