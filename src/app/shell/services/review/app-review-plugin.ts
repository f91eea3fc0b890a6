import { InjectionToken } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import type { AppReviewPlugin as PhoneReview } from '@capawesome/capacitor-app-review';
import { settingsStore } from '../../../core/settings/settings-store';

export interface AppReviewPlugin {
  /** Asks the system to show its review sheet; rejects when it can't. */
  requestReview(): Promise<void>;
  /** Opens the app's page in the system's store. */
  openStoreScreen(): Promise<void>;
}

const AppReview = registerPlugin<PhoneReview>('AppReview', {
  web: async () => new (await import('./app-review-web')).AppReviewWeb(),
});

export const AppReviewProvider = new InjectionToken<AppReviewPlugin>('AppReviewProvider', {
  providedIn: 'root',
  factory: () => ({
    requestReview: () => AppReview.requestReview(),
    openStoreScreen: () => AppReview.openAppStore({ appId: settingsStore.iosAppStoreId ?? '' }), // Android knows its own
  }),
});
