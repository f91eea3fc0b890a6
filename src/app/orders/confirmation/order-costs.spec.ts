/*
 * Runs one basket through the bill of the bag and that of a placed order, and compares names,
 * order and signs of the lines as one string.
 */
import { type CostLine, costLines } from '../../bag/bag-page/cost-lines';
import { Basket } from '../../core/models/basket/basket';
import { orderCosts } from './order-costs';

/**
 * The amounts add up with this tip of 3: 40 + 2.5 - 5 + 0.1 + 4 + 3 = 44.6. The placed order is
 * given a tip of 6 and still shows 44.6, as the total is taken over, not added up.
 */
const basket = new Basket({
  deliverymode: 'dispatch',
  subtotal: 40,
  salestax: 2.5,
  fees: [{ description: 'Bag Fee', amount: 0.1 }],
  customerhandoffcharge: 4,
  tip: 3,
  coupon: { couponcode: 'SAVE5' },
  discounts: [{ amount: 5 }],
  total: 44.6,
});

it.each<[string, CostLine[], string]>([
  ['bag', costLines(basket), 'Subtotal 40, Tax 2.5, Promo -5, Bag Fee 0.1, delivery_fee 4, Tip 3, order_total 44.6'],
  [
    'placed order',
    orderCosts(basket, 6),
    'Subtotal 40, Promo "SAVE5" -5, Bag Fee 0.1, Tax 2.5, delivery_fee 4, Tip 6, order_total 44.6',
  ],
])('names every amount of a %s', (_, lines, bill) => {
  // Discounts are held as positive amounts; the minus sign is added here.
  const text = ({ key, name, isDiscount, amount }: CostLine) =>
    `${name ?? key!.replace('Common.Labels.', '')} ${isDiscount ? -amount : amount}`;
  expect(lines.map(text).join(', ')).toBe(bill);
});
