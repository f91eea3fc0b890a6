import type { Settings } from '../settings-store';
import { environment as web } from './web';

/** The ordering terminal in a restaurant, with its own keyboard and receipt printer. */
export const environment: Settings = {
  ...web,
  isKiosk: true,
  supportsHIM: true,
  useCustomKioskKeyboard: true,
  showComponentFooter: false,
  siwaJSLibrary: undefined,
  enableProductAvailibilityChecks: true, // the same watch gives the kiosk back when a guest has walked away
};
