/*
 * Loads the script of Google Maps with the deployment's key and draws nothing. A script that fails
 * to load becomes an exception, so a resolved call means that it is there.
 */
import { Injectable, inject } from '@angular/core';
import { TemplateService } from '../../core/services/page/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import { MapProviderBase } from './map-provider-base';

const SCRIPT = 'https://maps.googleapis.com/maps/api/js';

/** Only brings Google's script, for the search of places; pages show no map with it. */
@Injectable({ providedIn: 'root' })
export class GoogleMapProviderService extends MapProviderBase {
  private readonly templateService = inject(TemplateService);

  override async initMap(): Promise<boolean> {
    // Without the fallback, a missing key would be sent as the word "undefined".
    const key = encodeURIComponent(settingsStore.gmapKey ?? '');
    const { loaded } = await this.templateService.loadScript(`${SCRIPT}?key=${key}`);
    if (!loaded) throw new Error("Google's map script could not be loaded");
    return true;
  }
}
