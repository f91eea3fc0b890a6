/*
 * Checks the response cache through the real request path, with only the HTTP backend and the
 * clock replaced. Requests carry `ui-cache-*` headers, and each test decides when their answers
 * arrive. Whether something was cached shows in whether a request reaches the backend: a matched
 * request means a miss, none means a hit. Time moves only through the `pass` helper, so expiry and
 * late answers can be staged exactly.
 */
import { HttpClient } from '@angular/common/http';
import { HttpTestingController, type TestRequest, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { failureOf } from '../../../testing/failure-of';
import type { Basket } from '../../core/models/basket/basket';
import { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { SessionStateActions } from '../../core/state/session-state-actions';
import { OloOrderingService } from '../clients/olo-ordering-service';
import { QuorvaLocationService } from '../clients/quorva-location-service';
import { ApiHelper } from '../request/api-helper';

const API = 'https://example.test/api';
/**
 * One key shared by reads and changes of the bag, so that the answer to a change can replace the
 * kept read.
 */
const BASKET = { 'ui-cache-key': 'basket', 'ui-cache-ttl': '600' };

describe('ResponseCacheService', () => {
  let http: HttpTestingController;

  beforeEach(() => {
    // Installed before the services are created, so that they never see the real clock.
    vi.useFakeTimers({ now: new Date('2026-03-04T12:00:00Z') });
    localStorage.clear();
    // The store is one object shared by all importers, so it is emptied in place; settings of an
    // earlier test would otherwise leak in.
    for (const key of Object.keys(settingsStore)) delete settingsStore[key as keyof typeof settingsStore];
    Object.assign(settingsStore, { apiBaseUrl: API, supportsAPIv5: true });
    TestBed.configureTestingModule({ providers: [...facadeProviders, provideHttpClientTesting()] });
    http = TestBed.inject(HttpTestingController);
  });
  afterEach(() => vi.useRealTimers());

  // Even zero seconds is useful: the asynchronous advance lets pending promises and due timers
  // run.
  const pass = (seconds = 0) => vi.advanceTimersByTimeAsync(seconds * 1000);

  /** Sends a request past the sharing of the request core; `answer` is heard when there is one. */
  function send(method: string, path: string, headers: Record<string, string> = {}): { answer?: any } {
    const heard: { answer?: any } = {};
    const { headers: set, ...options } = { method, url: API + path, headers: Object.entries(headers) };
    const request = { ...options, headers: TestBed.inject(ApiHelper).createHeaders(set), observe: 'response' as const };
    TestBed.inject(ApiHelper)
      .quorvaRequest(request)
      .subscribe((answer) => (heard.answer = answer));
    return heard;
  }

  async function waiting(path: string): Promise<TestRequest[]> {
    await pass();
    // `match` also removes what it finds from the open requests. A test can thus hold back one
    // request and later match a newer one to the same path.
    return http.match((request) => request.urlWithParams.endsWith(path));
  }

  async function answer(path: string, body: object): Promise<void> {
    const [request, ...others] = await waiting(path);
    // Insists on one request: a duplicate fails here, and a cache hit fails at the flush because
    // `request` is undefined.
    expect(others).toHaveLength(0);
    request.flush(body);
    await pass();
  }

  it('serves a read again for as long as it allows, without a copy', async () => {
    const first = send('get', '/stores', { 'ui-cache-ttl': '300' });
    await answer('/stores', [{ id: 1 }]);
    await pass(299);
    const second = send('get', '/stores', { 'ui-cache-ttl': '300' });
    await pass();
    // `toBe` compares identity, so a copy with equal content would fail.
    expect(second.answer).toBe(first.answer);

    // Brings the age to 299 + 4 = 303 seconds, past the 300 allowed, so the third read has to go
    // out.
    await pass(4);
    const third = send('get', '/stores', { 'ui-cache-ttl': '300' });
    await answer('/stores', [{ id: 2 }]);
    expect(third.answer).toEqual([{ id: 2 }]);
  });

  it('drops what a request wants dropped', async () => {
    // Each case pairs the headers of a change with the reads that must go out again. "0" drops
    // nothing, a list drops the named keys despite the space after its comma, and "1" drops
    // everything.
    const cases: [Record<string, string>, string[]][] = [
      [{ 'ui-cache-clear': '0' }, []],
      [{ 'ui-cache-clear': 'order-7, recent' }, ['/orders/7', '/recent']],
      [{ 'ui-update-cache': '1', 'ui-cache-key': 'order-8' }, ['/orders/8']],
      [{ 'ui-cache-clear': '1' }, ['/orders/7', '/orders/8', '/recent']],
    ];
    const reads = { '/orders/7': 'order-7', '/orders/8': 'order-8', '/recent': 'recent' };
    // Returns the paths that missed the cache and fills them again, so each case starts with all
    // three kept. Five rounds of 4 seconds make 20, far below the lifetime of 300, so expiry
    // cannot explain a miss.
    const readAll = async () => {
      await pass(4);
      for (const [path, key] of Object.entries(reads))
        send('get', path, { 'ui-cache-ttl': '300', 'ui-cache-key': key });
      await pass();
      const asked = http.match((request) => request.method === 'GET');
      for (const request of asked) request.flush({});
      await pass();
      return asked.map(({ request }) => request.url.slice(API.length));
    };
    await readAll();
    for (const [headers, dropped] of cases) {
      send('post', '/change', headers);
      await answer('/change', {});
      expect(await readAll()).toEqual(dropped);
    }
  });

  it('does not put an old bag back when a read comes late', async () => {
    const read = send('get', '/baskets/1', BASKET);
    const [slow] = await waiting('/baskets/1');
    send('post', '/baskets/1/products', { ...BASKET, 'ui-update-cache': '1' });
    await answer('/products', { products: ['burger'] });
    // The read was sent before the change but is answered after it. Its empty bag must not replace
    // the burger, and its caller receives the newer bag as well.
    slow.flush({ products: [] });
    await pass();
    expect(read.answer).toEqual({ products: ['burger'] });

    // With `ui-update-cache` a read goes to the server even though a bag is kept under its key.
    const next = send('get', '/baskets/1', { ...BASKET, 'ui-update-cache': '1' });
    await answer('/baskets/1', { products: ['burger', 'fries'] });
    expect(next.answer).toEqual({ products: ['burger', 'fries'] });
  });

  it('keeps the rewards of two stores apart and sends every change', async () => {
    const ordering = TestBed.inject(OloOrderingService);
    // Store 1 comes twice with store 2 between. Each round needs a request of its own, as `answer`
    // fails without one.
    for (const store of [1, 2, 1]) {
      const rewards = ordering.qualifyingRewards(new User({}), store);
      await answer(`vendorid=${store}`, { rewards: [{ label: `Reward of ${store}` }] });
      expect((await rewards)[0].label).toBe(`Reward of ${store}`);
      await pass(4);
    }
    // Both codes go to the same address; the second must still be sent and not be taken for a
    // repeat.
    for (const token of ['first', 'second']) {
      void ordering.submitBasketReferralCode('b1', token);
      await answer('/baskets/b1/referrals', {});
    }
  });

  it('neither keeps nor mixes up what was asked for another guest', async () => {
    const session = TestBed.inject(SessionStateActions);
    session.setUser(new User({ userId: 'Ada' }));
    const headers = { 'ui-cache-ttl': '300', 'ui-cache-key': 'recent' };
    send('get', '/cards', headers);
    await answer('/cards', ['ada']);
    const adas = send('get', '/recent', headers);
    // Taken out of the open requests but left unanswered, so Ada's reads are still under way when
    // the guest changes.
    const [slow] = await waiting('/recent');
    send('get', '/points', { 'ui-cache-ttl': '300' });
    const [late] = await waiting('/points');
    session.setUser(new User({ userId: 'Ben' }));
    const bens = send('get', '/recent', headers);
    await answer('/recent', ['ben']);
    // Ada's answer arrives after Ben's under the same key. She still gets her own, but the later
    // read must find Ben's.
    slow.flush(['ada']);
    await pass(4);
    const again = send('get', '/recent', headers);
    await pass();
    expect([adas.answer, bens.answer, again.answer]).toEqual([['ada'], ['ben'], ['ben']]);
    send('get', '/cards', headers);
    // Ada's cards were kept for 300 seconds, so a new request shows that the change of guest
    // dropped them.
    expect(await waiting('/cards')).toHaveLength(1);

    // Nothing of Ben's competes for this key; the late answer must go unkept merely because it was
    // asked for Ada.
    late.flush({ points: 120 });
    await pass(4);
    send('get', '/points', { 'ui-cache-ttl': '300' });
    expect(await waiting('/points')).toHaveLength(1);
  });

  it('completes a basket with its store, menu and offers, which are read once', async () => {
    const ordering = TestBed.inject(OloOrderingService);
    const burger = { id: 11, chainproductid: 1, name: 'Burger' };
    const fries = { id: 12, chainproductid: 2, name: 'Fries' };
    const line = { id: 5, productId: 11, quantity: 1 };
    // Product 11 is looked up in the menu below and gives the line its "Burger". Of the cross-sell
    // ids, 2 matches the fries, while 99 is not on the menu and is left out.
    const quorva = { cross_sell: [{ chainproductid: 2 }, { chainproductid: 99 }] };
    const body = { id: 'b1', vendorid: 7, products: [line], quorva };

    const added = ordering.addToBasket('b1', []);
    await answer('/products/batch', { basket: body, errors: ['Sold out'] });
    // The store and then the menu are requested one after the other, so each has to be answered
    // before the next can be matched.
    const [store] = http.match((request) => request.url.includes('/stores/'));
    store.flush({ id: 7, name: 'Harbor Street' });
    await pass();
    const [menu] = http.match((request) => request.url.endsWith('/restaurants/7/menu'));
    menu.flush({ categories: [{ id: 1, name: 'Mains', products: [burger, fries] }] });
    const basket: Basket = await added;
    expect(basket).toMatchObject({ restaurant: { name: 'Harbor Street' }, errors: ['Sold out'] });
    expect(basket.products[0].categoryProduct?.name).toBe('Burger');
    expect(basket.crosssell.map(({ name }) => name)).toEqual(['Fries']);

    await pass(5);
    const tipped = ordering.applyTip('b1', 2);
    await answer('/baskets/b1/tip', body);
    // Only the tip was answered this time. A second read of the store or menu would leave the
    // promise pending; the identity check shows that the kept store is reused.
    expect((await tipped).restaurant).toBe(await TestBed.inject(QuorvaLocationService).location(7));
  });

  it('does not send a change again when the store of its basket cannot be read', async () => {
    const added = failureOf(TestBed.inject(OloOrderingService).addToBasket('b1', []));
    await answer('/products/batch', { basket: { id: 'b1', vendorid: 7 } });
    const [store] = http.match((request) => request.url.includes('/stores/'));
    store.flush(null, { status: 503, statusText: 'Out of order' });
    expect(await added).toMatchObject({ status: 503 });
    // Every address ends with the empty string, so this matches any open request and proves that
    // the change was not repeated.
    expect(await waiting('')).toHaveLength(0);
  });

  it('gives the plain body to who asks for it, kept or not', async () => {
    const headers = TestBed.inject(ApiHelper).createHeaders([
      ['ui-cache-ttl', '300'],
      ['ui-transformer', 'menu'],
    ]);
    const read = () => firstValueFrom(TestBed.inject(HttpClient).get(`${API}/menu`, { headers }));
    const first = read();
    await answer('/menu', { id: 1 });
    // The second read has no answer prepared, so it can only complete from the cache. Both yield
    // the bare body, although the headers name a transformer.
    expect([await first, await read()]).toEqual([{ id: 1 }, { id: 1 }]);
  });
});
