import { Capacitor, registerPlugin } from '@capacitor/core';

interface SystemSettingsPlugin {
  /** Opens a screen of the system's settings; `status` tells whether it did. */
  open(options: {
    optionIOS: 'app';
    optionAndroid: 'application_details' | 'app_notification' | 'location';
  }): Promise<{ status: boolean }>;
}

interface PunchhHelperPlugin {
  getDeviceId(): Promise<{ value: string }>;
  getUserAgent(): Promise<{ value: string }>;
}

export const SystemSettings = registerPlugin<SystemSettingsPlugin>('NativeSettings');

/** The loyalty service's own names for this phone. Left to connect: no package brings the plugin. */
export const PunchhHelper = registerPlugin<PunchhHelperPlugin>('PunchhHelper', {
  web: async () => new (await import('../../api/loyalty/punchh-helper-web')).PunchhHelperWeb(),
});

/** Whether this phone, or this browser, has the plugin. */
export const hasPlugin = (name: string): boolean => Capacitor.isPluginAvailable(name);
