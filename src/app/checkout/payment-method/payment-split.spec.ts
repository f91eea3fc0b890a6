import { splitPayment } from './payment-split';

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
  expect([...shares, rest].map(({ amount, tip }) => `${amount}/${tip}`)).toEqual([...cards, left]);
  expect(covered).toBe(left === '0/0');
});
