/*
 * Carries out the trip calls as HTTP requests to Radar. A start stores the trip, and later looks
 * and the end of the trip read it back from storage, so another instance can carry on with it.
 * Each look sends the current position under the trip's device id, and the answer brings the
 * events. Completing and cancelling differ only in the status they send.
 */
import { settingsStore } from '../../settings/settings-store';
import { apiPath } from '../../util/addresses/api-path';
import type { TrackResult, TripFollower, TripOptions } from './radar-plugin';
import { type StoredTrip, storeTrip, storedTrip } from './stored-trip';

/** Follows a guest's trip while the page is open: the page says when to look, Radar knows where the restaurants are. */
export class RadarWeb implements TripFollower {
  /** The start initialises Radar only for guests on their way; the others begin a trip later. */
  private publishableKey = settingsStore.radarKey ?? '';

  async initialize({ publishableKey }: { publishableKey: string }): Promise<void> {
    this.publishableKey = publishableKey;
  }

  /**
   * The random device id serves as Radar's user for this trip, and trackOnce must send the same
   * one later. The trip is stored only once Radar has accepted it, so a refused start leaves no
   * new trip behind.
   */
  async startTrip({ options: { tripOptions } }: { options: { tripOptions: TripOptions } }): Promise<unknown> {
    const { externalId, destinationGeofenceExternalId: destination } = tripOptions;
    const trip: StoredTrip = { externalId, destination, deviceId: crypto.randomUUID(), startedAt: Date.now() };
    const answer = await this.send('POST', 'trips', { ...tripOptions, userId: trip.deviceId });
    storeTrip(trip);
    return answer;
  }

  updateTrip({ options, status }: { options: TripOptions; status?: string }): Promise<{ status?: string }> {
    // JSON.stringify leaves out an undefined status, so an update of the metadata alone sends
    // none.
    return this.send('PATCH', apiPath`trips/${options.externalId}/update`, { ...options, status });
  }

  completeTrip(): Promise<void> {
    return this.endTrip('completed');
  }

  cancelTrip(): Promise<void> {
    return this.endTrip('canceled');
  }

  async stopTracking(): Promise<void> {
    return; // nothing runs between two looks
  }

  async trackOnce(): Promise<TrackResult> {
    const trip = storedTrip();
    // Leaves before findPosition, since asking for the position can make the browser prompt the
    // guest.
    if (!trip) return {};
    const { latitude, longitude, accuracy } = (await findPosition()).coords;
    return this.send('POST', 'track', {
      // Radar finds the trip by its guest, and the guest by these three.
      userId: trip.deviceId,
      installId: trip.deviceId,
      deviceId: trip.deviceId,
      deviceType: 'Web',
      foreground: true,
      stopped: true,
      latitude,
      longitude,
      accuracy,
      tripOptions: { externalId: trip.externalId, version: '2' },
    });
  }

  /**
   * Without a stored trip this does nothing, so ending twice sends one request. The trip is
   * cleared only after Radar has accepted the end; when the request fails it stays stored and the
   * call can be repeated.
   */
  private async endTrip(status: string): Promise<void> {
    const trip = storedTrip();
    if (!trip) return;
    const { externalId } = trip;
    await this.send('PATCH', apiPath`trips/${externalId}/update`, { externalId, status });
    storeTrip(null);
  }

  private async send<T>(method: string, path: string, body: object): Promise<T> {
    const response = await fetch(`${settingsStore.radarBaseUrl}/v1/` + path, {
      method,
      headers: { Authorization: this.publishableKey, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
    // fetch resolves even for an error status, so without this check a refused start would be
    // stored as a trip and a refused end would clear one.
    if (!response.ok) throw new Error(`Radar refused with status ${response.status}`);
    return response.json();
  }
}

/**
 * Wraps the callback interface in a promise. A denied permission or 20 seconds without a position
 * rejects it, and trackOnce then rejects before anything is sent.
 */
function findPosition(): Promise<GeolocationPosition> {
  return new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, { enableHighAccuracy: true, timeout: 20_000 }),
  );
}
