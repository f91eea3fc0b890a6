/*
 * Math.round takes halves towards positive infinity, hence -2 for -2.5. In base 2, 5.3 becomes
 * 10.6, then 11, then 5.5.
 */
import { toFixedNumber, toUSD } from './numbers';

it('rounds halves up, on the value as the computer holds it', () => {
  const rounded = [
    [12.3456, 2],
    [0.125, 2],
    [1.005, 2],
    [2.5, 0],
    [-2.5, 0],
  ].map(([value, digits]) => toFixedNumber(value, digits));
  expect(rounded).toEqual([12.35, 0.13, 1, 3, -2]);
  expect(toFixedNumber(5.3, 1, 2)).toBe(5.5);
  expect(toUSD(0.1 + 0.2)).toBe(0.3);
});
