import { deviceStorage } from '../../util/browser-storage';

/** The browser's trip under way to a restaurant, which outlives a reload. Apart from what follows it: most guests have none. */
const KEY = 'radarTrip';
/** A guest who never came is not looked for on the next day. */
const LONGEST_TRIP = 24 * 60 * 60 * 1000;

export interface StoredTrip {
  externalId: string;
  /** Names this browser to Radar for one trip only. */
  deviceId: string;
  startedAt: number;
  /** The geofence of the order's restaurant. */
  destination?: string;
}

export function storeTrip(trip: StoredTrip | null): void {
  if (trip) deviceStorage.setJson(KEY, trip);
  else deviceStorage.remove(KEY);
}

export function storedTrip(): StoredTrip | null {
  const trip = deviceStorage.getJson<StoredTrip>(KEY);
  return trip && Date.now() - trip.startedAt < LONGEST_TRIP ? trip : null;
}
