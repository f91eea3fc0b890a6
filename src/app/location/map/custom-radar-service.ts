import { Injectable } from '@angular/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import type { MapLibrary } from './map-library';
import { RadarMapProviderService } from './radar-map-provider-service';

/** The brand's map: a tapped store shows its details, or its card where the details stay closed. */
@Injectable({ providedIn: 'root' })
export class CustomRadarService extends RadarMapProviderService {
  /** Lends the library to pages that draw a map of their own. */
  loadRadarResources(): Promise<MapLibrary> {
    return this.loadRadarResource();
  }

  override openLocationDrawer(store: Restaurant): void {
    if (settingsStore.enhancedMapFeatures?.suppressLocationMarkerEvent === true) {
      this.scrollToCard(store);
      return;
    }
    void document
      .querySelector<HTMLIonContentElement>('.ion-page:not(.ion-page-hidden) > ion-content')
      ?.scrollToTop?.();
    window.scrollTo(0, 0);
    void this.showDetails(store);
  }
}
