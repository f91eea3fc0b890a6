import type { RequestParameters } from 'maplibre-gl';
import { settingsStore } from '../../core/settings/settings-store';

export function radarStyleAddress(): string {
  const { radarBaseUrl, radarMapStyle = 'radar-default-v1' } = settingsStore;
  return `${radarBaseUrl}/maps/styles/${encodeURIComponent(radarMapStyle)}`;
}

/** A style may name tiles and fonts at any host; only Radar's own gets the key. */
export function withRadarKey(url: string): RequestParameters {
  const { radarBaseUrl = '', radarKey = '' } = settingsStore;
  const origin = (address: string) => new URL(address, document.baseURI).origin;
  return origin(url) === origin(radarBaseUrl) ? { url, headers: { Authorization: radarKey } } : { url };
}
