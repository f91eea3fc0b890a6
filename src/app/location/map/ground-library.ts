import {
  AttributionControl,
  GeolocateControl,
  Map,
  type MapOptions,
  Marker,
  NavigationControl,
  setWorkerUrl,
} from 'maplibre-gl';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';
import type { MapLibrary } from './map-library';
import { keepGridDrawn, loadOutlines } from './outlines';
import { radarStyleAddress, withRadarKey } from './radar-requests';

setWorkerUrl(new URL('maplibre-gl-worker.mjs', document.baseURI).href);

/** Milliseconds that markers may stand on nothing. */
const STYLE_PATIENCE = 8000;

const logger = new LoggerService('StreetMap');

class OutlineMap extends Map {
  constructor(options: MapOptions) {
    super({ ...options, attributionControl: false });
    keepGridDrawn(this);
  }
}

/** Radar's streets. Where their style can't be had, this map shows the outlines, and the next one asks again. */
class StreetMap extends Map {
  private awaitsStyle = true;
  private isGone = false;

  constructor(options: MapOptions) {
    super({ ...options, attributionControl: false, transformRequest: withRadarKey });
    const patience = setTimeout(() => void this.showOutlines('no answer'), STYLE_PATIENCE);
    this.on('error', ({ error }) => {
      if (this.awaitsStyle) void this.showOutlines(error.message);
      else logger.warn('a part of the map is missing', error.message);
    });
    this.once('style.load', () => {
      if (!this.awaitsStyle) return;
      this.awaitsStyle = false;
      // The sources of the style add their own makers. An address may cover the lower edge of a still map.
      const attribution = new AttributionControl({ compact: false, customAttribution: '© Radar' });
      this.addControl(attribution, options.interactive === false ? 'top-right' : 'bottom-right');
    });
    this.once('remove', () => {
      this.isGone = true;
      clearTimeout(patience);
    });
  }

  private async showOutlines(reason: string): Promise<void> {
    if (!this.awaitsStyle) return;
    this.awaitsStyle = false;
    logger.error('no streets for the map', reason);
    try {
      const outlines = await loadOutlines();
      if (this.isGone) return;
      keepGridDrawn(this);
      this.setStyle(outlines, { diff: false });
    } catch (failure) {
      logger.error('no outlines either', failure);
    }
  }
}

/** MapLibre, on the ground that the setting `mapGround` names. */
export async function loadGroundLibrary(): Promise<MapLibrary> {
  const parts = { Marker, GeolocateControl, NavigationControl };
  return settingsStore.mapGround === 'streets'
    ? { ...parts, Map: StreetMap, style: radarStyleAddress() }
    : { ...parts, Map: OutlineMap, style: await loadOutlines() };
}
