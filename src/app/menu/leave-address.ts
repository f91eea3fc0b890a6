import type { Restaurant } from '../core/models/restaurant';

/** The page on which a store takes its orders instead of here. Only web pages count: the address comes from outside. */
export function leaveAddress(store: Restaurant | null | undefined): string | null {
  const address: unknown = store?.quorva?.redirect;
  if (typeof address !== 'string' || !URL.canParse(address)) return null;
  return /^https?:$/.test(new URL(address).protocol) ? address : null;
}
