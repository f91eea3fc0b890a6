import type { FirebaseAnalyticsPlugin as PhoneAnalytics } from '@capacitor-firebase/analytics';
import { registerPlugin } from '@capacitor/core';

export interface FirebaseAnalyticsPlugin extends Pick<PhoneAnalytics, 'setEnabled' | 'setUserId' | 'logEvent'> {
  /** Names the app at Firebase, in browsers only; the phone's build holds that already. */
  initializeFirebase(options: { measurementId?: string }): Promise<void>;
}

/** Registered here: the package's own entry would bring Firebase's web library. */
export const FirebaseAnalytics = registerPlugin<FirebaseAnalyticsPlugin>('FirebaseAnalytics', {
  web: async () => new (await import('./firebase-analytics-web')).FirebaseAnalyticsWeb(),
});
