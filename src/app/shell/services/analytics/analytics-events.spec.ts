/*
 * Checks what each analytics format makes of the same guest actions, using one shared set of
 * products, basket, store and order. The build helper runs one operation of a builder and returns
 * the event as plain JSON, which the cases compare with the expected record. The fixtures differ
 * on purpose in ids, prices and totals, so an expected number shows which source it was read from.
 * GA4v2 and the brand's builder are also given an open basket through a stubbed state, while GA3
 * and GA4 work from the payload alone.
 */
import { AddedToBasketEvent } from '../../../core/models/events/added-to-basket-event';
import { Basket } from '../../../core/models/basket/basket';
import { Category } from '../../../core/models/menu/category';
import { CheckoutEvent } from '../../../core/models/events/checkout-event';
import { OrderOrigin } from '../../../core/models/enumerations';
import { Order } from '../../../core/models/orders/order';
import { Product } from '../../../core/models/menu/product';
import { ProductImpressionEvent } from '../../../core/models/events/product-impression-event';
import { Restaurant } from '../../../core/models/stores/restaurant';
import { settingsStore } from '../../../core/settings/settings-store';
import { stripEmptyFields } from '../../../core/util/forms/strip-empty-fields';
import type { AnalyticsEventBuilder, AnalyticsPayloads } from './analytics-event-builder';
import { CustomAnalyticsEventBuilder } from './custom-analytics-event-builder';
import { GA3EventBuilder } from './ga3-event-builder';
import { GA4EventBuilder } from './ga4-event-builder';
import { GA4v2EventBuilder } from './ga4v2-event-builder';

const sides = new Category({ id: 7, name: 'Sides' });
/**
 * The display entry in the metadata is what marks this category as hidden; its products must stay
 * out of the bag events.
 */
const cutlery = new Category({ id: 9, name: 'Cutlery', metadata: [{ key: 'display', value: 'hidden' }] });
/**
 * The id 31, the chain id 310 and the menu price 4.5 all differ from one another and from the
 * line's price of 4.99, so a mix-up shows in the result.
 */
const fries = new Product({ id: 31, chainproductid: 310, name: 'Fries', cost: 4.5, category: sides });
const fork = new Product({ id: 44, chainproductid: 440, name: 'Fork', category: cutlery });
/**
 * Two at 4.99 make 9.98. The one choice is what turns the item variant into "Modified"; the salad
 * below has none and is reported as "Base".
 */
const friesLine = {
  id: 1,
  productId: 31,
  name: 'Fries',
  quantity: 2,
  costperproduct: 4.99,
  choices: [{ optionid: 1 }],
};
const saladLine = { id: 2, productId: 32, name: 'Salad', quantity: 1, costperproduct: 3.5 };

const store = new Restaurant({ id: 1001, name: 'Linden Grove', extref: 'T1' });
store.menu = { categories: [{ ...sides, products: [{ id: 32, chainproductid: 320 }] }] } as any;
/**
 * Makes a new basket on each call, with the given fields laid over the defaults. Only the fries
 * line carries its menu product here; the salad has to do without. The subtotal of 20 makes the
 * tip of 3 exactly 15 percent.
 */
const basketOf = (fields: object = {}) =>
  new Basket({
    id: 'b1',
    vendorid: 1001,
    restaurant: store,
    deliverymode: 'pickup',
    timemode: 'asap',
    products: [{ ...friesLine, categoryProduct: fries }, saladLine],
    subtotal: 20,
    tip: 3,
    discount: 2,
    totalfees: 0.5,
    coupon: { couponcode: 'FRIES', description: 'Free fries' },
    ...fields,
  });

const context = {
  order_mode: 'pickup',
  order_time: 'asap',
  store_name: 'Linden Grove',
  store_id: '1001',
  basket_id: 'b1',
};
const shared = { item_brand: "Tarvo's", affiliation: '1001' };
/**
 * The price is what the basket line costs, 4.99, not the 4.5 of the menu product, and the id is
 * the chain's 310.
 */
const friesItem = { ...shared, item_category: 'Sides', item_id: '310', item_name: 'Fries', price: 4.99, quantity: 2 };
/**
 * Without a menu product the line's own product id, 32, stands in for the chain id, and there is
 * no category.
 */
const saladItem = { ...shared, item_id: '32', item_name: 'Salad', price: 3.5, quantity: 1, item_variant: 'Base' };

/**
 * The total of 16 differs from the 13.48 that the lines add up to, so the cases can tell which of
 * the two a format reports.
 */
const order = new Order({
  oloid: '77',
  vendorid: 1001,
  deliverymode: 'pickup',
  timemode: 'asap',
  salestax: 1.2,
  total: 16,
  products: [friesLine, saladLine],
});
const added = [
  new AddedToBasketEvent({ categoryProduct: fries, basketProduct: friesLine, addMethod: 'pdp' }),
  new AddedToBasketEvent({ basketProduct: saladLine }),
];
const hidden = new AddedToBasketEvent({ categoryProduct: fork, basketProduct: { quantity: 1, costperproduct: 0 } });
/**
 * The event lists the fries alone, while the ordered basket and the order hold both lines. A value
 * of 9.98 therefore comes from the event's products and 13.48 from all lines. The ordered lines
 * have no menu product, so the fries' category and chain id can't be read from them.
 */
const placed = new CheckoutEvent({
  location: store,
  lastSessionOrder: { basket: basketOf({ products: [friesLine, saladLine] }), orderResponse: order },
  products: [{ categoryProduct: fries, basketProduct: friesLine }],
});

// The brand name and the tip percentages come from global settings and must be there before a
// builder runs.
beforeAll(() => Object.assign(settingsStore, { vendorName: "Tarvo's", tipAmountPercents: [15, 18, 20] }));
// The address cases change the page's location, which would otherwise leak into the cases that
// follow.
afterEach(() => history.replaceState(null, '', '/'));

/** The event as it leaves the app. */
function build<O extends keyof AnalyticsPayloads>(builder: AnalyticsEventBuilder, operation: O, payload: object) {
  // Null passes through, so a case can tell "no event" from an empty one. The trip through JSON
  // drops undefined fields, which keeps the exact comparisons below honest about what is sent.
  const event = builder[operation](payload as AnalyticsPayloads[O]);
  return event && JSON.parse(JSON.stringify(stripEmptyFields(event)));
}
/**
 * A default applies to undefined only, so passing null really means that no basket is open.
 */
const ga4v2 = (basket: Basket | null = basketOf(), form = 'gtm') =>
  new GA4v2EventBuilder({ snapshot: { basket } } as any, form);
const brand = (basket: Basket | null = basketOf(), form = 'gtm') => {
  // Answers "Sides" whatever is asked, so the category of a line without a menu product can be
  // seen to come from here.
  const productService = { findProductCategoryById: () => sides };
  return new CustomAnalyticsEventBuilder({ snapshot: { basket } } as any, form, productService, {
    currencyCode: 'CAD',
  });
};

describe('GA4 with the open basket', () => {
  it('reports what goes into the bag, but no cutlery', () => {
    // The value is 2 × 4.99 + 3.5 = 13.48. The fork is missing from the items, and add_method is
    // that of the fries, the one entry that names a method.
    expect(build(ga4v2(), 'addedToBasket', [...added, hidden])).toEqual({
      event: 'add_to_cart',
      ...context,
      add_method: 'pdp',
      ecommerce: { currency: 'USD', value: 13.48, items: [{ ...friesItem, item_variant: 'Modified' }, saladItem] },
    });
    // With nothing but hidden products left there is no event at all, rather than one with an
    // empty list.
    expect(build(ga4v2(), 'addedToBasket', [hidden])).toBeNull();
  });

  const purchase = {
    ...{ tip: 3, tip_option: '15%', discount_amount: 2, discount_type: 'coupon', fees: 0.5, discount_id: 'FRIES' },
    ...context,
  };
  // The value holds the lines alone: tax is a field of its own, and tip, fees and discount stand
  // outside the sale. The transaction id is the order's 77 with a T before it.
  const sale = {
    ...{ coupon: 'FRIES', currency: 'USD', value: 13.48, tax: 1.2, transaction_id: 'T77' },
    items: [{ ...friesItem, item_variant: 'Modified' }, saladItem],
  };

  it('reports a purchase in the form that its channel reads', () => {
    expect(build(ga4v2(), 'checkoutConversion', placed)).toEqual({ event: 'purchase', ...purchase, ecommerce: sale });
    // This form has no ecommerce record: the sale's fields lie flat in params beside the basket's
    // facts.
    expect(build(ga4v2(basketOf(), 'firebase'), 'checkoutConversion', placed)).toEqual({
      name: 'purchase',
      params: { ...purchase, ...sale },
    });
  });

  // Of a subtotal of 20, a tip of 3.6 is 18 percent and matches a configured option. A tip of 3.1
  // is 15.5 percent, which matches none.
  it.each([
    [3.6, '18%'],
    [3.1, 'Other'],
    [0, 'None'],
  ])('names the option of a tip of %d "%s"', (tip, tip_option) => {
    const ordered = { ...placed, lastSessionOrder: { basket: basketOf({ tip }), orderResponse: order } };
    // The open basket has a tip of 9, or 45 percent, so reading it instead of the ordered basket
    // would give "Other" in all three cases.
    expect(build(ga4v2(basketOf({ tip: 9 })), 'checkoutConversion', ordered)).toMatchObject({ tip_option });
  });

  // Positions count from 0 and go out counted from 1. A failed login yields no event, whereas a
  // failed account update is still reported. A generic event may carry its name as event or as
  // event_name. A transferred order gets an event name of its own, while a reorder is an
  // order_start with its origin.
  it.each<[keyof AnalyticsPayloads, object, object | null]>([
    [
      'productClicked',
      { categoryProduct: fries, list: 'Sides', position: 0 },
      { event: 'select_item', item_list_name: 'Sides', ecommerce: { value: 4.5, items: [{ index: 1, price: 4.5 }] } },
    ],
    [
      'orderCancelled',
      { orderResponse: order },
      { event: 'refund', ecommerce: { transaction_id: 'T77', value: 13.48 } },
    ],
    ['accountLogin', { type: 'email', success: false }, null],
    ['accountUpdated', { type: 'profile', success: false }, { event: 'account_updated', method: 'profile' }],
    ['genericTrackingEvent', { event: 'logout', params: { place: 'menu' } }, { event: 'logout', place: 'menu' }],
    ['genericTrackingEvent', { event_name: 'tap', label: 'Order' }, { event: 'tap', label: 'Order' }],
    ['discountAdded', { discount_event: 'promo_applied' }, { discount_type: 'coupon', discount_id: 'FRIES' }],
    [
      'startOrder',
      { order: basketOf(), origin: OrderOrigin.REORDER },
      { event: 'order_start', basket_origin: 'reorder' },
    ],
    ['startOrder', { order: basketOf(), origin: OrderOrigin.TRANSFER }, { event: 'order_transfer', ...context }],
  ])('builds %s', (operation, payload, event) => {
    const built = build(ga4v2(), operation, payload);
    // An object is matched by the fields listed in the table, so extra fields don't fail a case.
    // Null can't be matched that way and needs its own check.
    if (event) expect(built).toMatchObject(event);
    else expect(built).toBeNull();
  });

  // The text abc marks what must not leave the page, be it in the query, the fragment or the path.
  // The campaign parameter has to survive in each address.
  it.each([
    '/account/forgot-password?verification_token=abc&utm_source=sms',
    '/menu?email=abc@example.com&rwg_token=abc&utm_source=sms&code=abc&state=abc',
    '/oauth/callback?utm_source=sms#access_token=abc',
    '/order/confirmation?utm_source=sms&selectedorder=abc',
    '/order/recent/order-details/abc?utm_source=sms',
  ])('keeps secrets of the address to itself: %s', (address) => {
    // The page's real location is set too, so the result holds whether a builder reads the
    // payload's url or the window.
    history.replaceState(null, '', address);
    const event = build(ga4v2(), 'pageViewed', { title: '', url: address });
    expect(event).toMatchObject({ event: 'page_view', page_title: "Online Ordering | Tarvo's" });
    // Both formats send an address, each under a field name of its own.
    for (const sent of [
      event.page_location,
      build(new GA3EventBuilder('web app'), 'pageViewed', { url: address }).url,
    ]) {
      expect(sent).toContain('?utm_source=sms');
      expect(sent).not.toContain('abc');
    }
  });
});

describe('the brand’s events', () => {
  it('carry the store’s currency, the discount’s name and what the menu knows of a line', () => {
    const event = build(brand(), 'checkoutConversion', placed);
    expect(event).toMatchObject({ discount_name: 'Free fries', ecommerce: { currency: 'CAD' } });
    // The salad line brings no category; the name comes from the stubbed menu lookup.
    expect(event.ecommerce.items[1]).toMatchObject({ item_id: '32', item_category: 'Sides' });
    // In the flat form the currency lies in params, not in an ecommerce record, and has to be
    // replaced there as well.
    expect(build(brand(basketOf(), 'firebase'), 'addedToBasket', added).params.currency).toBe('CAD');
    // With the coupon gone the discount counts as a reward. The amount of 0 must be missing from
    // the result, which the exact comparison below proves.
    const reward = { discount_event: 'reward_applied', discount_name: 'Shake', discount_amount: 0 };
    const sent = build(brand(basketOf({ coupon: null }), 'firebase'), 'discountAdded', reward);
    expect(sent).toEqual({ name: 'discount_add', params: { discount_type: 'rewards', discount_name: 'Shake' } });
  });

  it('leave no basket fact out, though there is no basket', () => {
    // Empty texts are kept when the event is stripped. The store's id is not among the facts that
    // get filled in, so it is absent here.
    const without = { order_mode: '', order_time: 'scheduled', store_name: '', basket_id: '' };
    expect(build(brand(null), 'menuViewed', {})).toEqual({ event: 'view_menu', ...without });
  });
});

describe('the older formats', () => {
  const product = { name: 'Fries', id: 310, brand: "Tarvo's", category: 'Sides', categoryid: 7 };
  // The second impression has no position, so its entry is expected without one, while position 0
  // of the first becomes 1.
  const impressions = [
    new ProductImpressionEvent({ categoryProduct: fries, list: 'Sides', position: 0 }),
    new ProductImpressionEvent({ categoryProduct: fries, list: 'Favorites' }),
  ];

  // Here the revenue is the order's total of 16, and the products are those of the event, so the
  // salad is missing. A login whose success isn't stated is labelled "fail".
  it.each<[keyof AnalyticsPayloads, object, object]>([
    [
      'checkoutConversion',
      placed,
      {
        ...{ event: 'purchase', platform: 'web app', handoffMode: 'pickup' },
        ecommerce: {
          purchase: {
            actionField: { id: '77', affiliation: 'T1', revenue: 16, tax: 0, tip: 0 },
            products: [{ ...product, price: 4.99, quantity: 2 }],
          },
        },
      },
    ],
    [
      'productImpressions',
      impressions,
      {
        ...{ event: 'productImpression', platform: 'web app' },
        ecommerce: {
          impressions: [
            { ...product, list: 'Sides', position: 1 },
            { ...product, list: 'Favorites' },
          ],
        },
      },
    ],
    ['accountLogin', { type: 'email' }, { event: 'accountLogin', category: 'account', action: 'email', label: 'fail' }],
    ['menuViewed', { locationName: 'Linden Grove' }, { category: 'menu', value: 'Linden Grove', action: 'view' }],
    ['genericTrackingEvent', { event_name: 'tap' }, { platform: { platform_name: 'web app' } }],
  ])('GA3 builds %s', (operation, payload, event) => {
    expect(build(new GA3EventBuilder('web app'), operation, payload)).toMatchObject(event);
  });

  // The value is 2 × 4.99 = 9.98, from the event's products. A basket without a discount is
  // spelled out in words. The impressions share one list name, that of the second entry, and a
  // failed login is reported here, unlike in GA4v2.
  it.each<[keyof AnalyticsPayloads, object, object]>([
    [
      'checkoutConversion',
      { ...placed, lastSessionOrder: { basket: {}, orderResponse: order } },
      {
        name: 'purchase',
        params: {
          ...{ transaction_id: '77', value: 9.98, tax: 0, handoff_mode: 'pickup', location: 'Linden Grove' },
          ...{ discount_name: 'no discount', discount_amount: 'no discount', payment_type: 'Unspecified' },
        },
      },
    ],
    ['productImpressions', impressions, { params: { item_list_name: 'Favorites', items: [{ index: 1 }, {}] } }],
    ['accountLogin', { type: 'email', success: false }, { name: 'login', params: { method: 'email' } }],
    ['discountAdded', { discount_event: 'promo_applied' }, { name: 'promo_applied' }],
  ])('GA4 builds %s', (operation, payload, event) => {
    expect(build(new GA4EventBuilder(), operation, payload)).toMatchObject(event);
  });
});
