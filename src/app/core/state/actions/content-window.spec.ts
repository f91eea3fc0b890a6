/*
 * Checks `isShownAt` against one fixed Friday, row by row: the active flag, the date range, the
 * days of the week and the hours, including windows that run past midnight.
 */
import { CmsContent } from '../../models/screens/cms-content';
import { isShownAt } from './content-window';

const friday = (time: string) => new Date(`2025-03-07T${time}:00`);

// A window past midnight belongs to the day it opens: 01:00 on Friday still counts as Thursday's.
it.each([
  [{}, '12:00', true],
  [{ isActive: false }, '12:00', false],
  [{ startsAt: '2025-03-08T00:00:00.000Z', endsAt: '2025-03-20T00:00:00.000Z' }, '06:00', false],
  [{ startsAt: '2025-03-01T00:00:00.000Z', endsAt: '2025-03-05T00:00:00.000Z' }, '06:00', false],
  [{ daysOfWeek: 'Monday, Friday' }, '12:00', true],
  [{ daysOfWeek: 'Monday, Tuesday' }, '12:00', false],
  [{ startTime: '9:30 AM', endTime: '12:15 PM' }, '12:10', true],
  [{ startTime: '9:30 AM', endTime: '12:15 PM' }, '09:29', false],
  [{ startTime: '10:00 PM', endTime: '2:00 AM', daysOfWeek: 'Thursday' }, '01:00', true],
  [{ startTime: '10:00 PM', endTime: '2:00 AM', daysOfWeek: 'Friday' }, '23:00', true],
  [{ startTime: '10:00 PM', endTime: '2:00 AM' }, '03:00', false],
])('content with %o is shown on Friday at %s: %s', (fields, time, shown) => {
  // Fields of the row come last, so its `isActive: false` overrides the default.
  expect(isShownAt(new CmsContent({ isActive: true, ...fields }), friday(time))).toBe(shown);
});
