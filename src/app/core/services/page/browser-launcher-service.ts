import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../../settings/settings-store';
import { isBrandSite, openPage } from '../../util/addresses/web-address';

@Injectable({ providedIn: 'root' })
export class BrowserLauncherService {
  private readonly platform = inject(Platform);

  /** Opens an outside address: on the web in `target`, in the phone app inside the app or in the phone's own browser. A kiosk opens none. */
  async launchBrowser(address: string, forceInApp = false, target?: '_blank' | '_self'): Promise<void> {
    if (settingsStore.isKiosk) return;
    if (!this.platform.is('hybrid')) {
      openPage(address, target);
      return;
    }
    // The phone would bring a link to the brand's sites back here, and show the menu in place of its page.
    const inApp = settingsStore.supportsInAppBrowser || forceInApp || this.platform.is('ios') || isBrandSite(address);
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
