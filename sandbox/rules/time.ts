export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];
const formats = new Map<string, Intl.DateTimeFormat>();

/** Whole hours between UTC and the wall clock of a zone at an instant. */
export function offsetOf(at: number, zone: string): number {
  let format = formats.get(zone);
  if (!format) {
    format = new Intl.DateTimeFormat('en-US', { timeZone: zone, timeZoneName: 'longOffset' });
    formats.set(zone, format);
  }
  const name = format.formatToParts(at).find((part) => part.type === 'timeZoneName')?.value ?? '';
  return Number(/GMT([+-]\d+)/.exec(name)?.[1] ?? 0);
}

/**
 * What the clock on a store's wall shows at an instant, counted as if it hung in Greenwich. Days and opening hours are
 * reckoned on it, so that they hold across a clock change.
 */
export const wallTime = (at: number, zone: string): number => at + offsetOf(at, zone) * HOUR;

/** The instant at which a store's clock shows a time. */
export function instantOf(wall: number, zone: string): number {
  const nearby = wall - offsetOf(wall, zone) * HOUR;
  return wall - offsetOf(nearby, zone) * HOUR;
}

/** The instant of [year, month, day, hour, minute] on a store's clock, or NaN for a time that it never shows. */
export function wallInstant([year, month, day, hour, minute]: number[], zone: string): number {
  const date = new Date(Date.UTC(year, month - 1, day, hour, minute));
  const exists = date.getUTCMonth() === month - 1 && date.getUTCDate() === day && hour < 24 && minute < 60;
  if (!exists) return NaN;
  const at = instantOf(date.getTime(), zone);
  return wallTime(at, zone) === date.getTime() ? at : NaN;
}

export const startOfDay = (wall: number): number => Math.floor(wall / DAY) * DAY;
export const weekdayOf = (wall: number): string => WEEKDAYS[new Date(wall).getUTCDay()];

export const iso = (at: number): string => new Date(at).toISOString();

/** `YYYYMMDD HH:mm` */
export function wallText(wall: number): string {
  const text = iso(wall);
  return `${text.slice(0, 10).replaceAll('-', '')} ${text.slice(11, 16)}`;
}

export const storeTime = (at: number, zone: string): string => wallText(wallTime(at, zone));

export function isoWithOffset(at: number, zone: string): string {
  const offset = offsetOf(at, zone);
  const hours = String(Math.abs(offset)).padStart(2, '0');
  return `${iso(wallTime(at, zone)).slice(0, 19)}${offset < 0 ? '-' : '+'}${hours}:00`;
}

/** Minutes since Sunday 00:00 for a weekday and a time up to 24:00. */
export function weekMinute(day: string, time: string): number {
  const [hour, minute] = time.split(':').map(Number);
  return WEEKDAYS.indexOf(day) * 1440 + hour * 60 + minute;
}
