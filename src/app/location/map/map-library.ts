import { Injectable } from '@angular/core';
import type { GeolocateControl, Map, Marker, NavigationControl, StyleSpecification } from 'maplibre-gl';
import { settingsStore } from '../../core/settings/settings-store';

/** What the app uses of a vendor's map library. The libraries of all our vendors share this shape. */
export interface MapLibrary {
  Map: typeof Map;
  Marker: typeof Marker;
  GeolocateControl: typeof GeolocateControl;
  NavigationControl: typeof NavigationControl;
  /** What lies under the markers: streets of the vendor's, or a ground of our own. */
  style: StyleSpecification | string;
}

/** Fetches the map library that comes with the app, with the first map. */
@Injectable({ providedIn: 'root' })
export class MapLibraryLoader {
  private library?: Promise<MapLibrary>;

  load(): Promise<MapLibrary> {
    this.library ??= this.fetchLibrary().catch((failure) => {
      this.library = undefined; // the next map tries again
      throw failure;
    });
    return this.library;
  }

  private async fetchLibrary(): Promise<MapLibrary> {
    const [library] = await Promise.all([
      import('./ground-library').then((file) => file.loadGroundLibrary()),
      addStylesheet('radarMapCSS', settingsStore.radarMapCssUrl ?? 'map.css'),
    ]);
    return library;
  }
}

/** Markers stand in the wrong place until the library's styles are there, so a map waits for them. */
export function addStylesheet(id: string, address: string): Promise<void> {
  if (document.getElementById(id)) return Promise.resolve();
  return new Promise((resolve, reject) => {
    const link = document.createElement('link');
    link.id = id;
    link.rel = 'stylesheet';
    link.onload = () => resolve();
    link.onerror = () => {
      link.remove(); // the next map tries again
      reject(new Error(`No styles for the map: ${address}`));
    };
    link.href = address;
    document.head.appendChild(link);
  });
}
