/*
 * Runs the real service on the real store with a faked clock; only the ordering client is
 * replaced, by one that answers from `orders` after 100 ms. Tests act through the service or by
 * dispatched actions, let time pass, and then read the orders back from the state, so a change
 * counts only once the service has written it. Opening the app again stands for a reload: a new
 * service and store start from what `localStorage` holds. A member's order needs its guest signed
 * in before it is added, or the service ignores it.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { ActiveOrder } from '../../core/models/orders/active-order';
import { readActiveOrders } from '../../core/models/orders/active-orders';
import { Order } from '../../core/models/orders/order';
import { settingsStore } from '../../core/settings/settings-store';
import { User } from '../../core/models/guests/user';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { StatusBannerService } from './status-banner-service';

describe('StatusBannerService', () => {
  const MINUTE = 60_000;
  const restaurant = { utcoffset: -5 };
  // The platform's answer by order id; an `HttpErrorResponse` makes the request fail.
  let orders: Record<string, object>;

  // Injects anew at each call, so that it reaches the store of the app opened last.
  const dispatch = (type: string, payload: unknown) => TestBed.inject(StateDispatcher).dispatch(type, payload);
  // The service compares this id with an order's `authId`: "dana" owns what `placed` makes,
  // "robin" owns none of it.
  const signIn = (loyaltyId: string) => dispatch('AUTHENTICATE', new User({ firstname: 'Dana', loyaltyId }));
  // Reads the state and not the service's pending changes, which may be written up to 300 ms
  // later.
  const followed = () => readActiveOrders(TestBed.inject(LocalAppStateSelectors).snapshot.activeOrders);
  const shown = () => [...followed().values()].filter((order) => order.isBannerVisible).map((order) => order.orderId);
  // The async variant lets promises settle between timers; the service starts its interval only
  // after awaiting the platform's answer.
  const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

  /** As after a reload: only the browser's storage is left. */
  function openApp(): StatusBannerService {
    // Destroys the former service, which clears its intervals; otherwise the page before would go
    // on ticking beside the new one.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideAppStore(),
        {
          provide: OloOrderingService,
          useValue: {
            order: (id: string) =>
              new Promise((answer, refuse) =>
                setTimeout(() => {
                  // Looked up when the delay is over, so a test can change the answer between two
                  // requests.
                  const known = orders[id];
                  if (known instanceof HttpErrorResponse) refuse(known);
                  else answer(new Order({ id, restaurant, ...known }));
                }, 100),
              ),
          },
        },
      ],
    });
    return TestBed.inject(StatusBannerService);
  }

  const placed = (orderId: string, deliveryMode = 'pickup', timeMode = 'asap') => {
    // Keeps an answer that the test has set before, such as the ready time of the cake.
    orders[orderId] ??= { deliverymode: deliveryMode, timemode: timeMode, status: 'In Progress' };
    return new ActiveOrder({ orderId, deliveryMode, timeMode, authId: 'dana' });
  };

  beforeEach(() => {
    // Noon at the restaurant's own offset of -5, so a ready time of 14:00 lies two hours ahead.
    vi.useFakeTimers({ now: new Date('2025-03-04T12:00:00-05:00') });
    localStorage.clear();
    orders = {};
  });

  afterEach(() => {
    // Comes before the real timers return, because the service's intervals belong to the faked
    // clock and must be cleared there.
    TestBed.resetTestingModule();
    vi.useRealTimers();
    // The settings live outside the TestBed and would carry over into the next test.
    delete settingsStore.isMobileApp;
  });

  // Without a ready time the end is 480 + 300 seconds after the first look. The checks fall at
  // 12.5 and 13.5 minutes; had the reload at minute 1 begun anew, the order would still be there
  // at the second.
  it('keeps an order for 13 minutes, however often the page is loaded', async () => {
    const service = openApp();
    signIn('dana');
    service.addActiveOrder(placed('burger'));
    await pass(MINUTE);
    expect(shown()).toEqual(['burger']);

    // Planted by hand to show that removing the order also forgets its countdown.
    localStorage.setItem('order-start-time-burger', '1');
    openApp().resumeTimers();
    await pass(11.5 * MINUTE);
    expect(shown()).toEqual(['burger']);
    await pass(MINUTE);
    expect([followed().size, localStorage.getItem('order-start-time-burger')]).toEqual([0, null]);
  });

  // Ready at 14:00, it ends at 14:05 and appears when 30 minutes remain, at 13:35. The checks fall
  // at minutes 94, 96 and 126, just around those moments.
  it('brings an order for later 25 minutes before it is ready', async () => {
    orders['cake'] = { deliverymode: 'pickup', timemode: 'advance', readytime: '20250304 14:00' };
    const service = openApp();
    signIn('dana');
    service.addActiveOrder(placed('cake', 'pickup', 'advance'));
    await pass(94 * MINUTE);
    expect([shown(), followed().size]).toEqual([[], 1]);
    await pass(2 * MINUTE);
    expect(shown()).toEqual(['cake']);
    await pass(30 * MINUTE);
    expect(followed().size).toBe(0);
  });

  it('drops orders that are canceled, and those of guests who have left', async () => {
    const service = openApp();
    signIn('dana');
    orders['withdrawn'] = { status: 'Canceled' };
    for (const id of ['burger', 'shake', 'withdrawn']) service.addActiveOrder(placed(id));
    await pass(MINUTE);
    expect(shown()).toEqual(['burger', 'shake']);
    // Reaches the service through the recent orders alone; the platform's answer for this id still
    // says "In Progress".
    dispatch('RECENT', [new Order({ id: 'shake', status: 'Canceled' })]);
    await pass(MINUTE);
    expect(shown()).toEqual(['burger']);

    // The guest leaves while this request is under way; the answer must not bring the order back.
    service.addActiveOrder(placed('late answer'));
    dispatch('AUTHENTICATE', null);
    signIn('robin');
    await pass(MINUTE);
    expect(followed().size).toBe(0);
  });

  // On the web an order needs a signed-in guest with the same id, so the two without an account
  // are never followed. In the app they outlast both the sign-out and the reload, while the
  // member's burger goes.
  it.each([
    [true, ['cake', 'fries']],
    [false, []],
  ])('phone app (%s): shows each order without an account, whoever signs in or out', async (isMobileApp, expected) => {
    settingsStore.isMobileApp = isMobileApp;
    orders['cake'] = { deliverymode: 'pickup', timemode: 'advance', readytime: '20250305 14:00' };
    const service = openApp();
    for (const order of [placed('cake', 'pickup', 'advance'), placed('fries')]) {
      service.addActiveOrder(new ActiveOrder({ ...order, authId: undefined }));
    }
    signIn('dana');
    service.addActiveOrder(placed('burger'));
    await pass(MINUTE);
    dispatch('AUTHENTICATE', null);
    await pass(MINUTE);
    openApp().resumeTimers();
    await pass(MINUTE);
    expect(shown()).toEqual(expected);
  });

  it('phone app: keeps an order without an account for an hour after its time, or a day while it waits', async () => {
    settingsStore.isMobileApp = true;
    const timeplaced = '20250304 12:00';
    const waiting = { deliverymode: 'dinein', timemode: 'manualfire', status: 'Pending Manual Fire', timeplaced };
    orders['fries'] = { deliverymode: 'drivethru', timemode: 'asap', timeplaced, readytime: '20250304 12:10' };
    orders['lunch'] = orders['dinner'] = waiting;
    const add = (service: StatusBannerService, orderId: string, status = waiting.status) =>
      service.addActiveOrder(new ActiveOrder({ orderId, status }));
    const first = openApp();
    // A 404 is forgiven when the order has just been added, but removes it when the timers are
    // resumed after a reload.
    orders['unknown'] = new HttpErrorResponse({ status: 404 }); // not yet, or no longer
    for (const id of ['fries', 'lunch', 'dinner', 'unknown']) add(first, id);
    await pass(MINUTE);
    expect(shown()).toContain('unknown');
    const second = openApp();
    second.resumeTimers();
    await pass(MINUTE);
    // While it waited, no end was stored in its record, so adding it again makes the service look
    // anew: ready at 12:07 plus 15 minutes is 12:22.
    orders['lunch'] = { ...waiting, status: 'In Progress', readytime: '20250304 12:07' };
    add(second, 'lunch', 'In Progress'); // its guest has come
    const left = [];
    // Counted from 12:02, the looks fall at 12:20, 12:23, 13:09, 13:11, and 11:59 and 12:03 the
    // next day. Between them end the lunch at 12:22, the fries at 13:10, an hour after their ready
    // time, and the dinner 24 hours after it was placed.
    for (const minutes of [18, 3, 46, 2, 22.8 * 60, 4]) {
      await pass(minutes * MINUTE);
      left.push(shown().join());
    }
    expect(left).toEqual(['fries,lunch,dinner', 'fries,dinner', 'fries,dinner', 'dinner', 'dinner', '']);
  });

  it('keeps what the confirmation page writes before its own changes are stored', async () => {
    orders['cake'] = { deliverymode: 'pickup', timemode: 'advance', readytime: '20250304 14:00' };
    const service = openApp();
    signIn('dana');
    service.addActiveOrder(placed('cake', 'pickup', 'advance'));
    await pass(1000);
    const [cake] = followed().values();
    service.displayBanner(cake);
    // Arrives within the 300 ms before the service writes, and its copy of the cake lacks the
    // visible flag. Both survive only because the service lays its changes over the state as it is
    // at the time of writing.
    dispatch('SET_ACTIVE_ORDERS', JSON.stringify({ cake: { ...cake, status: 'In Progress' } }));
    await pass(1000);
    expect(followed().get('cake')).toMatchObject({ status: 'In Progress', isBannerVisible: true });
  });
});
