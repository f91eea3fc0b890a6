import type { AppReviewPlugin } from '@capawesome/capacitor-app-review';
import { settingsStore } from '../../../core/settings/settings-store';
import { openPage } from '../../../core/util/addresses/web-address';

/** A browser has no review sheet, only the app's page in a store. */
export class AppReviewWeb implements AppReviewPlugin {
  async requestReview(): Promise<void> {
    throw new Error('Browsers take no reviews');
  }

  async openAppStore(): Promise<void> {
    openPage(settingsStore.androidAppLink);
  }
}
