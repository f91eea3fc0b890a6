import { productionSettings } from '../production-settings';
import type { Settings } from '../settings-store';

/** The ordering site in a browser. */
export const environment: Settings = {
  ...productionSettings,
  isMobileApp: false,
  enableNativeHTTP: false,
  requireOnBoarding: false,
  showComponentFooter: true,
};
