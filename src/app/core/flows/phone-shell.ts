import type { Platform } from '@ionic/angular/platform';
import { settingsStore } from '../settings/settings-store';

/** Whether the phone shell's steps run: on a phone, and wherever the deployment asks for them, such as in a browser. */
export function hasPhoneShell(platform: Platform): boolean {
  return platform.is('hybrid') || settingsStore.quorvaEnv === 'hybrid-app';
}
