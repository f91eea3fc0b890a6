/*
 * Tests how a guest's trip to the restaurant is followed, in two settings. In the browser, `fetch`
 * and the geolocation are replaced, so the tests decide what is found and count how often the
 * position is asked for. On the phone, a fake plugin is put into the service and its events are
 * emitted by hand. Fake timers drive the looks and the reminders, while `reported` and `shown`
 * collect analytics events and notifications for both settings.
 */
import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { NEVER } from 'rxjs';
import { provideTranslateService } from '@ngx-translate/core';
import { ActiveOrder } from '../../core/models/orders/active-order';
import { Restaurant } from '../../core/models/stores/restaurant';
import { Radar } from '../../core/services/vendors/radar-plugin';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { RadarTripService } from './radar-trip-service';

/**
 * Radar may tell of one arrival with two events, which have to count once.
 */
const ARRIVAL = [{ type: 'user.entered_geofence' }, { type: 'user.arrived_at_trip_destination' }];
const ON_THE_WAY = [{ type: 'user.updated_trip' }];
const MINUTE = 60_000;

const reported: any[] = [];
const shown: string[] = [];
const hasArrived = () => TestBed.inject(LocalAppStateSelectors).snapshot.userEnteredGeofence;
const placeOrder = () => {
  // The clock is faked, so this time lies exactly 7.5 minutes back when a test calls it, and the
  // gap grows as the test advances the timers.
  const placed = { timePlaced: Date.now() - 7.5 * MINUTE, storeName: 'Linden Grove', storeId: 1001 };
  localStorage.setItem('dineInOrderPlacedTime', JSON.stringify(placed));
};

class ShownNotification {
  static permission = 'granted';
  static requestPermission = async () => 'granted';
  addEventListener = () => undefined;
  constructor(title: string) {
    if (title) shown.push(title);
  }
}

// Done before any test fakes the timers: loading a module takes real time, which advancing a fake
// clock does not wait for.
beforeAll(async () => {
  const { LocalNotifications } = await import('@capacitor/local-notifications');
  vi.stubGlobal('Notification', ShownNotification);
  await Promise.all([Radar.initialize({ publishableKey: 'key' }), LocalNotifications.getPending()]); // loads their web half
});

beforeEach(() => {
  localStorage.clear();
  // Emptied in place, since the notification class and the event provider hold on to these same
  // arrays.
  reported.length = shown.length = 0;
  Object.assign(settingsStore, { isMobileApp: false, production: true, loggerLevels: [], radarBaseUrl: '/radar' });
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      provideAppStore(),
      provideTranslateService(),
      { provide: EventStateActions, useValue: { genericEvent: (event: object) => reported.push(event) } },
    ],
  });
  // The number of the selected restaurant is also what the tests expect as the geofence of the
  // destination, '1001'. `NEVER` keeps a change of guest from interfering with a trip.
  const snapshot = { selectedLocation: new Restaurant({ id: 1001, extref: '' }) };
  TestBed.overrideProvider(AppStateSelectors, { useValue: { snapshot, guestChanged: NEVER } });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  // The settings are one object shared by all tests, so the phone's setting must not leak into the
  // next one.
  settingsStore.isMobileApp = false;
});
afterAll(() => vi.unstubAllGlobals());

describe('a trip in the browser', () => {
  const sent: { what: string; body: any }[] = [];
  let events: object[];
  let looks: number;
  let isPermitted: boolean;

  beforeEach(() => {
    sent.length = looks = 0;
    events = [];
    isPermitted = true;
    // Reads `events` at the time of the request, so a test can change what Radar finds in the
    // middle of a trip.
    vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
      sent.push({ what: `${method} ${address}`, body: JSON.parse(String(body)) });
      return Response.json({ events });
    });
    const getCurrentPosition = (found: (position: object) => void, refused: (reason: Error) => void) => {
      looks++;
      if (isPermitted) found({ coords: { latitude: 40, longitude: -83, accuracy: 9 } });
      else refused(new Error('denied'));
    };
    // `navigator.geolocation` can't simply be assigned. Being configurable, the property can be
    // defined again before the next test.
    Object.defineProperty(navigator, 'geolocation', { configurable: true, value: { getCurrentPosition } });
  });

  it('asks nobody for their position when the app starts without a trip', async () => {
    // Were a request sent after all, it would bring an arrival and the test would notice.
    events = ARRIVAL;
    await TestBed.inject(RadarTripService).resumeTrip();
    await vi.advanceTimersByTimeAsync(5 * MINUTE);
    expect([looks, sent, hasArrived()]).toEqual([0, [], false]);
  });

  // An event without a geofence counts as an arrival; one with a geofence has to name the selected
  // restaurant, 1001. `found: null` stands for a refused position.
  it.each([
    { result: 'an arrival', found: ARRIVAL, arrived: true },
    { result: 'its own restaurant', found: [{ ...ARRIVAL[0], geofence: { externalId: '1001' } }], arrived: true },
    { result: 'another restaurant', found: [{ ...ARRIVAL[0], geofence: { externalId: '1002' } }], arrived: false },
    { result: 'a guest on the way', found: ON_THE_WAY, arrived: false },
    { result: 'nothing', found: [], arrived: false },
    { result: 'no position', found: null, arrived: false },
  ])('after a reload, goes on with a trip whatever Radar finds: $result', async ({ found, arrived }) => {
    // Started on the plugin and not through the service, which thus first learns of the trip in
    // `resumeTrip`, as after a reload.
    await Radar.startTrip({ options: { tripOptions: { externalId: 'olo/7', destinationGeofenceExternalId: '1001' } } });
    [events, isPermitted] = [found ?? [], !!found];
    const service = TestBed.inject(RadarTripService);
    await service.resumeTrip();
    expect([looks, hasArrived()]).toEqual([1, arrived]);
    await vi.advanceTimersByTimeAsync(MINUTE);
    // One look at once on resuming, then one after 30 and one after 60 seconds.
    expect(looks).toBe(3);
    await service.completeTrip();
    // The slash of 'olo/7' has to be encoded in the path, where it would otherwise split the
    // segment; the body carries it as it is.
    const end = { what: 'PATCH /radar/v1/trips/olo%2F7/update', body: { externalId: 'olo/7', status: 'completed' } };
    expect(sent.filter(({ what }) => what.startsWith('PATCH'))).toEqual([end]);
  });

  it('looks every half minute, also after a failure, until the trip is canceled', async () => {
    const service = TestBed.inject(RadarTripService);
    // `startTrip` has to clear this flag, or the new trip would begin as already arrived.
    TestBed.inject(LocalAppStateActions).setUserEnteredGeofence(true); // of an order canceled at the restaurant
    await service.startTrip('olo-7', 'guid-7');
    placeOrder();
    expect(hasArrived()).toBe(false);
    expect(sent[0].body).toMatchObject({ destinationGeofenceExternalId: '1001', metadata: { oloOrderGuid: 'guid-7' } });
    // The look after 30 seconds is refused. The arrival is set up only afterwards, so the one
    // after 60 seconds must still take place to find it.
    isPermitted = false;
    await vi.advanceTimersByTimeAsync(MINUTE / 2);
    isPermitted = true;
    events = ARRIVAL;
    expect(hasArrived()).toBe(false);
    await vi.advanceTimersByTimeAsync(MINUTE / 2);
    expect(hasArrived()).toBe(true);
    // Placed 7.5 minutes before the start and found one minute after it makes 8.5 minutes,
    // reported as 9.
    expect(reported).toMatchObject([
      {
        event_name: 'accessed_geo_location',
        params: { time_after_order_confirm: 9, store_name: 'Linden Grove', store_id: 1001 },
      },
    ]);
    await service.cancelTrip();
    await vi.advanceTimersByTimeAsync(5 * MINUTE);
    // Still the two looks from before the cancellation; starting a trip, unlike resuming one,
    // doesn't look at once.
    expect(looks).toBe(2);
  });
});

describe('a trip with the phone', () => {
  let emit: (result: object) => void;
  const radar = {
    // Keeps the listener that was registered last, whatever its event is called, so that `emit`
    // reaches the service.
    addListener: async (_: string, listener: typeof emit) => void (emit = listener),
    setForegroundServiceOptions: async () => undefined,
    startTrip: vi.fn(async () => 'trip'),
    startTrackingContinuous: async () => undefined,
    stopTracking: vi.fn(async () => undefined),
    updateTrip: vi.fn(),
    completeTrip: vi.fn(async () => undefined),
  };
  const start = async () => {
    settingsStore.isMobileApp = true;
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
    const service = TestBed.inject(RadarTripService);
    // Has to come before `addListeners`, which would otherwise register with the real plugin and
    // leave `emit` unset.
    Reflect.set(service, 'radar', radar);
    await service.addListeners();
    return service;
  };

  /** Beside an order for pick-up. */
  const followOrder = (dineIn: object = {}) => {
    // The pick-up order is there to show that it causes no reminder: the cases that expect none
    // include it too.
    const orders = [
      new ActiveOrder({ orderId: 'a', deliveryMode: 'pickup', status: 'In Progress' }),
      new ActiveOrder({ orderId: 'b', deliveryMode: 'dinein', status: 'Pending Manual Fire', ...dineIn }),
    ];
    TestBed.inject(LocalAppStateActions).setActiveOrders(new Map(orders.map((order) => [order.orderId!, order])));
  };

  it('takes the events of one arrival for one, with a damaged record of the order too', async () => {
    await start();
    placeOrder();
    emit({ events: ARRIVAL });
    emit({ events: ARRIVAL });
    // After these five seconds, further events count as a new arrival.
    await vi.advanceTimersByTimeAsync(5000);
    expect([hasArrived(), reported.length, shown.length]).toEqual([true, 1, 1]);
    // Not valid JSON. The guest still gets a second notification, but without a readable time
    // nothing more is reported.
    localStorage.setItem('dineInOrderPlacedTime', '{');
    emit({ events: ARRIVAL });
    await vi.advanceTimersByTimeAsync(0);
    expect([reported.length, shown.length]).toEqual([1, 2]);
  });

  it.each([
    ['has not set out', {}, 1],
    ['is on the way', { userIsOnTheWay: true }, 0],
    ['has been served', { status: 'Completed' }, 0],
  ])('after 20 minutes, a guest who %s gets the right number of reminders', async (_case, order, reminders) => {
    const service = await start();
    await service.startTrip('olo-7', 'guid-7');
    followOrder(order);
    // The reminder is due only after the full 20 minutes, so none may show yet; the next second
    // brings it.
    await vi.advanceTimersByTimeAsync(20 * MINUTE);
    expect(shown).toEqual([]);
    await vi.advanceTimersByTimeAsync(1000);
    expect(shown.length).toBe(reminders);
  });

  it('follows nobody after a failed start, and tells the caller', async () => {
    const service = await start();
    await service.startTrip('olo-6', 'guid-6');
    followOrder();
    // Drops the calls made so far, so that the count below belongs to the failed start alone.
    radar.stopTracking.mockClear();
    radar.startTrip.mockRejectedValueOnce(new Error('no'));
    await expect(service.startTrip('olo-7', 'guid-7')).rejects.toThrow('no');
    await vi.advanceTimersByTimeAsync(21 * MINUTE);
    // Tracking is stopped once, and the reminder of the earlier trip doesn't come either, although
    // its order is still open.
    expect([radar.stopTracking.mock.calls.length, shown]).toEqual([1, []]);
  });

  it.each([
    ['Success', 1],
    ['ERROR', 0],
  ])('ends the trip only when Radar accepts the arrival: %s', async (status, ends) => {
    const service = await start();
    // The fake is shared by the tests of this block, so calls from earlier ones would be counted
    // here.
    radar.completeTrip.mockClear();
    radar.updateTrip.mockResolvedValueOnce({ status });
    await service.arriveAndCompleteTrip('olo-7');
    expect(radar.completeTrip).toHaveBeenCalledTimes(ends);
  });
});
