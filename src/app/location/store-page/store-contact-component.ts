/*
 * Offers the ways to reach a store and lists the order modes it supports. When the inputs change,
 * the device is examined and the Apple Maps address is rebuilt from the store; openDirections
 * later relies on both to choose between opening a map at once and asking the guest which one to
 * use. Addresses are opened through one launcher call. The modes shown are worked out from the
 * current store whenever the template reads them.
 */
import { ChangeDetectionStrategy, Component, Input, type OnChanges, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { addressText, townText } from '../../core/util/addresses/address-text';
import { PhonePipe } from '../../core/util/forms/phone-pipe';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/**
 * The keys also define StoreMode, so a mode added here needs an entry in the offers of
 * offeredModes as well.
 */
const ICONS = {
  delivery: 'delivery-16',
  dinein: 'dine-in-16',
  pickup: 'carry-out-16',
  drive_thru: 'drive-thru-16',
  catering: 'catering-16',
};

export type StoreMode = keyof typeof ICONS;

/** How to get to a store and to its food: directions, telephone, the ways it hands out orders. */
@Component({
  selector: 'app-store-contact',
  imports: [PhonePipe, SvgIconComponent, TranslatePipe],
  templateUrl: './store-contact-component.html',
  styleUrl: './store-contact-component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StoreContactComponent implements OnChanges {
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly actionSheetController = inject(ActionSheetController);
  private readonly platform = inject(Platform);

  @Input({ required: true }) location!: Restaurant;
  /** The modes in the order in which they show; those that the store lacks are left out. */
  @Input({ required: true }) modes: readonly StoreMode[] = [];

  protected readonly addressText = addressText;
  protected readonly townText = townText;
  isIOS = false;
  /** A phone's browser that may have both Apple's and Google's maps to open. */
  isMobileWebOnIOS = false;
  appleMapUrl = '';
  /**
   * The handlers read the location and the Apple address when pressed, not when this list is
   * built, so one list serves even after the store changes.
   */
  readonly actionSheetButtons = [
    { text: 'Open with Google Maps', handler: () => this.launchBrowser(this.location.directionsURL) },
    { text: 'Open with Apple Maps', handler: () => this.launchBrowser(this.appleMapUrl) },
  ];
  protected readonly icons = ICONS;

  /**
   * Runs before the first rendering and again when an input is replaced. Changing a field inside
   * the same store object doesn't trigger it, and the Apple address would stay as it was.
   */
  ngOnChanges(): void {
    this.mapsDirection();
  }

  mapsDirection(): void {
    const { latitude, longitude, storename } = this.location;
    this.isIOS = this.platform.is('ios');
    if (!settingsStore.isMobileApp && window.innerWidth <= 768 && !/android/i.test(navigator.userAgent)) {
      this.isMobileWebOnIOS = true;
    }
    // Encoding keeps a name from breaking the query: "A & B" becomes "A%20%26%20B", where a bare
    // ampersand would start a new parameter. A store without a name gets an empty q.
    this.appleMapUrl = `https://maps.apple.com/?daddr=${Number(latitude)},${Number(longitude)}&q=${encodeURIComponent(storename ?? '')}`;
  }

  /**
   * The app opens a map straight away, chosen by platform. In a browser the guest is asked if
   * isMobileWebOnIOS is set; otherwise the store's own directions address opens.
   */
  async openDirections(): Promise<void> {
    if (settingsStore.isMobileApp) {
      this.launchBrowser(this.isIOS ? this.appleMapUrl : this.location.directionsURL);
    } else if (this.isMobileWebOnIOS) {
      const sheet = await this.actionSheetController.create({
        header: 'Select Navigation App',
        buttons: this.actionSheetButtons,
      });
      await sheet.present();
    } else {
      this.launchBrowser(this.location.directionsURL);
    }
  }

  launchBrowser(address: string): void {
    void this.browserLauncherService.launchBrowser(address);
  }

  protected get offeredModes(): StoreMode[] {
    const store = this.location;
    const offers = {
      delivery: store.canDeliver(),
      dinein: store.supportsdinein,
      pickup: store.canpickup,
      drive_thru: store.supportsdrivethru,
      catering: true, // every store caters
    };
    // Filtering keeps the caller's order: pickup, delivery, catering becomes pickup, catering for
    // a store that can't deliver.
    return this.modes.filter((mode) => offers[mode]);
  }
}
