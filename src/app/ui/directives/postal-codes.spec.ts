/*
 * Checks the formatting and the country check of postal codes on plain strings, without a form or
 * a field.
 */
import { formatPostalCode, isPostalCode } from './postal-codes';

it('formats a postal code while it is typed', () => {
  const cases: [typed: string, previous: string, shown: string][] = [
    ['123456', '12345', '12345'],
    ['K1', 'K', 'K1'],
    ['k1a', 'K1', 'K1A-'],
    ['K1A', 'K1A-', 'K1A'], // the guest deletes the hyphen
    ['k1a 0b1 and more', '', 'K1A-0B1'],
  ];
  expect(cases.map(([typed, previous]) => formatPostalCode(typed, previous))).toEqual(
    cases.map(([, , shown]) => shown),
  );
});

it('checks a postal code against the countries listed', () => {
  // '1234' is one digit short, and 'K1A-0B1' fits only the Canadian pattern, which isn't asked for
  // here.
  expect(['12345', '1234', 'K1A-0B1'].map((code) => isPostalCode(code, ['us']))).toEqual([true, false, false]);
  expect(isPostalCode('K1A-0B1', ['us', 'ca'])).toBe(true);
});
