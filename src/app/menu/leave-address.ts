import type { Restaurant } from '../core/models/restaurant';
import { webAddress } from '../core/util/web-address';

/** The page on which a store takes its orders instead of here. */
export function leaveAddress(store: Restaurant | null | undefined): string | null {
  return webAddress(store?.quorva?.redirect);
}
