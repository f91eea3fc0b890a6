import { registerPlugin } from '@capacitor/core';

export interface FirebaseAnalyticsPlugin {
  /** Names the app at Firebase, in browsers only; the phone's build holds that already. */
  initializeFirebase(options: { measurementId?: string }): Promise<void>;
  enable(): Promise<void>;
  setUserId(options: { userId?: string | null }): Promise<void>;
  logEvent(event: { name: string; params: Record<string, unknown> }): Promise<void>;
}

export const FirebaseAnalytics = registerPlugin<FirebaseAnalyticsPlugin>('FirebaseAnalytics', {
  web: async () => new (await import('./firebase-analytics-web')).FirebaseAnalyticsWeb(),
});
