import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../../settings/settings-store';
import { openPage } from '../../util/addresses/web-address';

@Injectable({ providedIn: 'root' })
export class BrowserLauncherService {
  private readonly platform = inject(Platform);

  /** Opens an outside address: in a new tab on the web, in the phone app inside the app or in the phone's own browser. A kiosk opens none. */
  async launchBrowser(address: string, forceInApp = false): Promise<void> {
    if (settingsStore.isKiosk) return;
    if (!this.platform.is('hybrid')) {
      openPage(address);
      return;
    }
    const inApp = settingsStore.supportsInAppBrowser || forceInApp || this.platform.is('ios');
    if (!inApp || !(await openInApp(address))) window.open(address, '_system');
  }
}

async function openInApp(url: string): Promise<boolean> {
  try {
    const { Browser } = await import('@capacitor/browser');
    await Browser.open({ url });
    return true;
  } catch {
    return false; // it shows web pages only: "mailto:" and the like are the system's
  }
}
