import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { Basket } from '../../core/models/basket/basket';
import { Product } from '../../core/models/menu/product';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { AvailabilityService } from './availability-service';

const NOON = new Date('2025-03-04T17:00:00Z'); // 12:00 at the store

/**
 * Covers a single day, the Tuesday on which the frozen clock stands, with times in the store's own
 * clock.
 */
const calendar = (type: string, start: string, end: string) => ({
  type,
  ranges: [{ weekday: 'Tue', start: `20250304 ${start}`, end: `20250304 ${end}` }],
});
/**
 * The offset of -5 turns 17:00 UTC into 12:00. The empty menu is still truthy, so itemAvailableNow
 * uses this store as it is and doesn't request it from the location service.
 */
const storeWith = (id: number, ...calendars: object[]) => new Restaurant({ id, utcoffset: -5, menu: {}, calendars });
/**
 * Its window ended at 10:30, so at noon it is unavailable whatever the store's hours are.
 */
const breakfast = new Product({
  id: 1,
  name: 'Breakfast',
  metadata: [{ key: 'availability', value: '[{"day":"everyday","startTime":"06:00","endTime":"10:30"}]' }],
});
const burger = new Product({ id: 2, name: 'Burger' });

let service: AvailabilityService;
let facade: AppStateActions;
/**
 * The facts are spread last, so a test can override the pickup default.
 */
const order = (store: Restaurant, facts: object) => {
  const basket = new Basket({ id: 'b', vendorid: store.id, restaurant: store, deliverymode: 'pickup', ...facts });
  TestBed.inject(StateDispatcher).dispatch('SET_LOCATION', store);
  TestBed.inject(StateDispatcher).dispatch('SET_BASKET', basket);
};
/**
 * The line takes the product's id, by which the faked removal finds it; categoryProduct is what
 * the service tests for availability.
 */
const lines = (...products: Product[]) =>
  products.map((product) => ({ id: product.id, name: product.name, categoryProduct: product, quantity: 1 }));

function start(): void {
  TestBed.configureTestingModule({ providers: [...facadeProviders, provideRouter([]), provideTranslateService()] });
  facade = TestBed.inject(AppStateActions);
  service = TestBed.inject(AvailabilityService);
}

/** The server takes lines out, but for those that it fails on. */
function answerDeletions(failing: number[] = []): void {
  // Reads the basket anew on each call, so a second removal starts from what the first one left.
  vi.spyOn(facade, 'deleteFromBasket').mockImplementation(async (line) => {
    if (failing.includes(line.id!)) throw { message: 'Not now' };
    const { basket } = TestBed.inject(AppStateSelectors).snapshot;
    facade.setBasket(new Basket({ ...basket, products: basket!.products.filter(({ id }) => id !== line.id) }));
  });
}

beforeEach(() => {
  localStorage.clear();
  // Must come before the service is created, because its load time and its interval are taken from
  // the clock at that moment.
  vi.useFakeTimers({ now: NOON });
});
afterEach(() => {
  vi.useRealTimers();
  // The settings object is shared by the tests; a flag left behind would start the watch in the
  // next one.
  delete settingsStore.enableProductAvailibilityChecks;
  delete settingsStore.isKiosk;
});

describe('whether a store is open', () => {
  const business = calendar('business', '11:00', '21:00');
  const later = { timemode: 'later', timewanted: '20250304 22:00' };

  // Each row holds a name, the calendars, the basket's facts, an explicit time and the expected
  // answer. An explicit time wins over the basket's 22:00, and closing time itself still counts as
  // open. Dining in ignores the carry-out hours of 0:00 to 1:00, while delivery hours from 17:00
  // close the store at noon despite its business hours.
  it.each<[string, object[], object, string | undefined, boolean]>([
    ['at the time wanted', [business], { timemode: 'asap' }, undefined, true],
    ['for later', [business], later, undefined, false],
    ['to the last minute', [business], later, '2025-03-04T21:00:00-05:00', true],
    ['without hours', [], { timemode: 'asap' }, undefined, false],
    ['by its carry-out hours', [business, calendar('carryout', '11:00', '23:00')], later, undefined, true],
    [
      'in the dining room',
      [business, calendar('carryout', '0:00', '1:00')],
      { deliverymode: 'dinein' },
      undefined,
      true,
    ],
    [
      'for deliveries',
      [business, calendar('delivery', '17:00', '20:00')],
      { deliverymode: 'delivery' },
      undefined,
      false,
    ],
    ['for deliveries without hours of their own', [business], { deliverymode: 'delivery' }, undefined, true],
  ])('%s', (_, calendars, basket, time, open) => {
    start();
    const store = storeWith(7, ...calendars);
    expect(service.checkStoreIsOpen(store, time)).toBe(false); // nobody orders
    order(store, basket);
    expect(service.checkStoreIsOpen(store, time)).toBe(open);
  });
});

it('knows which products can be had', async () => {
  start();
  const store = storeWith(7, calendar('business', '13:00', '21:00'));
  expect(await service.itemAvailableNow(store, burger)).toBe(true); // without a basket everything is
  order(store, { timemode: 'asap', products: lines(burger, breakfast) });
  expect(await service.itemAvailableNow(store, burger)).toBe(false); // closed at noon
  expect(await service.itemAvailableNow(store, burger, null, false, true)).toBe(true);
  // This check leaves the store's hours out, so the burger isn't listed although the store opens
  // only at 13:00.
  expect((await service.checkForUnavailableProducts()).map(({ name }) => name)).toEqual(['Breakfast']);
});

it('names only the lines that are really gone', async () => {
  start();
  answerDeletions([2]);
  order(storeWith(7), { products: lines(breakfast, burger) });
  expect(await service.removeItems(service.basket!.products)).toEqual(['Breakfast']);
  expect(service.basket!.products.map(({ name, disabled }) => [name, disabled])).toEqual([['Burger', true]]);
});

it('tells a scheduled time that has passed', () => {
  start();
  const basket = (timemode: string, timewanted: string) =>
    new Basket({ timemode, timewanted, restaurant: storeWith(7) });
  expect(service.validateTimeIsFuture(basket('later', '20250304 11:59'))).toBe(false);
  // A time equal to now still counts as future; only an earlier one has passed.
  expect(service.validateTimeIsFuture(basket('later', '20250304 12:00'))).toBe(true);
  expect(service.validateTimeIsFuture(basket('asap', '20250304 11:59'))).toBe(true);
});

describe('the watch', () => {
  it('removes what can no longer be had, and goes on with the next bag', async () => {
    settingsStore.enableProductAvailibilityChecks = true;
    start();
    answerDeletions();
    let close!: (answer: boolean) => void;
    // The promise stays pending like an open dialog, which keeps the service in its removing
    // state.
    const ask = vi.spyOn(facade, 'ask').mockReturnValue(new Promise((resolve) => (close = resolve)));
    const open = storeWith(7, calendar('business', '11:00', '21:00'));
    order(open, { timemode: 'asap', products: lines(breakfast, burger) });
    // Passes run at 3 and 6 seconds; the second returns at once because the dialog is still open.
    await vi.advanceTimersByTimeAsync(7000);
    expect(ask).toHaveBeenCalledTimes(1);
    expect(service.basket!.products.map(({ name }) => name)).toEqual(['Burger']);

    // Resolving the promise lets the service leave its removing state, without which later passes
    // would do nothing.
    close(true);
    const closed = storeWith(8, calendar('business', '17:00', '21:00'));
    order(closed, { timemode: 'asap', products: lines(breakfast) });
    expect([service.checkStoreIsOpen(closed), service.checkStoreIsOpen(open)]).toEqual([false, true]);
    // Reaches the pass at 9 seconds. The mock hands out the same promise, now resolved, so this
    // dialog closes immediately.
    await vi.advanceTimersByTimeAsync(4000);
    expect(ask).toHaveBeenCalledTimes(2);
    expect(service.basket!.products).toEqual([]);
  });

  it('gives a kiosk back when the guest has left', async () => {
    Object.assign(settingsStore, { enableProductAvailibilityChecks: true, isKiosk: true });
    start();
    order(storeWith(7), { timemode: 'asap', products: lines(burger) });
    // Ten minutes stay below the 30 that an untouched kiosk is given.
    await vi.advanceTimersByTimeAsync(10 * 60_000);
    expect(service.basket).not.toBeNull(); // nobody has touched it yet
    document.dispatchEvent(new Event('click'));
    // Exactly five minutes after the click the limit is reached but not exceeded, so the pass at
    // that moment resets nothing; the next one, 3 seconds later, does.
    await vi.advanceTimersByTimeAsync(5 * 60_000);
    expect(service.basket).not.toBeNull();
    const signOut = vi.spyOn(facade, 'clearAuthentication').mockResolvedValue();
    await vi.advanceTimersByTimeAsync(6000);
    expect(service.basket).toBeNull();
    expect(signOut).toHaveBeenCalled(); // or the next guest would order in the last one's name
  });
});
