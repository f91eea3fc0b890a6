/*
 * Checks each stage of typing: a leading 1 and a 1 after the area code go, surplus digits are cut.
 */
import { PhoneFormatterService } from './phone-formatter-service';

it.each([
  ['(555) 1', '555'],
  ['5552', '(555) 2'],
  ['5552345', '(555) 234 5'],
  ['15552345678', '(555) 234 5678'],
  ['555234567899', '(555) 234 5678'],
  ['1', ''],
  ['', undefined],
])('formats the phone number %s while it is typed', (typed, shown) => {
  expect(new PhoneFormatterService().format(typed)).toBe(shown);
});
