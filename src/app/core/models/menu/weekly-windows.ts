import type { LoggerService } from '../../util/logger-service';
import { valueAt } from '../../util/outside-data';
import type { OffsetDate } from '../../util/time/offset-date';

/** When the ordering service sells a product or option: English weekday names and "HH:mm" times, "24:00" ends the day. */
export interface TimeWindow {
  from: { day: string; time: string };
  to: { day: string; time: string };
}

export const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

const DAY = 24 * 60;
const WEEK = 7 * DAY;

/** Whether days and hours can be read. Staff write them by hand: "10am" or "Mon-Fri" would close the product for good. */
export function isReadable(days: string[], ...times: unknown[]): boolean {
  return (
    expandDays(days).some((day) => WEEKDAYS.includes(day)) &&
    times.every((time) => typeof time === 'string' && /^([01]?\d|2[0-4])(:[0-5]\d){0,2}$/.test(time))
  );
}

/** Those of the ordering service's windows that can be read; the others are logged and left out. */
export function readableWindows(windows: unknown, logger: LoggerService): TimeWindow[] {
  return [windows].flat().filter((window): window is TimeWindow => {
    const isWindow = isReadable(
      [String(valueAt(window, 'from', 'day'))],
      valueAt(window, 'from', 'time'),
      valueAt(window, 'to', 'time'),
    );
    if (!isWindow) logger.error('Unreadable hours left out:', window);
    return isWindow;
  });
}

/** "everyday", "weekdays" and "weekends" become their days, each day once. */
function expandDays(days: string[]): string[] {
  const expanded = days.flatMap((day) => {
    const word = day.toLowerCase();
    if (word.includes('everyday')) return WEEKDAYS;
    if (word.includes('weekday')) return WEEKDAYS.slice(1, 6);
    if (word.includes('weekend')) return ['Saturday', 'Sunday'];
    return day;
  });
  return [...new Set(expanded)];
}

/**
 * Whether the time lies in a window that opens on one of the days, to the minute and with both ends. An end before the
 * start belongs to the next day.
 */
export function inDailyWindow(time: OffsetDate, days: string[], start: string, end: string): boolean {
  const opens = minutes(start);
  const closes = minutes(end);
  const length = closes < opens ? closes + DAY - opens : closes - opens;
  return expandDays(days).some((day) => covers(time, day, opens, length));
}

/**
 * The same for the windows of the ordering service, which all end within a day. One that ends when it starts lasts a day
 * for products and a minute for options.
 */
export function inTimeWindow(time: OffsetDate, { from, to }: TimeWindow, emptyLastsADay: boolean): boolean {
  const wholeWeek = from.day === 'Sunday' && hour(from.time) === 0 && to.day === 'Saturday' && hour(to.time) === 24;
  if (wholeWeek) return true;
  const opens = minutes(from.time);
  const closes = minutes(to.time);
  const nextDay = closes < opens || (closes === opens && emptyLastsADay);
  return covers(time, from.day, opens, nextDay ? closes + DAY - opens : closes - opens);
}

function covers(time: OffsetDate, day: string, opens: number, length: number): boolean {
  const weekday = WEEKDAYS.indexOf(day);
  if (weekday < 0) return false;
  const minute = time.get('day') * DAY + time.get('hour') * 60 + time.get('minute');
  // Counted from the opening, so that a Saturday night reaches into the next week's Sunday.
  return (minute - weekday * DAY - opens + 2 * WEEK) % WEEK <= length;
}

function hour(time: string): number {
  return Number(time.split(':')[0]);
}

function minutes(time: string): number {
  const [hours, rest] = time.split(':');
  return Number(hours) * 60 + (Number(rest) || 0);
}
