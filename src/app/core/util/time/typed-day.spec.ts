/*
 * Pins isoDay to month-first input, padded to ISO form, with null for impossible days.
 */
import { isoDay } from './typed-day';

it.each([
  ['02/29/2004', '2004-02-29'],
  ['1/9/1990', '1990-01-09'],
  ['02/30/1990', null],
  ['13/01/1990', null],
  ['', null],
])('reads the day %s as %s', (text, day) => expect(isoDay(text)).toBe(day));
