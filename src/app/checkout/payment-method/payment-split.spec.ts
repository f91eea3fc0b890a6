/*
 * Checks with tables how a total and its tip are spread over gift cards and the rest, and when a
 * newly chosen method displaces another.
 */
import { givesWay, splitPayment } from './payment-split';

// With a tip of 6 and balances of 2 and 3, the cards pay 2/2 and 3/3, so 25 remains with 1 of tip.
it.each([
  // total, tip, balances → amount/tip of each gift card, and of the rest
  [30, 4, [], [], '30/4'],
  [30, 4, [20, 5], ['20/0', '5/4'], '5/0'],
  [30, 6, [2, 3], ['2/2', '3/3'], '25/1'],
  [25.24, 0, [5], ['5/0'], '20.24/0'],
  [0.3, 0, [0.1, 0.2], ['0.1/0', '0.2/0'], '0/0'],
  [10, 1, [100, 40], ['0/0', '10/1'], '0/0'],
])('shares %d with a tip of %d between gift cards of %j and the rest', (total, tip, balances, cards, left) => {
  const { shares, rest, covered } = splitPayment({ total, tip }, balances);
  // Comparing as text exposes rounding remainders, such as 0.3 - 0.1 - 0.2 not being exactly 0.
  expect([...shares, rest].map(({ amount, tip }) => `${amount}/${tip}`)).toEqual([...cards, left]);
  expect(covered).toBe(left === '0/0');
});

it.each([
  // the other, the chosen one → whether the other gives way
  ['giftcard', 'creditcard', false],
  ['payinstore', 'creditcard', true],
  ['creditcard', 'giftcard', false],
  ['payinstore', 'giftcard', true],
  ['creditcard', 'payinstore', true],
  ['creditcard', 'external', false],
  ['creditcard', 'a new kind', true],
  ['a new kind', 'creditcard', true],
  ['a new kind', 'giftcard', true],
])('of %s and %s, chosen last, the first gives way: %s', (other, chosen, expected) => {
  const kind = (type: string) => ({ type, chosenBalance: null });
  expect(givesWay(kind(other), kind(chosen), { covered: false, maySplit: true })).toBe(expected);
});
