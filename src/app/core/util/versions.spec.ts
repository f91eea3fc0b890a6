/*
 * Parts compare as numbers, so 1.10.0 is above 1.9.9; missing parts count as zero.
 */
import { compareVersions } from './versions';

it.each([
  ['13', '===', '13.0.0', true],
  ['14.2', '>=', '13.0.0', true],
  ['12.5.1', '>=', '13.0.0', false],
  ['1.10.0', '<', '1.9.9', false],
  ['2.0.0-beta', '!=', '2', false],
  ['1', 'is', '1', false],
])('%s %s %s: %s', (a, operator, b, expected) => {
  expect(compareVersions(a, operator, b)).toBe(expected);
});
