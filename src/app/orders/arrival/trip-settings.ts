import type { TripOptions } from '../../core/services/vendors/radar-plugin';
import type { Restaurant } from '../../core/models/stores/restaurant';

export function tripOptions(tripId: string, orderGuid: string, { extref, id }: Restaurant): TripOptions {
  return {
    externalId: tripId,
    destinationGeofenceTag: 'store',
    destinationGeofenceExternalId: String(extref || id),
    mode: 'car',
    approachingThreshold: 1,
    metadata: { oloOrderGuid: orderGuid, oloHandoffMode: 'dinein' },
  };
}

/** How closely the phone follows the guest: every half minute, also in the background. */
export const TRACKING_OPTIONS = {
  desiredStoppedUpdateInterval: 30,
  fastestStoppedUpdateInterval: 30,
  desiredMovingUpdateInterval: 30,
  fastestMovingUpdateInterval: 30,
  desiredSyncInterval: 20,
  desiredAccuracy: 'high',
  stopDuration: 0,
  stopDistance: 0,
  replay: 'none',
  sync: 'all',
  syncGeofences: false,
  syncGeofencesLimit: 0,
  beacons: false,
  foregroundServiceEnabled: true,
  movingGeofenceRadius: 0,
  stoppedGeofenceRadius: 0,
  useMovingGeofence: false,
  useStoppedGeofence: false,
  showBlueBar: true,
};

/** The notice that Android shows for as long as it follows the guest. A tap on it opens the activity. */
export const foregroundServiceOptions = (appId = '') => ({
  text: 'Location tracking started',
  title: 'Location updates',
  updatesOnly: false,
  importance: 2,
  activity: `${appId}.MainActivity`,
});
