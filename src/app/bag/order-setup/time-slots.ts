import type { CalendarRange } from '../../core/models/stores/calendar-range';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { OffsetDate } from '../../core/util/time/offset-date';

/** A day on which the order can be ready, with its times. */
export interface DropdownDate {
  /** The first time of that day. */
  day: OffsetDate;
  label: string;
  /** Every quarter of an hour. */
  times: OffsetDate[];
}

interface OpenRange {
  start: OffsetDate;
  end: OffsetDate;
}

/** What a store asks of the times in its opening hours. */
export interface SlotRules {
  /** The order can't be ready sooner. Without it, every time of the opening hours counts. */
  earliest?: OffsetDate;
  /** Minutes for which the store takes no orders after the full hour in which it opens. */
  afterOpening?: number;
  /** Minutes for which it takes none before it closes. */
  beforeClosing?: number;
}

const QUARTER = 15;
const DAY = 24 * 60;

/** The times of these opening hours by day. `opensDay` tells whether a time may stand for a day that has none yet. */
export function slotsByDay(
  ranges: CalendarRange[],
  rules: SlotRules,
  opensDay: (slot: OffsetDate, range: CalendarRange) => boolean,
  now: OffsetDate,
): DropdownDate[] {
  const dates = new Map<number, DropdownDate>();
  const taken = new Set<number>(); // ranges may overlap
  for (const range of ranges.filter(hasTimes)) {
    for (const slot of slotsOf(range, rules)) {
      const minute = minuteOf(slot);
      if (taken.has(minute)) continue;
      const day = Math.floor(minute / DAY);
      let date = dates.get(day);
      if (!date) {
        if (!opensDay(slot, range)) continue;
        date = { day: slot, label: dayLabel(slot, now), times: [] };
        dates.set(day, date);
      }
      date.times.push(slot);
      taken.add(minute);
    }
  }
  return [...dates.values()];
}

function slotsOf({ start, end }: OpenRange, { earliest, afterOpening = 0, beforeClosing = 0 }: SlotRules) {
  const last = end.add(-beforeClosing, 'minute');
  const ready = OffsetDate.from(earliest, start.offset); // by the clock on the wall, like `isSameMinute`
  const first = ready?.isAfter(start) ? ready : start;
  const slots: OffsetDate[] = [];
  let slot = start.set('minute', 0).add(afterOpening, 'minute');
  for (; slot.isSameOrBefore(last); slot = slot.add(QUARTER, 'minute')) {
    if (slot.isSameOrAfter(first)) slots.push(slot);
  }
  return slots;
}

/**
 * A store that closes at midnight takes a last order for 0:00, which is the next day on the calendar. It only stands for that
 * day if the store opens then too, and not at that very moment with its first quarter of an hour closed to orders.
 */
export function closingOpensDay(
  slot: OffsetDate,
  range: CalendarRange,
  ranges: CalendarRange[],
  acceptsOrdersBeforeOpening: boolean,
): boolean {
  if (slot.valueOf() !== range.end?.valueOf()) return true;
  return ranges
    .filter(hasTimes)
    .some(({ start }) => slot.isSameDay(start) && (acceptsOrdersBeforeOpening || start.valueOf() !== slot.valueOf()));
}

/** The hours for one purpose, else those for all. */
export function rangesOf(store: Restaurant, type: string): CalendarRange[] {
  return (store.getHoursFrom(type) ?? store.getBusinessHours())?.ranges ?? [];
}

/** Both ends count as open. */
export function isWithin(ranges: CalendarRange[], time: OffsetDate): boolean {
  return ranges.filter(hasTimes).some(({ start, end }) => start.isSameOrBefore(time) && end.isSameOrAfter(time));
}

/** By the clock on the wall: the wanted time and the list may come from answers on both sides of a clock change. */
export function isSameMinute(a: OffsetDate, b: OffsetDate): boolean {
  return minuteOf(a) === minuteOf(b);
}

/** Counted on the wall's clock. */
function minuteOf(time: OffsetDate): number {
  return Math.floor(time.valueOf() / 60_000 + time.offset * 60);
}

function dayLabel(day: OffsetDate, now: OffsetDate): string {
  if (now.isSameDay(day)) return day.format('[Today], MMMM Do');
  if (now.add(1, 'day').isSameDay(day)) return day.format('[Tomorrow], MMMM Do');
  return day.format('dddd, MMMM Do');
}

/** The times of a store whose offset is unknown are still texts. */
function hasTimes<T extends CalendarRange>(range: T): range is T & OpenRange {
  return range.start instanceof OffsetDate && range.end instanceof OffsetDate;
}
