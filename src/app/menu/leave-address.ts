import type { Restaurant } from '../core/models/restaurant';
import { settingsStore } from '../core/settings/settings-store';
import { webAddress } from '../core/util/web-address';

/** The page on which a store takes its orders instead of here. A kiosk stays. */
export function leaveAddress(store: Restaurant | null | undefined): string | null {
  return settingsStore.isKiosk ? null : webAddress(store?.quorva?.redirect);
}
