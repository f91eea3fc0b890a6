import { registerPlugin } from '@capacitor/core';

/** The record that names the app at Firebase, as the setting `firebaseInitOptions` holds it. */
export interface FirebaseApp {
  apiKey: string;
  appId: string;
  projectId: string;
}

export interface AppCheckPlugin {
  initialize(options: {
    app: FirebaseApp;
    siteKey?: string;
    debug: boolean;
    isTokenAutoRefreshEnabled: boolean;
  }): Promise<void>;
  getToken(options: { forceRefresh: boolean }): Promise<{ token: string }>;
}

/** App Check of the phone; in a browser reCAPTCHA v3 takes its place. */
export const AppCheck = registerPlugin<AppCheckPlugin>('FirebaseAppCheck', {
  web: async () => new (await import('./app-check-web')).AppCheckWeb(),
});
