/*
 * Checks the birthday validators as a form control runs them, and the conversion between the
 * forms' and the profiles' way of writing a day.
 */
import { FormControl } from '@angular/forms';
import { birthdayFromProfile, birthdayToProfile, notInFutureValidator, strictDateValidator } from './birthdays';

afterEach(() => vi.useRealTimers());

it.each([
  ['', null],
  ['05/17/2000', null],
  ['02/29/2000', null],
  ['03/04/2025', null], // today
  ['03/05/2025', { dateIsInFuture: true }],
  ['5/17/2000', { dateInvalid: true }],
  ['02/29/2002', { dateInvalid: true }],
  ['13/01/2000', { dateInvalid: true }],
  ['05/17/2000 ', { dateInvalid: true }],
])('takes "%s" for a birthday: %o', (text, errors) => {
  // Months count from 0, so this is noon on 4 March 2025: midnight of that day has passed, that of
  // 5 March is twelve hours ahead.
  vi.useFakeTimers({ now: new Date(2025, 2, 4, 12) });
  expect(new FormControl(text, [strictDateValidator, notInFutureValidator]).errors).toEqual(errors);
});

it('writes a birthday as forms and as profiles have it', () => {
  expect(birthdayFromProfile('2000-05-17')).toBe('05/17/2000');
  expect(birthdayFromProfile(null)).toBe('');
  expect(birthdayToProfile('05/17/2000')).toBe('2000-05-17');
});
