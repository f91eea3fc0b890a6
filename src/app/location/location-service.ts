/*
 * Opens the way to a store in a navigation app when running in a hybrid phone app, and otherwise
 * as a map page. The attempt with an app reports whether it took over; false and an exception both
 * lead on to the page, so a tap does not end in nothing.
 */
import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Platform } from '@ionic/angular/platform';
import { NativeShellService } from '../core/flows/native-shell-service';
import type { Restaurant } from '../core/models/stores/restaurant';
import { settingsStore } from '../core/settings/settings-store';
import { LoggerService } from '../core/util/logger-service';

/** An iPhone tells of an app only when `scripts/lib/ios.mjs` names its scheme. */
const IPHONE_APPS = {
  'Apple Maps': 'maps://?daddr=',
  'Google Maps': 'comgooglemaps://?daddr=',
  Waze: 'waze://?navigate=yes&q=',
};

/** Shows guests the way to a store. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly nativeShellService = inject(NativeShellService);
  private readonly actionSheetController = inject(ActionSheetController);
  private readonly platform = inject(Platform);
  private readonly loggerService = inject(LoggerService).for('LocationService');

  async directionsClick(store: Restaurant): Promise<void> {
    if (settingsStore.isMobileApp && this.platform.is('hybrid')) {
      try {
        if (await this.chooseNavigationApp(`${store.streetaddress} ${store.city}, ${store.state}`)) return;
      } catch (failure) {
        this.loggerService.warn('No navigation app, so a map page opens', failure);
      }
    }
    await this.nativeShellService.launchBrowser(store.directionsURL);
  }

  /** Android lets the guest choose by itself. False when no app is there. */
  private async chooseNavigationApp(address: string): Promise<boolean> {
    // Loaded within the caller's try, so a plugin that can't be loaded leads to the map page too.
    const { AppLauncher } = await import('@capacitor/app-launcher');
    const place = encodeURIComponent(address);
    // The point 0,0 is only a filler: with q, the place is searched by its address.
    if (!this.platform.is('ios')) return (await AppLauncher.openUrl({ url: `geo:0,0?q=${place}` })).completed;
    const buttons = [];
    for (const [text, way] of Object.entries(IPHONE_APPS)) {
      // Encoding keeps the address within its parameter: a comma becomes %2C, and an ampersand
      // can't start another one.
      const url = way + place;
      const { value: isInstalled } = await AppLauncher.canOpenUrl({ url });
      if (isInstalled) buttons.push({ text, handler: () => void AppLauncher.openUrl({ url }) });
    }
    // An empty sheet would leave the guest with nothing to choose, so the caller opens the page
    // instead.
    if (!buttons.length) return false;
    const sheet = await this.actionSheetController.create({ header: 'Select Navigation App', buttons });
    await sheet.present();
    return true;
  }
}
