/**
 * How long one change of the shared state holds the thread: 40 listeners, a store with its menu, a filled basket, a guest
 * and an order just placed. Run by hand: node --import tsx bench/state.ts
 *
 * A phone is about six times slower than a desk computer, and its thread must not stand still for more than 16 ms.
 */
import '@angular/compiler';
import { createEnvironmentInjector, type EnvironmentInjector, Injector } from '@angular/core';
import type { Observable } from 'rxjs';

/**
 * Stands in for the browser's storage, which Node may not offer. It has to be in place before the
 * application's modules load.
 */
const storage = new Map<string, string>();
/**
 * Counts calls of setItem over the whole run, and is what the check for needless writing relies
 * on.
 */
let written = 0;
Object.assign(globalThis, {
  localStorage: {
    // A missing key gives null, as in a browser, and not the undefined of a Map.
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, text: string) => (written++, storage.set(key, text)),
    removeItem: (key: string) => storage.delete(key),
  },
});

/**
 * These are awaited imports because static ones would run before the storage above exists, and a
 * module may look for it while it loads.
 */
const { settingsStore } = await import('../src/app/core/settings/settings-store');
const { Basket } = await import('../src/app/core/models/basket/basket');
const { LastSessionOrder } = await import('../src/app/core/models/orders/last-session-order');
const { Menu } = await import('../src/app/core/models/menu/menu');
const { Order } = await import('../src/app/core/models/orders/order');
const { Restaurant } = await import('../src/app/core/models/stores/restaurant');
const { User } = await import('../src/app/core/models/guests/user');
const { AppStateSelectors } = await import('../src/app/core/state/app-state-selectors');
const { StateDispatcher } = await import('../src/app/core/state/state-dispatcher');
const { provideAppStore } = await import('../src/app/core/state/store/provide-app-store');
Object.assign(settingsStore, { supportsAPIv5: true, loyaltyProvider: 'PUNCHH' });

const list = <T>(length: number, entry: (index: number) => T): T[] =>
  Array.from({ length }, (_, index) => entry(index));
/**
 * Pads the days of the calendars: day 4 of a list becomes "05" once one is added, which makes
 * 20240105.
 */
const two = (value: number) => String(value).padStart(2, '0');

const product = (id: number) => ({
  id,
  chainproductid: id,
  name: `Burger ${id}`,
  description: 'With cheese',
  cost: 8.99,
  images: [],
  metadata: [],
});
/**
 * Takes a multiple of ten: 100 products make ten categories. Ids run on across them, so the fifth
 * product of category 3 is 34.
 */
const menuOf = (products: number) =>
  new Menu({
    id: 1001,
    store_id: 1001,
    categories: list(products / 10, (index) => ({
      id: index,
      name: `Category ${index}`,
      products: list(10, (n) => product(index * 10 + n)),
    })),
  });

/** Opening hours of five kinds for four weeks, as the catering site asks for them. */
const store = (menu: unknown) =>
  new Restaurant({
    id: 1001,
    name: 'Harbor Street',
    utcoffset: -5,
    isavailable: true,
    calendars: list(5, (type) => ({
      id: type,
      type: ['business', 'delivery', 'dispatch', 'curbsidepickup', 'carryout'][type],
      ranges: list(28, (day) => ({
        id: type * 100 + day,
        weekday: 'Mon',
        start: `202401${two(day + 1)} 10:00`,
        end: `202401${two(day + 1)} 22:00`,
      })),
    })),
    menu,
  });

/**
 * The basket carries the whole store, and with it the menu, so its size grows with the number of
 * products.
 */
const basketAt = (restaurant: unknown) =>
  new Basket({
    id: 'b-1',
    vendorid: 1001,
    restaurant,
    subtotal: 89.9,
    total: 97.3,
    timewanted: '20240115 13:30',
    products: list(10, (id) => ({
      id,
      productId: id,
      quantity: 1,
      name: `Burger ${id}`,
      choices: list(8, (choice) => ({ choiceid: choice, name: `Option ${choice}` })),
    })),
    customfields: list(4, (id) => ({ id, label: `Field ${id}`, value: '' })),
  });

/**
 * Sorts the list it is given in place, which is harmless for the fresh lists passed here. Of 2000
 * times it takes the one at index 1000.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)];
/**
 * Measures only what runs before `work` returns; anything put off to a later task is not in the
 * figure.
 */
const timed = (work: () => void) => {
  const start = performance.now();
  work();
  return performance.now() - start;
};

for (const products of [100, 400]) {
  // Without this, the store for 400 products could start from the state kept for 100.
  storage.clear();
  // Builds the state's services without an application around them. Each size gets its own
  // injector, so listeners and state aren't carried over.
  const injector: EnvironmentInjector = createEnvironmentInjector(
    [provideAppStore(), StateDispatcher, AppStateSelectors],
    Injector.NULL as EnvironmentInjector,
  );
  const dispatcher = injector.get(StateDispatcher);
  const selectors = injector.get(AppStateSelectors);
  // Picks the selectors' own fields that can be subscribed to, whatever their names; a new stream
  // is found without a change here.
  const streams = Object.values(selectors).filter(
    (value): value is Observable<unknown> => typeof value?.subscribe === 'function',
  );
  let heard = 0;
  for (const stream of streams.slice(0, 40)) stream.subscribe(() => heard++);

  const restaurant = store(menuOf(products));
  const basket = basketAt(restaurant);
  dispatcher.dispatch('SET_MENU', restaurant.menu);
  dispatcher.dispatch('SET_LOCATION', restaurant);
  dispatcher.dispatch(
    'AUTHENTICATE',
    new User({
      profiles: { olo: { userId: 'g-1' }, punchh: { userId: 'p-1', firstName: 'Ada', email: 'ada@example.test' } },
    }),
  );
  dispatcher.dispatch(
    'SET_LAST_SESSION_ORDER',
    new LastSessionOrder({ basket, orderResponse: new Order({ id: 'o-1', restaurant, products: basket.products }) }),
  );
  dispatcher.dispatch('SET_BASKET', basket);

  // The count is read before the dispatch, as a list is evaluated from left to right. Building the
  // new Basket lies within the timed work, so the first time includes it.
  const [writes, first] = [written, timed(() => dispatcher.dispatch('SET_BASKET', new Basket(basket)))];
  const other = median(list(2000, () => timed(() => dispatcher.dispatch('SET_CURRENT', {}))));
  // One write is expected, from SET_BASKET. If `written` stood at 6 before it, it must be 7 after
  // the 2000 further actions; otherwise their median would not be that of an action without
  // writing.
  if (written !== writes + 1) throw new Error('An action that changes nothing kept was written');
  // `heard` grows as the listeners are called, so the address differs from the one before and
  // there is something new to write.
  const kept = median(list(500, () => timed(() => dispatcher.dispatch('SET_REDIRECT', `/menu/${heard}`))));
  const text = storage.get('reduxStore') ?? '';
  console.log(
    `menu of ${products} products: an action that changes nothing kept ${other.toFixed(3)} ms, one that is written ${kept.toFixed(2)} ms ` +
      `(the first time ${first.toFixed(1)} ms), stored text ${Math.round(text.length / 1000)} kB`,
  );
  // Ends this size's services before the next round builds its own.
  injector.destroy();
}
