import { Injectable, inject } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { Platform } from '@ionic/angular/platform';
import { NativeShellService } from '../core/flows/native-shell-service';
import type { Restaurant } from '../core/models/stores/restaurant';
import { settingsStore } from '../core/settings/settings-store';
import { LoggerService } from '../core/util/logger-service';

interface NavigatorChooserPlugin {
  /** Lets the guest choose one of the phone's navigation apps, which then leads to the address. */
  navigate(destination: { address: string; name: string | null }): Promise<void>;
}

const NavigatorChooser = registerPlugin<NavigatorChooserPlugin>('NavigatorChooser');

/** Shows guests the way to a store. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly nativeShellService = inject(NativeShellService);
  private readonly platform = inject(Platform);
  private readonly loggerService = inject(LoggerService).for('LocationService');

  async directionsClick(store: Restaurant): Promise<void> {
    if (settingsStore.isMobileApp && this.platform.is('hybrid')) {
      const address = `${store.streetaddress} ${store.city}, ${store.state}`;
      try {
        return await NavigatorChooser.navigate({ address, name: store.name });
      } catch (failure) {
        this.loggerService.warn('No navigation app, so a map page opens', failure);
      }
    }
    await this.nativeShellService.launchBrowser(store.directionsURL);
  }
}
