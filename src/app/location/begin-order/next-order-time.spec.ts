/*
 * Checks `nextOrderTime` against a store open from 10:00 to 22:00, and the zero-based month that
 * `asTimeWanted` must shift by one.
 */
import { OffsetDate } from '../../core/util/time/offset-date';
import { asTimeWanted, nextOrderTime } from './next-order-time';

const at = (text: string) => OffsetDate.parse(`202503${text}`, -5);
const today = { start: at('04 10:00'), end: at('04 22:00'), hasHoursToday: true, openNow: true };

it.each([
  ['before opening, ready after it', '04 08:00', '04 10:15', '04 10:30'],
  ['before opening, ready too early', '04 08:00', '04 09:30', '04 11:15'],
  ['before opening, ready at once', '04 08:00', '04 08:00', '04 11:15'],
  ['while open, with a time that has passed', '04 15:00', '04 14:00', '04 16:15'],
  ['just before closing', '04 21:30', '04 21:50', '05 11:15'],
  ['after closing', '04 23:00', '05 10:30', '05 11:15'],
])('orders %s', (_when, now, earliest, expected) => {
  // The expected times include the 15 minute margin: 10:15 gives 10:30, while 21:50 plus 15 passes
  // closing at 22:00 and falls to tomorrow, 10:00 plus 1:15.
  expect(nextOrderTime(at(earliest), at(now), today)?.format('DD HH:mm')).toBe(expected);
});

it('names the time as the ordering service does', () => {
  expect(asTimeWanted(at('04 15:05'))).toMatchObject({ year: 2025, month: 3, day: 4, hour: 15, minute: 5 });
});
