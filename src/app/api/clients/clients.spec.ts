/*
 * Runs the ordering, store, CMS and geocoding clients against Angular's fake HTTP backend and
 * checks both what they send and what they make of the answers. Settings live in one shared
 * mutable object, so the hooks lay the same overrides over it before each test and restore it
 * afterwards. A test that expects traffic starts a call without awaiting it, picks up the pending
 * request, answers it and then awaits the result. That order matters, because the fake backend
 * answers nothing by itself.
 */
import { type HttpRequest, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { FavoriteOrder } from '../../core/models/orders/favorite-order';
import { LoyaltyReward } from '../../core/models/loyalty/loyalty-reward';
import { Order } from '../../core/models/orders/order';
import { Restaurant } from '../../core/models/stores/restaurant';
import { TimeWanted } from '../../core/models/basket/time-wanted';
import { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { calendarWindow } from './calendar-window';
import { CustomOloOrderingService } from './custom-olo-ordering-service';
import { CustomQuorvaLocationService } from './custom-quorva-location-service';
import { QuorvaCMSService } from './quorva-cms-service';

describe('API clients', () => {
  let ordering: CustomOloOrderingService;
  let http: HttpTestingController;
  // Copied while the suite is being defined, before a hook has run, so it holds the settings
  // without the overrides below.
  const before = { ...settingsStore };

  beforeEach(() => {
    // The baseline that the table rows depart from: with profiles and `olopay` on, a row that
    // needs another route names its own setting.
    Object.assign(settingsStore, {
      apiBaseUrl: '/api',
      supportsAPIv5: true,
      olopay: true,
      apiClientId: 'tarvos',
      loggerLevels: [],
    });
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting(), provideAppStore()] });
    ordering = TestBed.inject(CustomOloOrderingService);
    http = TestBed.inject(HttpTestingController);
  });
  afterEach(() => {
    // `Object.assign` adds and overwrites but removes nothing, so keys that a test introduced
    // would outlive it without this deletion.
    for (const key of Object.keys(settingsStore)) delete settingsStore[key as keyof typeof settingsStore];
    Object.assign(settingsStore, before);
  });

  // A client may do asynchronous work before it sends, so this polls until exactly one request is
  // open. `expectOne` throws on none or several, and takes the matched request off the open list,
  // so the next call finds the following one.
  const next = (): Promise<ReturnType<HttpTestingController['expectOne']>> =>
    vi.waitFor(() => http.expectOne(() => true));
  // Uses the address with its query, so one string in a row covers path and parameters alike.
  const line = ({ method, urlWithParams, body }: HttpRequest<unknown>) => [
    `${method.toUpperCase()} ${urlWithParams}`,
    body,
  ];

  it('sends orders, times, rewards and coupons in the form that each case needs', async () => {
    const guest = new User({ authtoken: 'T' });
    // The membership is derived from the reference, which lets the `applyRewards` row show whose
    // membership was sent: that of A, although B is in the list too.
    const reward = (reference: string) => new LoyaltyReward({ reference, membershipid: `member of ${reference}` });
    // The store's permission makes `submitManulFire` send a choice, and 'dinein' is the mode it
    // falls back on when the call names none.
    const heldOrder = new Order({
      id: 'o',
      deliverymode: 'dinein',
      restaurant: { id: 1, allowhandoffchoiceatmanualfire: true },
    });
    const wallet = { billingmethod: 'digitalwallet' };
    // Each row holds the call, the expected method and address, the expected body and, where
    // needed, settings that apply to that row alone.
    const cases: [() => Promise<unknown>, string, unknown, object?][] = [
      [() => ordering.submitBasket('b', {}), 'POST /api/pci/submit/b', {}],
      [() => ordering.submitBasket('b', wallet), 'POST /api/olo/baskets/b/submit', wallet],
      [() => ordering.submitBasket('b', wallet), 'POST /api/pci/submit/b', wallet, { olopay: false }],
      [
        () => ordering.multiplePayments('b', {}),
        'POST /api/olo/baskets/b/submit/multiplepayments',
        {},
        { disablePciProxyEndpoints: true },
      ],
      [() => ordering.splitPayments('b', {}), 'POST /api/baskets/b/submit/multiplepayments', {}],
      [
        () => ordering.timeWanted('b', new TimeWanted({ year: 2025, ismanualfire: true })),
        'PUT /api/olo/baskets/b/timewanted',
        { ismanualfire: true },
      ],
      [() => ordering.removeCoupon('b'), 'DELETE /api/olo/baskets/b/coupon', {}],
      [
        () =>
          ordering.applyRewards('b', [
            { reward: reward('A'), quantity: 2 },
            { reward: reward('B'), quantity: 1 },
          ]),
        'PUT /api/olo/baskets/b/loyaltyrewards/byref',
        { membershipid: 'member of A', references: ['A', 'A', 'B'] },
      ],
      [
        () => ordering.submitManulFire(heldOrder),
        'POST /api/olo/orders/byid/o/manualfire',
        { handoffmode: 'dinein', customfieldvalues: [] },
      ],
      [() => ordering.submitManulFire('o', 'pickup'), 'POST /api/olo/orders/byid/o/manualfire', {}],
      [() => ordering.getSavedProducts(guest), 'GET /api/olo/users/savedproducts', null],
      [() => ordering.getSavedProducts(guest), 'GET /api/users/T/savedproducts', null, { supportsAPIv5: false }],
      [() => ordering.order('../me?t=5', 'T'), 'GET /api/olo/orders/..%2Fme%3Ft%3D5', null],
      [() => ordering.order('o', 'T'), 'GET /api/orders/o?authToken=T', null, { supportsAPIv5: false }],
      [() => ordering.billingAccounts(new User()), 'GET /api/olo/users/null/billingaccounts', null],
    ];
    // The rows run one after another because `next` accepts any address and fails while two
    // requests are open.
    for (const [call, address, body, settings = {}] of cases) {
      const shipped = { ...settingsStore };
      Object.assign(settingsStore, settings);
      // The empty answer given below lacks the lists that some calls map over, `savedproducts` for
      // one, so they reject. The rejection is swallowed because only the request is under test;
      // left unhandled, it would fail the run.
      call().catch(() => undefined);
      const request = await next();
      expect(line(request.request)).toEqual([address, body]);
      request.flush({});
      // `disablePciProxyEndpoints` is not in the baseline, so restoring the copy might not reset
      // it. It is set to false first, and the copy comes last so that its own value wins if it has
      // one.
      Object.assign(settingsStore, { disablePciProxyEndpoints: false }, shipped);
    }
  });

  it('makes a basket for each call, and none from a favourite without its guest', async () => {
    void ordering.createBasket(1001);
    void ordering.createBasket(1001);
    // Two identical calls must lead to two requests. `match` also takes them off the open list,
    // which the final `verify` relies on.
    expect(http.match('/api/olo/baskets/create')).toHaveLength(2);
    await expect(ordering.createBasketFromOrder(new FavoriteOrder({ id: 5 }))).rejects.toHaveProperty('error');
    // Fails on any open request, which shows that the favourite was refused before anything was
    // sent.
    http.verify();
  });

  it('keeps a text from the page address within its segment, and takes an unknown store for none', async () => {
    const locations = TestBed.inject(CustomQuorvaLocationService);
    const asked: string[] = [];
    // Awaited without answering a request: had '..' led to one, this would hang until the test
    // timed out.
    expect(await locations.location('..')).toBeUndefined();
    for (const slug of ['../../profiles', '123']) {
      const store = locations.location(slug);
      // '123' may be an id or a slug, so after a 404 for the id the slug is tried as well, which
      // makes two requests. The other text makes one.
      for (let requests = slug === '123' ? 2 : 1; requests; requests--) {
        const request = await next();
        asked.push(request.request.url);
        request.flush(null, { status: 404, statusText: 'Not found' });
      }
      expect(await store).toBeUndefined();
    }
    const bySlug = '/api/stores/byslug/';
    // The slashes arrive as %2F, so the whole text stays one path segment.
    expect(asked).toEqual([`${bySlug}..%2F..%2Fprofiles`, '/api/stores/123', `${bySlug}123`]);
    await expect(TestBed.inject(QuorvaCMSService).getCityInfo('/extras/../profiles')).rejects.toThrow('path');
  });

  it('labels a place with the geocoder that answered, and asks the other one when the first fails', async () => {
    const locations = TestBed.inject(CustomQuorvaLocationService);
    const address = {
      number: '12',
      street: 'Juniper Lane',
      city: 'Linden Grove',
      stateCode: 'OH',
      postalCode: '43091',
      formattedAddress: '12 Juniper Lane',
    };
    Object.assign(settingsStore, {
      geocodeProvider: 'mapbox',
      geocodeFallback: 'radar',
      radarBaseUrl: '/radar',
      radarKey: 'key',
    });
    // The last argument asks for the fallback geocoder at once, so Radar is called although the
    // settings name Mapbox first.
    const places = locations.geocodeSearch('12 juniper&country=US,CA', null, true);
    const radar = await next();
    expect(radar.request.urlWithParams).toBe('/radar/v1/search/autocomplete?query=12%20juniper&country=US,CA');
    expect(radar.request.headers.get('Authorization')).toBe('key');
    // Longitude stands first here, and the check below expects the two numbers under their proper
    // names.
    radar.flush({ addresses: [{ ...address, geometry: { coordinates: [-82.9, 40.1] } }] });
    const [place] = await places;
    expect(place.parsedAddress?.isComplete()).toBe(true);
    expect(place).toMatchObject({ provider: 'radar', latitude: 40.1, longitude: -82.9 });

    Object.assign(settingsStore, { geocodeProvider: 'google', geocodeFallback: 'mapbox' });
    const suggestions = locations.placesSearch('a/b&country=US,CA', 'session', 40, -82, false, ['poi', 'address']);
    // Google's failure is what makes `placesSearch` turn to Mapbox.
    (await next()).flush(null, { status: 500, statusText: 'Server error' });
    const mapbox = await next();
    // Mapbox gets its own fixed country list in place of the typed US,CA, and the position 40, -82
    // with its longitude first.
    expect(mapbox.request.urlWithParams).toBe(
      '/api/mapbox/geocoding/v5/mapbox.places/a%2Fb.json?types=poi,address&country=us,pr,vi,gu,mp,ca&proximity=-82,40',
    );
    mapbox.flush({ features: [{ type: 'Feature', place_name: 'A', text: 'A' }] });
    expect((await suggestions)[0].provider).toBe('mapbox');
  });

  it("reads opening hours on the store's clock, from yesterday on, over the end of a month", async () => {
    const schedule = ordering.schedule(new Restaurant({ id: 7, utcoffset: -5 }));
    (await next()).flush({ calendar: [{ type: 'business', ranges: [{ start: '20250301 10:30' }] }] });
    // With an offset of -5 hours, 10:30 at the store is 15:30 in UTC.
    expect((await schedule)[0].ranges?.[0].start?.toJSON()).toBe('2025-03-01T15:30:00.000Z');
    // From 1 March 2025 the window reaches back over the month's end to 28 February and seven days
    // ahead to 8 March.
    expect(calendarWindow(7, new Date(2025, 2, 1, 12)).map(([, value]) => value)).toEqual([
      'calendars',
      '20250228',
      '20250308',
    ]);
  });
});
