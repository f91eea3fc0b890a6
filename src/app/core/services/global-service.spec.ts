/*
 * Tests the ready-time texts of `GlobalService` and the way it begins an order, both under a
 * frozen clock. For the texts, baskets and orders go in and labels are compared. For orders, a
 * recording facade notes the operations asked of it, and each case compares that list, order
 * included. Nothing reaches a server.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Basket } from '../models/basket/basket';
import type { DeliveryAddress } from '../models/places/delivery-address';
import { Menu } from '../models/menu/menu';
import { Order } from '../models/orders/order';
import { Restaurant } from '../models/stores/restaurant';
import { settingsStore } from '../settings/settings-store';
import { GlobalService } from './global-service';
import { ProductService } from './product-service';

let service: GlobalService;

beforeEach(() => {
  // Four in the afternoon for a store at UTC-5, whatever the machine's time zone; today and
  // tomorrow in the cases count from here.
  vi.useFakeTimers({ now: new Date('2024-01-15T16:00:00-05:00') });
  // Gives the key's last part, then the values: 'Error.closed' with `{ name: 'Main' }` becomes
  // 'closed Main'.
  const translateService = {
    instant: (key: string, values = {}) => [key.split('.').pop(), ...Object.values(values)].join(' '),
  };
  TestBed.configureTestingModule({ providers: [{ provide: TranslateService, useValue: translateService }] });
  service = TestBed.inject(GlobalService);
});

afterEach(() => {
  vi.useRealTimers();
  // `settingsStore` is shared and isn't reset with the test bed, so what the range test sets would
  // change the labels of later tests.
  for (const key of [
    'showTimeReadyRange',
    'orderWindow',
    'emptyBasketLeadTime',
    'offsetOrderTime',
    'orderTimeOffsetMinutes',
  ] as const) {
    delete settingsStore[key];
  }
});

const restaurant = new Restaurant({ id: 1001, utcoffset: -5 });

describe('the ready-time label', () => {
  const line = { name: 'Burger' };
  const later = (timewanted: string, deliverymode = 'pickup') =>
    new Basket({ restaurant, timemode: 'advance', deliverymode, timewanted });

  // Times go up to the next quarter hour before the day is named: 17:07 shows as 5:15PM, and 23:50
  // on the 15th as tomorrow at 12:00AM, while 17:00 stays. Without a kind and time, the single
  // text still has its brackets and full stop, hence ' (.)'.
  it.each([
    ['today', later('20240115 17:07'), 'Scheduled for pickup (today at 5:15PM.)', ['Pickup Time', 'Today at 5:15PM']],
    [
      'tomorrow',
      later('20240115 23:50'),
      'Scheduled for pickup (tomorrow at 12:00AM.)',
      ['Pickup Time', 'Tomorrow at 12:00AM'],
    ],
    [
      'another day',
      later('20240118 12:00', 'dispatch'),
      'Delivery Time (Thursday, January 18 at 12:00PM.)',
      ['Delivery Time', 'Thursday, January 18 at 12:00PM'],
    ],
    ['delivery by the store', later('20240115 17:00', 'delivery'), ' (today at 5:00PM.)', ['', 'Today at 5:00PM']],
    ['no time mode', new Basket({ restaurant }), ' (.)', ['', '']],
    ['a held order', new Order({ restaurant, timemode: 'manualfire', deliverymode: 'dinein' }), ' (.)', ['', '']],
  ])('%s', (_case, record, text, pair) => {
    expect(service.getWaitTimeLabel(restaurant, record)).toBe(text);
    expect(service.getWaitTimeLabel(restaurant, record, true)).toEqual(pair);
  });

  it('gives a range for what is made at once', () => {
    Object.assign(settingsStore, {
      showTimeReadyRange: true,
      orderWindow: { lower: 0, upper: 5 },
      emptyBasketLeadTime: { lower: 10, upper: 15 },
      offsetOrderTime: true,
      orderTimeOffsetMinutes: 15,
    });
    const basket = { restaurant, timemode: 'asap', deliverymode: 'pickup', leadtimeestimateminutes: 12 };
    const order = {
      restaurant,
      timemode: 'asap',
      deliverymode: 'pickup',
      timeplaced: '20240115 12:00',
      readytime: '20240115 12:08',
    };
    // The filled basket adds the order window to its 12 minutes: 12 + 0 to 12 + 5. The one without
    // products adds the empty-basket lead time instead: 12 + 10 to 12 + 15. The order, ready 8
    // minutes after it was placed, is expected at 15 to 20.
    const records = [new Basket({ ...basket, products: [line] }), new Basket(basket), new Order(order)];
    expect(records.map((record) => service.getWaitTimeLabel(restaurant, record))).toEqual([
      'ASAP (12 - 17 minutes.)',
      'ASAP (22 - 27 minutes.)',
      'ASAP (15 - 20 minutes.)',
    ]);
  });
});

describe('beginning an order', () => {
  const address = { streetaddress: '1 Main St' } as DeliveryAddress;
  const products = [{ name: 'Burger' }, { name: 'Fries' }];
  const menu = new Menu({ categories: [{ name: 'Sides', products: [{ name: 'Fries' }] }] });
  // The range encloses the frozen 16:00, so a store with these fields is open now.
  const open = {
    utcoffset: -5,
    calendars: { calendar: [{ type: 'business', ranges: [{ start: '20240115 10:00', end: '20240115 22:00' }] }] },
  };

  /** Notes what the facade is asked for; `refused` names the operations that fail. */
  async function begin(
    store: object,
    basket: object | null,
    options: { address?: DeliveryAddress; slug?: string; mode?: string; refused?: string } = {},
  ) {
    const asked: string[] = [];
    const facade: any = new Proxy(
      {},
      {
        // Answers to any method name, so new facade calls need no setup here. That includes
        // `then`: awaiting the facade itself would never finish.
        get:
          (_target, name: string) =>
          (...values: any[]) => {
            // Keeps mode names, redirects and the `asap` flag of a transfer; stores, addresses and
            // baskets are left out of the note.
            const shown = values
              .map((value) => (value?.asap ? 'asap' : value))
              .filter((value) => typeof value === 'string' || value?.product_slug || value?.category_slug);
            // Clearing errors and waiting for the guest to read what stayed behind accompany the
            // moves, so they aren't noted.
            if (!/^(clear|leftBehindRead)/.test(name))
              asked.push([name, ...shown.map((value) => value.product_slug ?? value.category_slug ?? value)].join(' '));
            return name === options.refused ? Promise.reject(new Error('refused')) : Promise.resolve();
          },
      },
    );
    const state: any = { snapshot: { selectedMenu: menu, basket: new Basket({ products }) } };
    // The case's fields come last and win. Without a `vendorid` of its own the basket belongs to
    // store 1001, so a case moves it simply by giving the store the id 1002.
    const given =
      basket && new Basket({ vendorid: 1001, timemode: 'asap', deliverymode: 'pickup', products, ...basket });
    const productService = TestBed.inject(ProductService);
    await service.beginOrderAt(
      null,
      facade,
      state,
      productService,
      new Restaurant({ id: 1001, canpickup: true, ...store }),
      options.address,
      given,
      options.slug,
      options.mode,
    );
    return asked;
  }

  // The store's id, the basket's content and `supportsbaskettransfers` decide between changing the
  // mode, moving and creating. A basket whose lines were not read counts as filled, so it is moved
  // and not replaced. `asap` is asked for only when a basket for later goes to a store that is
  // open now. A wanted mode that the store lacks falls back to pickup.
  it.each([
    ['no basket', {}, null, {}, ['createBasket']],
    [
      'an empty basket elsewhere, for delivery',
      { id: 1002, supportsdispatch: true },
      { products: [] },
      { address },
      ['createBasket dispatch'],
    ],
    [
      'a basket elsewhere that was not read',
      { id: 1002 },
      { products: [], linesUnread: true },
      {},
      ['transferBasket pickup'],
    ],
    ['the same store', {}, {}, {}, ['makePickup']],
    ['the same store, for delivery', { candeliver: true }, {}, { address }, ['makeDelivery']],
    ['a mode that the store lacks', {}, {}, { mode: 'curbside' }, ['makePickup']],
    ['a mode that the store has', { supportscurbside: true }, {}, { mode: 'curbside' }, ['makeCurbside']],
    ['eating in', { supportsdinein: true }, {}, { mode: 'dinein' }, ['setDeliveryMode dinein']],
    ['a store without pickup', { canpickup: false, supportsdrivethru: true }, {}, {}, ['setDeliveryMode drivethru']],
    ['another store', { id: 1002 }, {}, {}, ['transferBasket pickup']],
    [
      'another store that takes over no baskets',
      { id: 1002, supportsbaskettransfers: false },
      {},
      {},
      ['createBasket'],
    ],
    [
      'another store, eating in',
      { id: 1002, supportsdinein: true },
      { deliverymode: 'dinein' },
      {},
      ['transferBasket dinein'],
    ],
    [
      'another store that is open, for later',
      { id: 1002, ...open },
      { timemode: 'advance' },
      {},
      ['transferBasket pickup asap'],
    ],
    ['a product to open', {}, null, { slug: 'fries' }, ['createBasket', 'setProductRedirect fries']],
    ['a category to open', {}, {}, { slug: 'sides' }, ['makePickup', 'setCategoryRedirect sides']],
  ])('%s', async (_case, store, basket, options, asked) => {
    expect(await begin(store, basket, options)).toEqual(asked);
  });

  it('passes a failed move on', async () => {
    // The facade's rejection has to reach the caller, which otherwise would go on as if the basket
    // had moved.
    await expect(begin({ id: 1002 }, {}, { refused: 'transferBasket' })).rejects.toThrow('refused');
  });
});
