/*
 * Checks the rules of the checkout page as plain functions: each case hands them small baskets,
 * schemes or payments and compares the result, with no Angular test bed and no server. The models
 * are built from bare objects that hold just the fields a rule reads, so a case also shows which
 * fields matter to it. The cases share one piece of state, the settings store, which is filled
 * before they run.
 */
import { Basket } from '../../core/models/basket/basket';
import { BillingScheme } from '../../core/models/payment/billing-scheme';
import { Restaurant } from '../../core/models/stores/restaurant';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { openAmount } from './amounts';
import { cateringPurchaseEvent } from './catering-purchase-event';
import { checkoutCosts } from './checkout-costs';
import { mayPayInStore, paymentPlaces, withFirst } from './payment-places';
import { walletItems } from './wallet-order';

// Rules may read the shared settings store, so it gets the environment's values once, before the
// first case.
beforeAll(() => Object.assign(settingsStore, environment));

// Binary fractions are the reason for the cases in cents: 0.1 + 0.2 gives 0.30000000000000004, so
// a bare subtraction from 0.3 would leave a tiny rest and the order would seem unpaid. Too much
// paid gives a negative amount, as 10 - 12 = -2.
it.each([
  [25, [], 25],
  [25, [10], 15],
  [25, [10, 15], 0],
  [0.3, [0.1, 0.2], 0],
  [30.03, [10.01, 10.01, 10.01], 0],
  [22.77, [5, 17.76], 0.01],
  [10, [12], -2],
])('of %d with payments of %j, %d stays open', (total, paid, open) => {
  expect(openAmount(total, paid)).toBe(open);
});

it('lists the bill for the wallet in cents, with one discount', () => {
  // The translator passed in answers with the last part of the key, so the expected labels don't
  // depend on a language file.
  const items = (source: object) =>
    walletItems(new Basket(source), (key) => key.split('.').pop()!).map(({ label, amount }) => `${label} ${amount}`);
  const bill = { subtotal: 20, salestax: 1.6, tip: 3, fees: [{ description: 'Bag', amount: 0.1 }] };
  // Both coupondiscount and discount hold 2 here, yet a single line of 200 may come out, or the
  // wallet would show the same saving twice.
  expect(items({ ...bill, coupondiscount: 2, discount: 2, coupon: {} })).toEqual([
    ...['Subtotal 2000', 'Tax 160', 'Bag 10', 'Tip 300'],
    'promo_discount 200',
  ]);
  // These amounts need rounding: 19.99 * 100 is 1998.9999999999998 in floating point and has to
  // become 1999.
  expect(items({ subtotal: 19.99, salestax: 1.15, customerhandoffcharge: 3.99, discount: 2 })).toEqual([
    ...['Subtotal 1999', 'Tax 115', 'delivery_fee 399'],
    'Discount 200',
  ]);
});

it('names coupon and reward on the bill', () => {
  const bill = new Basket({
    ...{ subtotal: 20, salestax: 1, total: 16, coupon: { couponcode: 'SAVE5' }, coupondiscount: 5 },
    ...{ deliverymode: 'pickup', customerhandoffcharge: 4 },
  });
  // The handoff charge of 4 has no line, since the order is for pickup: 20 - 5 + 1 = 16.
  expect(checkoutCosts(bill).map(({ key, name, amount }) => [key?.split('.').pop() ?? name, amount])).toEqual([
    ['Subtotal', 20],
    ['Promo "SAVE5"', 5],
    ['Tax', 1],
    ['order_total', 16],
  ]);
});

it('offers saved accounts that can pay, and a new one except for gift cards', () => {
  const accounts = [
    { accountid: 1, accounttype: 'giftcard', balance: { balance: 20 } },
    { accountid: 2, accounttype: 'giftcard', balance: { balance: 0 } },
    { accountid: 3, accounttype: 'giftcard', balance: { balance: 5 } },
    { accounttype: 'giftcard', balance: { balance: 7 } },
  ];
  const ids = (type: string) =>
    paymentPlaces(new BillingScheme({ type, accounts }), true).map((place) => place.billingSchemeAccount?.accountid);
  // Account 2 is empty and the last one has no id, so neither can pay. The smaller balance comes
  // first: 5 of account 3, then 20 of account 1.
  expect(ids('giftcard')).toEqual([3, 1]);
  expect(ids('creditcard')).toEqual([3, 1, undefined]);
  expect(paymentPlaces(new BillingScheme({ type: 'payinstore' }), false)).toEqual([]);

  const names = ['Card', 'Apple Pay', 'Gift', 'Google Pay'].map((name) => new BillingScheme({ name }));
  expect(withFirst(names, 'Apple Pay', 'Google Pay').map(({ name }) => name)).toEqual([
    ...['Apple Pay', 'Google Pay', 'Card', 'Gift'],
  ]);
});

// The limit itself is still allowed, a limit of 0 means none, and a dispatch order isn't held to
// it.
it.each([
  ['pickup', 60, 50, false],
  ['pickup', 50, 50, true],
  ['pickup', 60, 0, true],
  ['dispatch', 60, 50, true],
])('%s of %d at a limit of %d may be paid in the store: %s', (deliverymode, subtotal, limit, may) => {
  const scheme = new BillingScheme({ type: 'payinstore' });
  const store = new Restaurant({ maximumpayinstoreorder: limit });
  expect(mayPayInStore(scheme, new Basket({ deliverymode, subtotal }), store)).toBe(may);
});

it('reports a catering order once it has its number', () => {
  const basket = new Basket({ subtotal: 300, discount: 0, totalfees: 4, quorva: { products: [{ name: 'Tray' }] } });
  const order = { oloid: '51', salestax: 20, customerhandoffcharge: 15 } as any;
  const { params } = cateringPurchaseEvent(basket, null, 'USD', order, 'Credit Card');
  expect(params).toMatchObject({
    ...{ coupon: 'none', discount_type: undefined, fees: 4 },
    ecommerce: { transaction_id: 'T51', value: 300, tax: 20, shipping: 15, items: [{ item_name: 'Tray' }] },
  });
});
