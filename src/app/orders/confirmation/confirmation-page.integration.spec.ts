/*
 * Drives the confirmation page's class against a running sandbox server, with its template blanked
 * and the trip service, notifications, map loaders and navigation replaced. A test places an order
 * through the state facades, then calls the page's lifecycle hooks by hand: `open` for a new page,
 * `leave` and `enter` for further visits of the same one. The replacements write what the page
 * does into `asked`, `reported` and `notified`, and alerts take their reply from `answers`, which
 * must be filled before the step that asks. These variables are shared by the tests and set anew
 * before each.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router, convertToParamMap } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import type { AlertContent } from '../../core/models/screens/alert-content';
import { Login } from '../../core/models/guests/login';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { CustomMapBoxService } from '../../location/map/custom-map-box-service';
import { CustomRadarService } from '../../location/map/custom-radar-service';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { OrderNotifications } from '../arrival/order-notifications';
import { RadarTripService } from '../arrival/radar-trip-service';
import { CustomConfirmationPageComponent } from './custom-confirmation-page-component';

const LINDEN_GROVE = 1001;
const POTATOES = { productid: 1_001_032, quantity: 2, choices: [] };

let sandbox: RunningSandbox;
let actions: AppStateActions;
let address: BehaviorSubject<ReturnType<typeof convertToParamMap>>;
/** What the guest presses in the alerts to come. */
let answers: boolean[];
let asked: string[];
let reported: string[];
let notified: string[];

/**
 * A function, so that each call reads the current snapshot from the injector of the running test.
 */
const state = () => TestBed.inject(AppStateSelectors).snapshot;
const signIn = () => actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
/**
 * Changes the address as a link with `?selectedorder=` would, also while the page is open. Without
 * an id the parameter is gone, and the page turns to the order placed last.
 */
const select = (id?: string | null) => address.next(convertToParamMap(id ? { selectedorder: id } : {}));

async function placeOrder(wish: 'asap' | 'later' | 'dinein' = 'asap'): Promise<string> {
  await actions.getLocation(LINDEN_GROVE);
  await actions.addToBasket([POTATOES]);
  if (wish === 'later') {
    // Tomorrow at six in the evening, counted from the basket's own time: on the 3rd at 14:20,
    // adding a day gives the 4th at 14:20, the start of that day 0:00, and the hour 18:00.
    await actions.setTimeWanted(state().basket!.getCurrentTime().add(1, 'day').startOf('day').set('hour', 18));
  } else if (wish === 'dinein') {
    await actions.setDeliveryMode('dinein');
    await actions.setTimeWanted(null, true);
  }
  // The total is read only after the mode and time are set, so that the payment fits the basket as
  // it is sent.
  const payment = { billingmethod: 'creditcardtoken', token: 'pm_ok_visa_1111', amount: state().basket!.total };
  const order = await actions.checkout({ firstname: 'Ida', billingaccounts: [payment] } as any);
  // Leaves nothing of this order in the basket, so that products found there later were put in by
  // the page.
  actions.clearBasket();
  return order.id!;
}

async function open(): Promise<CustomConfirmationPageComponent> {
  const page = TestBed.createComponent(CustomConfirmationPageComponent).componentInstance;
  page.ngOnInit();
  await enter(page);
  return page;
}

/**
 * `registerBusy` covers only the read of the order, and its failure is swallowed because some
 * tests cause one. The menu is loaded last, after the store, so waiting for it means that the
 * store is there too.
 */
async function enter(page: CustomConfirmationPageComponent): Promise<void> {
  page.ionViewWillEnter();
  await page.registerBusy?.catch(() => null);
  await vi.waitFor(() => expect(page.menu && page.orderResponse).toBeTruthy(), 5000);
}

function leave(page: CustomConfirmationPageComponent): void {
  page.ionViewWillLeave();
  page.ionViewDidLeave();
}

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

// The sandbox is started once for all tests, so its orders and faults have to be reset before each
// of them.
beforeEach(async () => {
  await sandbox.reset();
  address = new BehaviorSubject(convertToParamMap({}));
  answers = [];
  asked = [];
  reported = [];
  notified = [];
  // Each name becomes an async function that does nothing. A method that the page calls but that
  // isn't listed would fail as not being a function, so a new call in the page needs its name
  // here.
  const trips = ['recordTripMetadata', 'arriveAndCompleteTrip', 'completeTrip', 'cancelTrip', 'geofenceEntryEvent'];
  const map = { loadRadarResources: async () => null, loadMapboxResources: async () => null };
  TestBed.configureTestingModule({
    providers: [
      facadeProviders,
      provideInterfaceKit(),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { queryParamMap: address } },
      { provide: RadarTripService, useValue: Object.fromEntries(trips.map((name) => [name, async () => undefined])) },
      { provide: OrderNotifications, useValue: { notify: async (text: string) => notified.push(text) } },
      { provide: CustomRadarService, useValue: map },
      { provide: CustomMapBoxService, useValue: map },
    ],
  });
  // Has to stand before the first `TestBed.inject`, since Angular refuses overrides once the test
  // module is instantiated.
  TestBed.overrideComponent(CustomConfirmationPageComponent, { set: { template: '', imports: [] } });
  vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  // Keeps one text per event: the status if it has one, else the text of the link. An event with
  // neither is recorded as 'undefined'.
  vi.spyOn(TestBed.inject(EventStateActions), 'genericEvent').mockImplementation(({ params }) => {
    reported.push(String(params?.['current_status'] ?? params?.['link_text']));
  });
  actions = TestBed.inject(AppStateActions);
  // Replies at once with the next of `answers`, and declines when none is left. With `[true]`, a
  // first alert is accepted and a second one declined.
  vi.spyOn(actions, 'openAlertModal').mockImplementation((alert: AlertContent) => {
    asked.push(alert.title!);
    alert.callback?.(answers.shift() ?? false);
  });
});

// Some tests replace the clock; without this, the tests after them would run on it.
afterEach(() => vi.useRealTimers());

it('shows the order placed last, read afresh on every entry, and nothing that comes after the guest has left', async () => {
  const id = await placeOrder();
  const page = await open();
  expect([page.orderResponse?.id, page.thankYouMessage, reported]).toEqual([id, 'Thanks, Ida!', ['prepping']]);
  leave(page);
  expect(page.orderResponse).toBeNull();

  // Left before the answer can come. That something doesn't happen can't be waited for with
  // `waitFor`, so the late answer gets a fixed 300 ms in which to do harm.
  page.ionViewWillEnter();
  leave(page);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(page.orderResponse).toBeNull();

  await enter(page);
  // Three entries make three reports and three reads: the visit that was broken off counts as
  // well.
  expect(reported).toEqual(['prepping', 'prepping', 'prepping']);
  expect(await sandbox.requests('GET', `/api/olo/orders/${id}`)).toHaveLength(3);
});

it.each([-1, 1])('follows the order by the server, with a clock that is %i hour ahead', async (hours) => {
  // Only `Date` is replaced, so requests and timers go on as usual while the page reads a clock
  // that is 3,600,000 ms off.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + hours * 3_600_000 });
  await placeOrder();
  const page = await open();
  expect(page.stage).toBe('prepping');
  // Twenty minutes pass on the same wrong clock, so its distance from the server's stays one hour.
  vi.setSystemTime(Date.now() + 20 * 60_000);
  page.updateOrderReadyTimer();
  expect(page.stage).toBe('ready');
});

it('confirms the order placed last also when it can not be read', async () => {
  const id = await placeOrder();
  // The read fails, but the page already shows the order from the checkout's answer, and
  // `getPriorOrderResponse` falls back on that.
  await sandbox.fault({ path: `/api/olo/orders/${id}`, status: 500 });
  const page = await open();
  expect([page.orderResponse?.id, page.stage, page.isUnreadable]).toEqual([id, 'prepping', false]);
});

it('says that an order can not be read, and reads it again', async () => {
  const id = await placeOrder();
  await sandbox.fault({ path: `/api/olo/orders/${id}`, status: 503 });
  select(id);
  // `open` can't be used here, since it waits for an order and a menu that this failed read never
  // brings. The fault is spent by then, so `readAgain` succeeds although nothing lifts it.
  const page = TestBed.createComponent(CustomConfirmationPageComponent).componentInstance;
  page.ngOnInit();
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(page.isUnreadable).toBe(true));
  page['readAgain']();
  await vi.waitFor(() => expect(page.orderResponse?.id).toBe(id));
  expect(page.isUnreadable).toBe(false);
});

it('takes a later order to be in preparation shortly before its time, and then to be ready', async () => {
  await signIn();
  const id = await placeOrder('later');
  // Replaced after the order is placed but before the page exists, so that the page's interval is
  // the one the test advances. `setTimeout` stays real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  const page = await open();
  await vi.waitFor(() => expect(page.currentActiveOrder).toBeTruthy());
  expect(page.getOrderStartTime(id)).toBe(page.orderResponse!.readytime!.valueOf());
  reported = [];

  vi.setSystemTime(page.getOrderStartTime(id) - 5 * 60_000);
  vi.advanceTimersByTime(1000);
  expect([page.stage, page.currentActiveOrder!.status]).toEqual(['prepping', 'In Progress']);
  localStorage.removeItem(`order-start-time-${id}`); // as a sign-out in another tab does
  vi.advanceTimersByTime(1000);
  expect(page.stage).toBe('prepping');
  // The clock stood at 5:00 before the start and has moved two seconds, to 4:58 before it. Five
  // more minutes lead to two seconds past it.
  vi.advanceTimersByTime(5 * 60_000);
  expect([page.stage, page.currentActiveOrder!.status]).toEqual(['ready', 'Completed']);
  // Many ticks have run, yet each stage is reported once, when it begins.
  expect(reported).toEqual(['prepping', 'ready']);
});

describe('a dine-in order', () => {
  it('goes to the kitchen once, when its guest has set out and arrives', async () => {
    const id = await placeOrder('dinein');
    const page = await open();
    await page.arrival.handleDineInManualTriggers('OnTheWay');
    leave(page);
    await enter(page);
    expect(page.arrival.isUserOnTheWay).toBe(true);

    // Sets the flag that the trip service sets on an arrival. The guest then presses the button as
    // well, and the two signals together may send the order to the kitchen only once.
    TestBed.inject(LocalAppStateActions).setUserEnteredGeofence(true);
    await page.arrival.handleDineInManualTriggers('IamHere');
    await vi.waitFor(() => expect(page.stage).toBe('prepping'));
    expect(await sandbox.requests('POST', `/api/olo/orders/byid/${id}/manualfire`)).toHaveLength(1);
    await vi.waitFor(() =>
      expect([page.arrival.isUserOnTheWay, page.arrival.userEnteredGeofence]).toEqual([false, false]),
    );
    expect(notified).toEqual(['Im_here_notification']);
  });

  it('remembers that a signed-in guest is on the way', async () => {
    await signIn();
    await placeOrder('dinein');
    const page = await open();
    await vi.waitFor(() => expect(page.currentActiveOrder).toBeTruthy());
    await page.arrival.handleDineInManualTriggers('OnTheWay');
    expect(page.arrival.isUserOnTheWay).toBe(true);
    leave(page);
    await enter(page);
    await new Promise((resolve) => setTimeout(resolve, 400)); // until the banner has written what it follows
    expect([page.arrival.isUserOnTheWay, page.currentActiveOrder!.status]).toEqual([true, 'On The Way']);
  });

  it('is not taken for started when the restaurant has canceled it', async () => {
    const id = await placeOrder('dinein');
    const page = await open();
    // Canceled past the page, which still takes the order to be waiting when it tries to start it.
    await TestBed.inject(OloOrderingService).cancelOrder(id);
    reported = [];
    await page.arrival.triggerManualFireOrder();
    expect([page.isCanceledOrder, reported, notified]).toEqual([true, [], []]);
  });

  it('stays with a guest who has not arrived, or whom the restaurant could not hear', async () => {
    await placeOrder('dinein');
    const page = await open();
    // `answers` is empty, so the guest declines the question whether they are here, and nothing is
    // sent.
    await page.arrival.handleDineInManualTriggers('AlreadyArrived');
    expect(page.stage).toBe('received');

    await sandbox.fault({ path: '/api/olo/orders/byid/*/manualfire', status: 503 });
    answers = [true];
    asked = [];
    await page.arrival.handleDineInManualTriggers('AlreadyArrived');
    // The first title is the question, accepted this time; the second tells of the failed request.
    // No notification may claim an arrival.
    expect([page.stage, notified, asked]).toEqual([
      'received',
      [],
      ['Alert_Action.are_you_here.title', 'Error.basic.title'],
    ]);
  });
});

it('keeps the favourites of two orders apart', async () => {
  await signIn();
  const first = await placeOrder();
  const second = await placeOrder();
  select(first);
  const page = await open();
  answers = [true];
  // The name must be in the state beforehand, because the replaced alert only presses a button and
  // types nothing.
  actions.setFavoriteName('Potatoes');
  await page.handleFavorite(page.orderResponse!);
  expect(page.saved).toBe(true);

  select(second);
  await vi.waitFor(() => expect(page.orderResponse?.id).toBe(second));
  expect(page.saved).toBe(false);

  select(first);
  await vi.waitFor(() => expect(page.saved).toBe(true));
  // The favourite to delete is found by the name kept for this order, 'Potatoes', and not by the
  // name typed last. The test never adds 'Friday Lunch', which the account already has and must
  // keep.
  actions.setFavoriteName('Friday Lunch'); // a favourite of another page
  answers = [true];
  await page.handleFavorite(page.orderResponse!);
  const names = state().favoriteOrders!.map(({ name }) => name);
  expect([page.saved, names.includes('Potatoes'), names.includes('Friday Lunch')]).toEqual([false, false, true]);
});

it('shows a canceled order as such, and tells when it could not be canceled', async () => {
  await signIn();
  await placeOrder('later');
  const page = await open();
  await sandbox.fault({ path: '/api/olo/orders/*/cancel', status: 503 });
  // One reply for two alerts: it accepts the cancellation, and the second alert tells that it
  // failed.
  answers = [true];
  await page.cancelOrder(page.orderResponse!);
  expect([page.isCanceledOrder, asked.length]).toEqual([false, 2]);
  answers = [true];
  await page.cancelOrder(page.orderResponse!);
  expect([page.isCanceledOrder, page.thankYouMessage]).toEqual([true, 'Got it, Dana!']);
});

it('has a guest without an account order the same again', async () => {
  select(await placeOrder());
  const page = await open();
  // Both calls start before either is done, like a double tap. The basket must hold the two
  // portions of the order and not four, and the page may navigate only once.
  await Promise.all([1, 2].map(() => page.checkIfBasket(page.orderResponse!)));
  expect(state().basket?.products.map(({ name, quantity }) => [name, quantity])).toEqual([['Mashed Potatoes', 2]]);
  expect(TestBed.inject(Router).navigateByUrl).toHaveBeenCalledExactlyOnceWith('/order/my-bag');
});
