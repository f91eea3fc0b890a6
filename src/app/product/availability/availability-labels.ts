// When a product can be had at a store, in words for guests: days with the same hours stand together.
import { AvailabilityRange } from '../../core/models/menu/availability-range';
import type { CalendarRange } from '../../core/models/stores/calendar-range';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { WEEKDAYS } from '../../core/models/menu/weekly-windows';

const WORKDAYS = WEEKDAYS.slice(1, 6);
const WEEKEND = ['Saturday', 'Sunday'];
const SHORTHAND: Record<string, string[] | undefined> = {
  everyday: [...WORKDAYS, ...WEEKEND],
  weekdays: WORKDAYS,
  weekends: WEEKEND,
};

/** The windows of a product as ranges to show, with words such as "Weekdays", "Open" and "Close"; null when none holds here. */
export function returnNewRanges(windows: AvailabilityRange[], store: Restaurant): AvailabilityRange[] | null {
  if (!doRangesApply(store, windows)) return null;
  const ranges: AvailabilityRange[] = [];
  for (const { day: days, startTime, endTime } of convertShorthand(windows, store)) {
    for (const day of days.filter((name) => businessRange(store, name))) {
      if (ranges.some((range) => range.day.includes(day))) continue;
      const alike = ranges.find(
        (range) =>
          range.startTime === startTime &&
          range.endTime === endTime &&
          range.day.some((other) => storeHours(store, other) === storeHours(store, day)),
      );
      if (alike) alike.day.push(day);
      else ranges.push(new AvailabilityRange({ day: [day], startTime, endTime }));
    }
  }
  return findCommonLabels(ranges, store);
}

/** "Available Monday - Friday 10:30am to 2:00pm"; null when the window doesn't hold at the store. */
export function parseAvailablitityDays(window: AvailabilityRange, store: Restaurant): string | null {
  const days = compareStoreDays(window, store);
  if (!days.length) return null;
  const times = `${parseAvailablitityTimes(window.startTime)} to ${parseAvailablitityTimes(window.endTime)}`;
  if (days.length === 1) return `Available ${days[0][0].toUpperCase()}${days[0].slice(1)} ${times}`;
  const isRow = days.every((day, index) => WEEKDAYS.indexOf(day) === index + 1); // only one from Monday on reads as a row
  const list = isRow ? `${days[0]} - ${days.at(-1)}` : `${days.slice(0, -1).join(', ')} & ${days.at(-1)}`;
  return `Available ${list} ${times}`;
}

/** Puts ranges with the same times together, each day once. */
export function findCommonLabels(ranges: AvailabilityRange[], store: Restaurant): AvailabilityRange[] {
  const labels: AvailabilityRange[] = [];
  for (const range of ranges) {
    const label = compareStoreHoursToRange(store, range);
    if (['24:00', '00:00', '23:59'].includes(label.endTime)) label.endTime = 'Close';
    if (['24:00', '00:00'].includes(label.startTime)) label.startTime = 'Open';
    const fresh = label.day.filter((day) => !labels.some((other) => other.day.includes(day)));
    const alike = labels.find(({ startTime, endTime }) => startTime === label.startTime && endTime === label.endTime);
    if (alike) alike.day.push(...fresh);
    else if (fresh.length) labels.push(label);
  }
  return reverseShortHand(labels, store);
}

/** The range on the days that the store is open; a time at which the store opens or closes becomes the start or end of the day. */
export function compareStoreHoursToRange(store: Restaurant, range: AvailabilityRange): AvailabilityRange {
  let { day, startTime, endTime } = range;
  const hours = businessRange(store, convertShorthand([range], store)[0]?.day[0]);
  if (hours?.start && hours.end) {
    const midnight = hours.start.startOf('day');
    const start = midnight.add(minutes(startTime), 'minute');
    const sameDay = midnight.add(minutes(endTime), 'minute');
    const end = start.isAfter(sameDay) ? sameDay.add(1, 'day') : sameDay;
    if (hours.end.isSameOrBefore(end)) endTime = 'Close';
    else if (hours.start.isSameOrAfter(start)) startTime = 'Open';
    day = compareStoreDays(range, store);
  }
  return new AvailabilityRange({ day, startTime, endTime });
}

/** Those of the window's days on which the store is open; the window's own words when that is all of them. */
export function compareStoreDays(window: AvailabilityRange, store: Restaurant): string[] {
  const days = convertShorthand([window], store)[0]?.day ?? [];
  const open = openDays(store).filter((day) => days.includes(day));
  const isWhole = open.length === days.length || window.day[0].toLowerCase() === 'everyday';
  return days.length && isWhole ? window.day : open;
}

/** The windows that hold at the store, with the days behind "everyday", "weekdays" and "weekends". */
export function convertShorthand(windows: AvailabilityRange[], store: Restaurant): AvailabilityRange[] {
  return windows
    .filter((window) => window.day.length && doRangesApply(store, [window]))
    .map((window) => {
      const day = SHORTHAND[window.day[0].toLowerCase()];
      return day ? new AvailabilityRange({ day, startTime: window.startTime, endTime: window.endTime }) : window;
    });
}

/** Writes "Everyday", "Weekends" or "Weekdays" into the ranges, where their days are just those. */
export function reverseShortHand(ranges: AvailabilityRange[], store: Restaurant): AvailabilityRange[] {
  const openCount = openDays(store).length;
  for (const range of ranges) {
    const ofWeekend = range.day.filter((day) => WEEKEND.includes(day)).length;
    if (range.day.length === openCount) range.day = ['Everyday'];
    else if (range.day.length === 2 && ofWeekend === 2) range.day = ['Weekends'];
    else if (range.day.length === 5 && !ofWeekend) range.day = ['Weekdays'];
  }
  return ranges;
}

export function doRangesApply(store: Restaurant, windows: AvailabilityRange[]): boolean {
  return windows.some(({ storeIds }) => !storeIds?.length || storeIds.includes(String(store.extref)));
}

/** "9:05am", "Noon", "Midnight"; "Open" and "Close" stay. */
export function parseAvailablitityTimes(time: string): string {
  if (/^(open|close)$/i.test(time)) return time;
  if (['00:00', '24:00', '23:59'].includes(time)) return 'Midnight';
  if (time === '12:00') return 'Noon';
  const [hour, minute = '00'] = time.split(':');
  return `${Number(hour) % 12 || 12}:${minute.padStart(2, '0')}${Number(hour) < 12 ? 'am' : 'pm'}`;
}

function businessRange(store: Restaurant, day: string | undefined): CalendarRange | undefined {
  return store.getBusinessHours()?.ranges?.find(({ start }) => start && WEEKDAYS[start.get('day')] === day);
}

function storeHours(store: Restaurant, day: string): string {
  const { start, end } = businessRange(store, day) ?? {};
  return `${start?.format('HH:mm')}-${end?.format('HH:mm')}`;
}

/** From Sunday on. */
function openDays(store: Restaurant): string[] {
  return (store.carryoutHoursLabel ?? []).filter(({ hours }) => !/closed/i.test(hours)).map(({ day }) => day);
}

function minutes(time: string): number {
  const [hours, rest] = time.split(':');
  return Number(hours) * 60 + (Number(rest) || 0);
}
