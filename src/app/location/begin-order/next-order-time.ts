import type { HoursToday } from '../../core/models/stores/restaurant';
import { TimeWanted } from '../../core/models/basket/time-wanted';
import type { OffsetDate } from '../../core/util/time/offset-date';

const MARGIN = 15;

/**
 * The next time to order for at a store that can't take the order now: the earliest that the basket can be ready, else an hour
 * from now or after the opening still to come, else an hour after tomorrow's opening, which is taken to be today's. Null without opening hours.
 */
export function nextOrderTime(
  earliest: OffsetDate,
  now: OffsetDate,
  { start, end, opening }: HoursToday,
): OffsetDate | null {
  if (!start || !end) return null;
  const candidates = [earliest.isAfter(now) ? earliest : start.add(1, 'hour')];
  if (now.isBetween(start, end)) candidates.push(now.add(1, 'hour'));
  else if (earliest.isBefore(end)) candidates.push(start.add(1, 'hour'));
  const isOpen = (time: OffsetDate) => time.isAfter(start) && time.add(MARGIN, 'minute').isBefore(end);
  const today = candidates.find((time) => time.isAfter(now) && isOpen(time));
  return (today ?? (opening ?? start).add(1, 'day').add(1, 'hour')).add(MARGIN, 'minute');
}

/** The form in which the ordering service takes a time. */
export function asTimeWanted(time: OffsetDate): TimeWanted {
  return new TimeWanted({
    minute: time.get('minute'),
    hour: time.get('hour'),
    day: time.get('date'),
    month: time.get('month') + 1,
    year: time.get('year'),
  });
}
