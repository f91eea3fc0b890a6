import { Injectable } from '@angular/core';
import type { MapLibrary } from './map-library';
import { MapboxMapProviderService } from './mapbox-map-provider-service';

/** Lends the library to pages that draw a Mapbox map of their own. */
@Injectable({ providedIn: 'root' })
export class CustomMapBoxService extends MapboxMapProviderService {
  loadMapboxResources(): Promise<MapLibrary> {
    return this.loadMapboxResource();
  }
}
