import { tabStorage } from '../browser-storage';
import type { OffsetDate } from './offset-date';

/** Milliseconds by which the device's clock runs ahead. Not kept beyond the tab: the guest may set it right. */
const AHEAD = 'clockAhead';
/** So much a clock may be off: orders name only the minute in which they were placed. */
const TOLERANCE = 5 * 60_000;

/** Now, for what ends at a time of the server's: travellers set their clock by hand, and wrong. */
export function serverNow(): number {
  return Date.now() - (Number(tabStorage.get(AHEAD)) || 0);
}

/** To be called as soon as a new order is there: it was `placed` since the guest `pressed`, by the device's clock. */
export function learnServerTime(placed: OffsetDate | null, pressed: number): void {
  const time = Number(placed ?? NaN);
  const ahead = Math.max(pressed - time, 0) || Math.min(Date.now() - time, 0);
  if (Math.abs(ahead) > TOLERANCE) tabStorage.set(AHEAD, String(ahead));
  else tabStorage.remove(AHEAD);
}
