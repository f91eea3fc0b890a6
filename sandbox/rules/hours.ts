import type { Calendar, Mode } from '../records.ts';
import type { Hours, StoreSeed } from '../seed/stores.ts';
import { DAY, HOUR, MINUTE, instantOf, startOfDay, wallText, wallTime, weekdayOf } from './time.ts';

/** Minutes after midnight; an end beyond 1440 lies in the next day. */
type Range = [start: number, end: number];
type CalendarType = 'business' | 'carryout' | 'curbsidepickup' | 'drivethru' | 'delivery' | 'dispatch';

const STANDARD: Range[] = [[600, 1320]];
const BUSINESS: Record<Hours, Range[]> = {
  DAY24: [[0, 1440]],
  STD: STANDARD,
  HALF: [[630, 1290]],
  LATE: [[360, 1560]],
  SPLIT: [
    [660, 840],
    [1020, 1320],
  ],
  SHUT: STANDARD,
  SOON: STANDARD,
};

const CALENDAR_OF: Partial<Record<Mode, CalendarType>> = {
  pickup: 'carryout',
  curbside: 'curbsidepickup',
  drivethru: 'drivethru',
  delivery: 'delivery',
  dispatch: 'dispatch',
};

/** `anchor` is the moment of the last reset or clock setting: the day on which a store "opens later today". */
export interface Moment {
  now: number;
  anchor: number;
}

function calendarTypes(store: StoreSeed): CalendarType[] {
  const types: CalendarType[] = ['business'];
  if (store.hours === 'HALF') types.push('carryout');
  // The store that is shut today has no curbside calendar, so that its business hours must stand in.
  if (store.modes.includes('curbside') && store.hours !== 'SHUT') types.push('curbsidepickup');
  if (store.modes.includes('drivethru')) types.push('drivethru');
  if (store.modes.includes('delivery')) types.push('delivery');
  if (store.modes.includes('dispatch')) types.push('dispatch');
  return types;
}

function rangesOf(store: StoreSeed, type: CalendarType, midnight: number, { now, anchor }: Moment): Range[] {
  const opened = wallTime(anchor, store.zone);
  let business = BUSINESS[store.hours];
  if (store.hours === 'SHUT' && startOfDay(wallTime(now, store.zone)) === midnight) business = [];
  if (store.hours === 'SOON' && startOfDay(opened) === midnight) {
    const start = (Math.floor((opened - midnight) / HOUR) + 2) * 60;
    business = start < 23 * 60 ? [[start, 1425]] : [];
    // The drivers cannot leave before the kitchen opens.
    if (type === 'delivery') return business.length && start < 1260 ? [[Math.max(start, 660), 1260]] : [];
  }
  if (type === 'carryout') return [[630, 1200]];
  if ((type === 'delivery' || type === 'dispatch') && store.hours !== 'DAY24') return [[660, 1260]];
  return business;
}

/** The opening ranges around a wall time, those that began the day before included. */
function rangesAround(store: StoreSeed, type: CalendarType, wall: number, days: number, moment: Moment): Range[] {
  const first = startOfDay(wall) - DAY;
  return Array.from({ length: days + 2 }, (_, day) => first + day * DAY).flatMap((midnight) =>
    rangesOf(store, type, midnight, moment).map(([start, end]): Range => [
      midnight + start * MINUTE,
      midnight + end * MINUTE,
    ]),
  );
}

function calendarFor(store: StoreSeed, mode: Mode | 'business'): CalendarType {
  const type = mode === 'business' ? mode : CALENDAR_OF[mode];
  return type && calendarTypes(store).includes(type) ? type : 'business';
}

/** Whether the store serves a mode at an instant; `untilEnd` counts the closing minute itself. */
export function isOpen(
  store: StoreSeed,
  mode: Mode | 'business',
  at: number,
  moment: Moment,
  untilEnd = false,
): boolean {
  const wall = wallTime(at, store.zone);
  return rangesAround(store, calendarFor(store, mode), wall, 0, moment).some(
    ([start, end]) => wall >= start && (wall < end || (untilEnd && wall === end)),
  );
}

/** The first whole minute from an instant on at which the store serves a mode; null when there is none in sight. */
export function firstOpenMinute(store: StoreSeed, mode: Mode, from: number, moment: Moment): number | null {
  const minute = Math.ceil(from / MINUTE) * MINUTE;
  const wall = wallTime(minute, store.zone);
  const range = rangesAround(store, calendarFor(store, mode), wall, 8, moment).find(([, end]) => end > wall);
  if (!range) return null;
  return range[0] > wall ? instantOf(range[0], store.zone) : minute;
}

/** The calendars of the days `from` to `to`, both texts YYYYMMDD and both included. */
export function calendars(store: StoreSeed, from: string, to: string, moment: Moment): Calendar[] {
  const midnightOf = (day: string) =>
    Date.UTC(Number(day.slice(0, 4)), Number(day.slice(4, 6)) - 1, Number(day.slice(6, 8)));
  const first = midnightOf(from);
  const days = Math.min(Math.max((midnightOf(to) - first) / DAY + 1, 0), 100) || 0;
  return calendarTypes(store).map((type, position) => ({
    id: store.id * 10 + position,
    label: type === 'business' ? 'Business' : type,
    type,
    ranges: Array.from({ length: days }, (_, day) => first + day * DAY).flatMap((midnight) =>
      rangesOf(store, type, midnight, moment).map(([start, end], index) => ({
        id: Number(wallText(midnight).slice(0, 8)) * 10 + index,
        weekday: weekdayOf(midnight).slice(0, 3),
        start: wallText(midnight + start * MINUTE),
        end: wallText(midnight + end * MINUTE),
      })),
    ),
  }));
}
