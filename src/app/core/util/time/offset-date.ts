import dayjs, { type Dayjs } from 'dayjs';
import advancedFormat from 'dayjs/plugin/advancedFormat.js';
import utc from 'dayjs/plugin/utc.js';

dayjs.extend(utc);
dayjs.extend(advancedFormat);

export type DateUnit = 'minute' | 'hour' | 'day' | 'week' | 'month' | 'year';
export type DateField = 'year' | 'month' | 'date' | 'day' | 'hour' | 'minute' | 'second' | 'millisecond';

const HOUR = 3_600_000;
const STORE_TIME = /^(\d{4})(\d\d)(\d\d) ([01]\d|2[0-3]):([0-5]\d)$/;
const STORED_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)$/;

/**
 * A moment together with the clock on a store's wall. Guests read a store's times as the store does, wherever their
 * device is, so the wall clock is held as if it were UTC (which has no clock changes) and the offset beside it, in hours
 * with fractions (-3.5). Values never change: every operation gives a new one.
 *
 * An invalid value compares false with every other one and is stored as an empty text.
 */
export class OffsetDate {
  private constructor(
    private readonly wall: Dayjs,
    readonly offset: number,
  ) {}

  /** "20240115 13:30", the form of the ordering service. */
  static parse(text: string, offset: number): OffsetDate {
    // Read by hand: a store's calendars hold a hundred times, and the library takes ten times as long for each.
    const [, year, month, date, hour, minute] = (STORE_TIME.exec(text) ?? []).map(Number);
    const wall = new Date(Date.UTC(year, month - 1, date, hour, minute));
    const exists = wall.getUTCMonth() === month - 1; // February 30 would have become a day in March
    return new OffsetDate(dayjs.utc(exists ? wall : NaN), offset);
  }

  static at(instant: number | Date, offset: number): OffsetDate {
    return new OffsetDate(dayjs.utc(instant.valueOf() + offset * HOUR), offset);
  }

  /**
   * Whatever a model's source holds: the service's text, a stored copy (an instant in UTC, shown at the offset again) or an
   * `OffsetDate`, whose wall clock is kept. Null when absent.
   */
  static from(value: unknown, offset: number | null | undefined): OffsetDate | null {
    if (value == null || value === '') return null;
    if (value instanceof OffsetDate) return new OffsetDate(value.wall, offset ?? value.offset);
    const hours = offset ?? 0;
    if (value instanceof Date) return OffsetDate.at(value, hours);
    const text = String(value);
    if (!STORED_TIME.test(text)) return OffsetDate.parse(text, hours);
    const withColon = text.replace(/([+-]\d\d)(\d\d)$/, '$1:$2'); // Safari reads no "-0500"
    return OffsetDate.at(Date.parse(withColon), hours);
  }

  valueOf(): number {
    return this.wall.valueOf() - this.offset * HOUR;
  }

  isValid(): boolean {
    return this.wall.isValid();
  }

  /** The instant as ISO 8601 text in UTC, as saved state keeps it. */
  toJSON(): string {
    return this.isValid() ? new Date(this.valueOf()).toISOString() : '';
  }

  toString(): string {
    return this.format('YYYY-MM-DDTHH:mm:ssZ');
  }

  add(amount: number, unit: DateUnit): OffsetDate {
    return new OffsetDate(this.wall.add(amount, unit), this.offset);
  }

  startOf(unit: DateUnit): OffsetDate {
    return new OffsetDate(this.wall.startOf(unit), this.offset);
  }

  endOf(unit: DateUnit): OffsetDate {
    return new OffsetDate(this.wall.endOf(unit), this.offset);
  }

  /** Months run from 0 to 11, "day" is the day of the week from Sunday, 0. */
  set(field: DateField, value: number): OffsetDate {
    return new OffsetDate(this.wall.set(field, value), this.offset);
  }

  get(field: DateField): number {
    return this.wall.get(field);
  }

  format(pattern: string): string {
    // The wall clock poses as UTC, so the offset has to be written by hand.
    const withOffset = pattern.replace(/\[[^\]]*]|Z{1,2}/g, (part) =>
      part.startsWith('[') ? part : `[${offsetText(this.offset, part === 'Z' ? ':' : '')}]`,
    );
    return this.wall.format(withOffset);
  }

  /** The same moment on another place's wall. */
  withOffset(offset: number): OffsetDate {
    return OffsetDate.at(this.valueOf(), offset);
  }

  /** Whether both fall on one calendar day at this value's offset. */
  isSameDay(other: OffsetDate | null | undefined): boolean {
    return !!other && this.wall.isSame(other.withOffset(this.offset).wall, 'day');
  }

  isBefore(other: OffsetDate | number | Date): boolean {
    return this.valueOf() < other.valueOf();
  }

  isAfter(other: OffsetDate | number | Date): boolean {
    return this.valueOf() > other.valueOf();
  }

  isSameOrBefore(other: OffsetDate | number | Date): boolean {
    return this.valueOf() <= other.valueOf();
  }

  isSameOrAfter(other: OffsetDate | number | Date): boolean {
    return this.valueOf() >= other.valueOf();
  }

  /** Strictly between the two. */
  isBetween(start: OffsetDate | number | Date, end: OffsetDate | number | Date): boolean {
    return this.isAfter(start) && this.isBefore(end);
  }
}

/** -3.5 gives "-0330", or "-03:30" with a separator. Zero is written "-0000". */
export function offsetText(offset: number, separator = ''): string {
  const minutes = Math.round(Math.abs(offset) * 60);
  const two = (value: number) => String(value).padStart(2, '0');
  return `${offset > 0 ? '+' : '-'}${two(Math.floor(minutes / 60))}${separator}${two(minutes % 60)}`;
}
