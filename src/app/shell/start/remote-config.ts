import type { FirebaseRemoteConfigPlugin } from '@capacitor-firebase/remote-config';
import { registerPlugin } from '@capacitor/core';

/** Values that the restaurant changes for installed apps. A browser always runs the newest build and needs none. */
export const RemoteConfig = registerPlugin<FirebaseRemoteConfigPlugin>('FirebaseRemoteConfig', {
  web: {
    fetchConfig: async () => undefined,
    fetchAndActivate: async () => undefined,
    getString: async () => ({ value: '' }),
  },
});
