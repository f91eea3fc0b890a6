/*
 * Offers the next steps once a delivery address is known: start the order, or go to the catering
 * menu. Starting hands the address to the inherited selectItem, as if the guest had picked it from
 * the search list. Catering looks up the stores around the address, opens a menu through the
 * browser launcher and reports a tracking event. The host has to bind the address; without one,
 * startOrder does nothing.
 */
import { Component, Input, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import { GeocodeResult } from '../../core/models/places/geocode-result';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { cateringMenuAddress } from '../store-page/catering-order';
import { CustomLocationSearchComponent } from './custom-location-search-component';
import type { FoundPlace } from './location-search-base';

/** The good news below the search box: the picked address can be reached. From here the guest begins the delivery. */
@Component({
  selector: 'app-custom-location-delivery-result-card',
  imports: [SvgIconComponent, TranslatePipe],
  template: `
    <section class="card" role="region" aria-labelledby="delivery-result-title">
      <span class="pin"><svg type="map-pin-24"></svg></span>
      <h2 class="h3" id="delivery-result-title">{{ 'Common.Labels.Great_News' | translate }}</h2>
      <p class="p1">{{ 'Order.you_are_in_tarvos_range' | translate }}</p>
      <div class="buttons">
        <button type="button" class="btn--primary" (click)="startOrder()">
          {{ 'Common.Labels.Start_Order' | translate }}
        </button>
        @if (!isCateringMenu) {
          <button type="button" class="btn--secondary" (click)="navigateToCatering(); fireGtm()">
            {{ 'Order.catering_order_now' | translate }}
          </button>
        }
      </div>
    </section>
  `,
  styleUrl: './custom-location-delivery-result-card-component.scss',
})
export class CustomLocationDeliveryResultCardComponent extends CustomLocationSearchComponent {
  private readonly browserLauncherService = inject(BrowserLauncherService);

  @Input() userDeliveryAddressfromSearch?: FoundPlace | null;
  @Input() isCateringMenu = false;

  /**
   * On this tab the inherited pick goes to the host through selectedDeliveryAddress.
   */
  override currentTab = 'delivery';

  startOrder(): void {
    if (this.userDeliveryAddressfromSearch) this.selectItem(this.userDeliveryAddressfromSearch);
  }

  /** To the menu of the nearest store that caters; without one, to the catering site's own. */
  async navigateToCatering(): Promise<void> {
    const picked = this.userDeliveryAddressfromSearch;
    // The address is either a geocoder result, which has the coordinates itself, or a prediction,
    // which carries them in geocodeResponse.
    const place = picked instanceof GeocodeResult ? picked : picked?.geocodeResponse;
    // Set before the lookup, so that a failure or an empty answer still leaves an address to open.
    let address = `${settingsStore.cateringbaseUrl}/menu`;
    try {
      // With nothing picked, reading place throws, and the catch below treats that like a failed
      // request.
      const { payload: stores } = await this.appStateActions.getLocations(place!.latitude!, place!.longitude!);
      if (stores?.[0]) address = cateringMenuAddress(stores[0]);
    } catch (failure) {
      this.loggerService.warn('no store for the catering order', failure);
    }
    await this.browserLauncherService.launchBrowser(address);
  }

  /**
   * The template calls this right after navigateToCatering without waiting for it, so the event
   * goes out whatever the lookup brings.
   */
  fireGtm(): void {
    const params = { entry_location: 'Delivery - Start Catering Order' };
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'catering_order_entry', params }));
  }
}
