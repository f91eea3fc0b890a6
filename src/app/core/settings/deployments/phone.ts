import { productionSettings } from '../production-settings';
import type { Settings } from '../settings-store';

/** The app for iOS and Android. */
export const environment: Settings = {
  ...productionSettings,
  quorvaEnv: 'hybrid-app',
  phoneAppId: 'example.tarvos.ordering',
  iosAppStoreId: '0000000000',
};
