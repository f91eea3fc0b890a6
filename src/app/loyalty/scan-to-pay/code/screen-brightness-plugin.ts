import { registerPlugin } from '@capacitor/core';

/** The light of the phone's screen, from 0 to 1. */
export interface ScreenBrightnessPlugin {
  /** Without a level where the phone doesn't tell. */
  getBrightness(): Promise<{ brightness?: number | null }>;
  setBrightness(options: { brightness: number }): Promise<void>;
}

/** Browsers leave the screen to the guest. */
export const browserScreen: ScreenBrightnessPlugin = {
  getBrightness: () => Promise.resolve({}),
  setBrightness: () => Promise.resolve(),
};

export const ScreenBrightness = registerPlugin<ScreenBrightnessPlugin>('ScreenBrightness', { web: browserScreen });
