import { registerPlugin } from '@capacitor/core';

interface RadarPlugin {
  initialize(options: { publishableKey: string }): Promise<void>;
}

/** The phone's own follower of trips to a restaurant. */
export const Radar = registerPlugin<RadarPlugin>('Radar');
