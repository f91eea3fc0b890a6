import { settingsStore } from '../../settings/settings-store';
import { webAddress } from '../../util/addresses/web-address';
import type { Restaurant } from './restaurant';

/** The page on which a store takes its orders instead of here. A kiosk stays. */
export function leaveAddress(store: Restaurant | null | undefined): string | null {
  return settingsStore.isKiosk ? null : webAddress(store?.quorva?.redirect);
}
