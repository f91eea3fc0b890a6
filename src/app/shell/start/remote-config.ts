import { registerPlugin } from '@capacitor/core';

interface RemoteConfigPlugin {
  fetchConfig(options: { minimumFetchIntervalInSeconds: number }): Promise<void>;
  fetchAndActivate(): Promise<void>;
  getString(options: { key: string }): Promise<{ value: string }>;
}

/** Values that the restaurant changes for installed apps. A browser always runs the newest build and needs none. */
export const RemoteConfig = registerPlugin<RemoteConfigPlugin>('FirebaseRemoteConfig', {
  web: {
    fetchConfig: async () => undefined,
    fetchAndActivate: async () => undefined,
    getString: async () => ({ value: '' }),
  },
});
