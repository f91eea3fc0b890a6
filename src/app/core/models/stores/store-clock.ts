import { OffsetDate } from '../../util/time/offset-date';

/** The device's own offset from UTC in hours, as it was when the app started. */
const deviceOffset = -new Date().getTimezoneOffset() / 60;

/** The offset of a store's clock; without a store, the device's. */
export function clockOffset(store: { utcoffset?: number | null } | null | undefined): number {
  return store?.utcoffset || deviceOffset;
}

/** Now, to the second. */
export function clockNow(offset: number): OffsetDate {
  return OffsetDate.at(Math.floor(Date.now() / 1000) * 1000, offset);
}
