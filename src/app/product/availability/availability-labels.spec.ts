/*
 * Checks the two ways in which a product's availability is told: as ranges fitted to a store's
 * hours, and as a sentence. Both get windows made by `window` and one of three stores: open daily,
 * closed on Sundays, or open past midnight.
 */
import { AvailabilityRange } from '../../core/models/menu/availability-range';
import { Restaurant } from '../../core/models/stores/restaurant';
import { parseAvailablitityDays, returnNewRanges } from './availability-labels';

const WEEK = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

/** Closed on the days without hours; "25:00" is an hour after midnight. */
function storeOpen(hours: (day: string) => string | null): Restaurant {
  // The dates run from Sunday, 20250302, to Saturday, 20250308, so adding the index never leaves
  // the month.
  const ranges = WEEK.flatMap((weekday, index) => {
    const [start, end] = hours(weekday)?.split('-') ?? [];
    if (!start) return [];
    const date = 20250302 + index;
    // Comparing as text works because the hours have two digits. On 20250302, "25:00" becomes
    // "20250303 01:00".
    const isLate = end > '24:00';
    const closing = isLate ? `${date + 1} 0${Number(end.slice(0, 2)) - 24}:00` : `${date} ${end}`;
    return { weekday, start: `${date} ${start}`, end: closing };
  });
  const store = new Restaurant({ extref: '101', utcoffset: -5, calendars: [{ type: 'business', ranges }] });
  store.initializeHours();
  return store;
}
const daily = storeOpen(() => '10:30-22:00');
const notOnSundays = storeOpen((day) => (day === 'Sun' ? null : '10:30-22:00'));
const late = storeOpen(() => '10:30-25:00');
const window = (day: string, startTime: string, endTime: string, storeIds?: string) =>
  new AvailabilityRange({ day, startTime, endTime, storeIds });

// A start at opening time reads "Open" if the window ends earlier than the store, but keeps its
// hour if it lasts until closing. An end at 02:00, past the closing at 01:00, reads "Close". The
// closed Sunday doesn't stop six days from being "Everyday".
it.each([
  ['until lunch', daily, [window('weekdays', '10:30', '14:00')], ['Weekdays Open-14:00']],
  ['until the end', daily, [window('everyday', '10:30', 'close')], ['Everyday 10:30-Close']],
  ['over midnight', late, [window('everyday', '20:00', '02:00')], ['Everyday 20:00-Close']],
  ['on six days', notOnSundays, [window('everyday', '11:00', '15:00')], ['Everyday 11:00-15:00']],
  [
    'in two windows',
    daily,
    [window('weekdays', '11:00', '14:00'), window('weekends', '12:00', '15:00')],
    ['Weekdays 11:00-14:00', 'Weekends 12:00-15:00'],
  ],
  ['at other stores', daily, [window('everyday', '11:00', '15:00', '102, 103')], undefined],
])('puts the days of a product together: %s', (_case, store, windows, expected) => {
  const ranges = returnNewRanges(windows, store);
  // The `?.` keeps undefined, the result for a product of other stores, apart from an empty list.
  expect(ranges?.map(({ day, startTime, endTime }) => `${day.join()} ${startTime}-${endTime}`)).toEqual(expected);
});

// Five days in a row shrink to first and last, while three are listed one by one. 23:59 counts as
// midnight.
it.each([
  ['Monday,Tuesday,Wednesday,Thursday,Friday', '10:30', '14:00', 'Available Monday - Friday 10:30am to 2:00pm'],
  ['Saturday,Sunday', '11:00', '12:00', 'Available Saturday & Sunday 11:00am to Noon'],
  ['Tuesday,Wednesday,Thursday', '09:05', '15:00', 'Available Tuesday, Wednesday & Thursday 9:05am to 3:00pm'],
  ['everyday', '00:00', '23:59', 'Available Everyday Midnight to Midnight'],
])('says when a product can be had: %s', (days, start, end, sentence) => {
  expect(parseAvailablitityDays(window(days, start, end), daily)).toBe(sentence);
});

// With no open day left the result is null, not a sentence without days.
it('leaves out the days on which the store is closed', () => {
  const weekend = window('Saturday,Sunday', '11:00', '15:00');
  expect(parseAvailablitityDays(weekend, notOnSundays)).toBe('Available Saturday 11:00am to 3:00pm');
  expect(parseAvailablitityDays(window('Sunday', '11:00', '15:00'), notOnSundays)).toBeNull();
});
