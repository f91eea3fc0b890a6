export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];
const formats = new Map<string, Intl.DateTimeFormat>();

/** Whole hours between UTC and the wall clock of a zone at an instant. */
export function offsetOf(zone: string, at: number): number {
  let format = formats.get(zone);
  if (!format) {
    format = new Intl.DateTimeFormat('en-US', { timeZone: zone, timeZoneName: 'longOffset' });
    formats.set(zone, format);
  }
  const name = format.formatToParts(at).find((part) => part.type === 'timeZoneName')?.value ?? '';
  return Number(/GMT([+-]\d+)/.exec(name)?.[1] ?? 0);
}

/** `YYYYMMDD HH:mm` on the store's wall. */
export function storeTime(at: number, offset: number): string {
  const iso = new Date(at + offset * HOUR).toISOString();
  return `${iso.slice(0, 10).replaceAll('-', '')} ${iso.slice(11, 16)}`;
}

/** The instant of a store time, or NaN when it is none. */
export function instantOf(text: string, offset: number): number {
  const parts = /^(\d{4})(\d\d)(\d\d) (\d\d):(\d\d)$/.exec(text)?.slice(1).map(Number);
  return parts ? wallInstant(parts, offset) : NaN;
}

/** The instant of [year, month, day, hour, minute], or NaN for a date or time that does not exist. */
export function wallInstant([year, month, day, hour, minute]: number[], offset: number): number {
  const wall = new Date(Date.UTC(year, month - 1, day, hour, minute));
  const exists = wall.getUTCMonth() === month - 1 && wall.getUTCDate() === day && hour < 24 && minute < 60;
  return exists ? wall.getTime() - offset * HOUR : NaN;
}

/** Midnight that begins the store's day at an instant. */
export const dayStart = (at: number, offset: number): number =>
  Math.floor((at + offset * HOUR) / DAY) * DAY - offset * HOUR;

export const weekdayOf = (at: number, offset: number): string => WEEKDAYS[new Date(at + offset * HOUR).getUTCDay()];

export const iso = (at: number): string => new Date(at).toISOString();

export function isoWithOffset(at: number, offset: number): string {
  const hours = String(Math.abs(offset)).padStart(2, '0');
  return `${iso(at + offset * HOUR).slice(0, 19)}${offset < 0 ? '-' : '+'}${hours}:00`;
}

/** Minutes since Sunday 00:00 for a weekday and a time up to 24:00. */
export function weekMinute(day: string, time: string): number {
  const [hour, minute] = time.split(':').map(Number);
  return WEEKDAYS.indexOf(day) * 1440 + hour * 60 + minute;
}
