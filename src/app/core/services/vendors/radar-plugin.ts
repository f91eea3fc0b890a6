import { Capacitor, registerPlugin } from '@capacitor/core';

export interface TripOptions {
  externalId: string;
  destinationGeofenceTag?: string;
  destinationGeofenceExternalId?: string;
  mode?: 'car';
  /** In minutes. */
  approachingThreshold?: number;
  metadata?: Record<string, unknown>;
}

export interface TrackResult {
  events?: { type: string; geofence?: { externalId?: string } }[];
  user?: { trip?: Pick<TripOptions, 'destinationGeofenceExternalId'> };
}

/** What the phone and the browser both do. */
export interface TripFollower {
  initialize(options: { publishableKey: string }): Promise<void>;
  startTrip(options: { options: { tripOptions: TripOptions; trackingOptions?: object } }): Promise<unknown>;
  updateTrip(options: { options: TripOptions; status?: 'arrived' | 'unknown' }): Promise<{ status?: string }>;
  /** Ends the trip that was started last, as `cancelTrip` does. */
  completeTrip(): Promise<unknown>;
  cancelTrip(): Promise<unknown>;
  stopTracking(): Promise<unknown>;
}

interface RadarPlugin extends TripFollower {
  /** Browsers only. Looks for the guest once; without a trip under way, nobody is asked for their position. */
  trackOnce(): Promise<TrackResult>;
  /** These are the phone's: it goes on following the guest in the background. */
  setForegroundServiceOptions(options: { options: object }): Promise<unknown>;
  startTrackingContinuous(): Promise<unknown>;
  /** "GRANTED_BACKGROUND" when the app may follow the guest at all times. */
  getLocationPermissionsStatus(): Promise<{ status: string }>;
  /** Finds the guest once; the accuracy is in metres. */
  getLocation(options: { desiredAccuracy: 'high' }): Promise<{ location?: { accuracy: number } }>;
  addListener(event: 'events', listener: (result: TrackResult) => void): Promise<unknown>;
}

/** Only a real phone does. In a browser the phone app, too, has the web's half of the plugin. */
export const followsInBackground = (): boolean => Capacitor.isNativePlatform();

/** Follows trips to a restaurant. */
export const Radar = registerPlugin<RadarPlugin>('Radar', {
  web: async () => new (await import('./radar-web')).RadarWeb(),
});
