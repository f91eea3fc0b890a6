/*
 * Tests the cache of option groups against fake time and hand-driven state streams, then the price
 * and calorie texts of an option. Each test sets up its own providers, with plain objects in place
 * of the real state and currency services.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CustomPdpService } from './custom-pdp-service';
import type { OptionControl } from './form-controls';
import { ModifierCacheService } from './modifier-cache-service';

afterEach(() => vi.useRealTimers());

it('keeps option groups for five minutes, and only for one store, menu and handoff mode', async () => {
  vi.useFakeTimers();
  // These subjects emit at once when the service is created, so that first clearing is over before
  // anything is stored.
  const selectedLocation = new BehaviorSubject<unknown>({ id: 1 });
  const selectedMenu = new BehaviorSubject<unknown>(null);
  const basket = new BehaviorSubject<unknown>({ deliverymode: 'pickup' });
  const selectors = { selectedLocation, selectedMenu, basket };
  TestBed.configureTestingModule({ providers: [{ provide: AppStateSelectors, useValue: selectors }] });
  const cache = TestBed.inject(ModifierCacheService);

  cache.set(7, []);
  vi.advanceTimersByTime(300_000);
  // The same id in a new object must not clear the cache. At exactly 300,000 ms the entry still
  // counts; one more millisecond ends it.
  selectedLocation.next({ id: 1 });
  expect(cache.get(7)).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(cache.get(7)).toBeNull();

  for (const change of [
    () => selectedLocation.next({ id: 2 }),
    () => selectedMenu.next({ id: 2 }),
    () => basket.next({ deliverymode: 'dispatch' }),
  ]) {
    // Filled anew each round, since the change before has emptied it.
    cache.set(7, []);
    change();
    expect(cache.get(7)).toBeNull();
  }

  const fetch = vi.fn(async () => []);
  // The first call lists its request before it returns, so the second shares it and `fetch` runs
  // once.
  await Promise.all([cache.load(7, fetch), cache.load(7, fetch)]);
  expect([fetch.mock.calls.length, cache.get(7)]).toEqual([1, []]);
  const late = cache.load(8, fetch);
  // The store changes while the request is running: its caller still gets the groups, but they are
  // not stored.
  selectedLocation.next({ id: 3 });
  await late;
  expect(cache.get(8)).toBeNull(); // with the prices of the store before

  const failing = Promise.reject(new Error('offline'));
  cache.track(7, failing);
  expect(cache.pending(7)).toBe(failing);
  // Moves no time on, but lets the waiting promise callbacks run, so the failed request is
  // forgotten.
  await vi.advanceTimersByTimeAsync(0);
  expect(cache.pending(7)).toBeNull();
});

// A zero cost or calorie count is left out of the text, and a negative count reads as "removes"
// beside a price but keeps its sign when alone.
it.each([
  [{ cost: 1.5, basecalories: 200 }, '+$1.50, adds 200 cal.', '200 Cal'],
  [{ cost: 0, basecalories: 150 }, 'adds 150 cal.', '150 Cal'],
  [{ cost: 1.5, basecalories: 0 }, '+$1.50', ''],
  [{ cost: 0, basecalories: -40 }, 'removes 40 cal.', '-40 Cal'],
])('says what %j adds', (value, both, calories) => {
  const providers = [{ provide: StoreCurrencyService, useValue: { currencyPrefix: '$' } }];
  TestBed.configureTestingModule({ providers });
  const texts = TestBed.inject(CustomPdpService);
  const option = { value } as OptionControl;
  expect([texts.basicCalorieAndPriceInfo(option), texts.basicCalorieInfo(option)]).toEqual([both, calories]);
});
