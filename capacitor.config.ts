import type { CapacitorConfig } from '@capacitor/cli';
import { environment } from './src/app/core/settings/deployments/phone';

/** Read by `npm run native`, which makes the Android and iOS projects. */
const config: CapacitorConfig = {
  appId: environment.phoneAppId,
  appName: environment.vendorName,
  webDir: 'dist/phone/browser',
  plugins: {
    SplashScreen: { launchShowDuration: 5000 }, // at most: the app takes it away with its first page
    Badge: { autoClear: true },
  },
};

export default config;
