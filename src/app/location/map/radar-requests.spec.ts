/*
 * Checks that withRadarKey sends the key to the exact origin of radarBaseUrl, while a longer host
 * name, http instead of https, and a relative path on the page's own origin get none.
 */
import { settingsStore } from '../../core/settings/settings-store';
import { withRadarKey } from './radar-requests';

it.each([
  ['https://places.example/maps/tiles/3/2/1.pbf', 'key'],
  ['https://places.example.evil.test/maps/tiles/3/2/1.pbf', undefined],
  ['http://places.example/maps/styles/light', undefined],
  ['assets/map/states-10m.json', undefined],
])('asks for %s with the key %s', (address, key) => {
  Object.assign(settingsStore, { radarBaseUrl: 'https://places.example', radarKey: 'key' });
  expect(withRadarKey(address).headers?.Authorization).toBe(key);
});
