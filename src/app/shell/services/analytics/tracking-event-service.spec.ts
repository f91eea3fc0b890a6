/*
 * These tests drive TrackingEventService through the app's real store and read the result from
 * window.dataLayer; the ordering service is a mock. Each one calls start, dispatches events or
 * state, and compares the records or the referral calls. Time is faked, because the services begin
 * their work after delays. Settings, data layer and script tags are shared by the whole page, so
 * they are set up before and cleared after every test.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import { AccountCreatedEvent } from '../../../core/models/events/account-created-event';
import { Basket } from '../../../core/models/basket/basket';
import { CheckoutClickedEvent } from '../../../core/models/events/checkout-clicked-event';
import { CheckoutEvent } from '../../../core/models/events/checkout-event';
import { OrderOrigin } from '../../../core/models/enumerations';
import { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import { StartOrderEvent } from '../../../core/models/events/start-order-event';
import { User } from '../../../core/models/guests/user';
import { settingsStore } from '../../../core/settings/settings-store';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { EventStateSelectors } from '../../../core/state/event-state-selectors';
import { StateDispatcher } from '../../../core/state/state-dispatcher';
import { provideAppStore } from '../../../core/state/store/provide-app-store';
import type { OutgoingEvent } from './analytics-event-builder';
import { AnalyticsProviderBase } from './analytics-provider-base';
import { CustomAnalyticsService } from './custom-analytics-service';
import { TrackingEventService } from './tracking-event-service';

const submitBasketReferralCode = vi.fn();
/**
 * Looked up on each call, since the list is deleted after every test.
 */
const layer = () => (window as unknown as { dataLayer: OutgoingEvent[] }).dataLayer;
/**
 * Records without an event name, such as a bare user_id or the ecommerce reset, drop out here.
 */
const sent = () => layer().flatMap((record) => record.event ?? []);
/**
 * Bound, because a plain call would lose the TestBed it belongs to.
 */
const inject = TestBed.inject.bind(TestBed);

beforeEach(() => {
  // Has to come before any service is created: TrackingEventService sets its timers in the
  // constructor.
  vi.useFakeTimers();
  localStorage.clear();
  // With the automatic start disabled, init runs just when a test calls start, and not once more
  // after 2500 ms.
  Object.assign(settingsStore, {
    tagManagerIds: [],
    disableAnalyticsAutoInit: true,
    loggerLevels: [],
    production: true,
  });
  submitBasketReferralCode.mockReset().mockResolvedValue({});
  TestBed.configureTestingModule({
    providers: [
      provideAppStore(),
      { provide: OloOrderingService, useValue: { submitBasketReferralCode } },
      { provide: TranslateService, useValue: {} },
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  for (const key of Object.keys(settingsStore)) Reflect.deleteProperty(settingsStore, key);
  Reflect.deleteProperty(window, 'dataLayer');
  // A script left behind would make loadTagManager return early in the next test, without loading
  // or recording anything.
  document.querySelectorAll('script[src*="gtm.js"]').forEach((script) => script.remove());
});

/**
 * init isn't awaited at once, because the tag manager's start sits in a 500 ms timer that moves
 * only with the fake clock. Advancing by 600 ms passes it, and stays short of the 2500 ms at which
 * the referral work begins.
 */
async function start(...others: AnalyticsProviderBase[]): Promise<void> {
  const started = inject(TrackingEventService).init([...others, inject(CustomAnalyticsService)]);
  await vi.advanceTimersByTimeAsync(600);
  await started;
}

it('goes on without a provider that fails, at the start or later', async () => {
  class Broken extends AnalyticsProviderBase {
    override readonly channel = 'firebase';
    override initProvider = () => Promise.reject(new Error('no network'));
    override logEvent = () => expect.unreachable('it never started');
  }
  await start(new Broken());
  const failing = {
    genericTrackingEvent: () => {
      throw new Error('an event it does not understand');
    },
  };
  // Put in front of the working provider, so that "tap" arrives only if the loop goes on after the
  // throw. The brackets reach a private field, which TypeScript permits in this form.
  inject(TrackingEventService)['analyticProviders'].unshift(failing as unknown as AnalyticsProviderBase);
  inject(EventStateActions).genericEvent(new GenericTrackingEvent({ event: 'tap' }));
  expect(sent()).toEqual(['tap']);
});

it('counts a purchase once, however many ask for the tag manager', async () => {
  Object.assign(settingsStore, { enableGTMTracking: true, tagManagerIds: ['GTM-1'] });
  // The calls overlap on the same service. The first claims the channels and subscribes to the
  // events; the second finds the channels taken and returns before subscribing, so one checkout
  // gives one purchase.
  await Promise.all([start(), start()]);
  inject(EventStateActions).checkout(new CheckoutEvent({ lastSessionOrder: { orderResponse: { oloid: '7' } } }));
  expect(sent()).toEqual(['gtm.js', 'purchase']);
  expect(document.querySelectorAll('script[src*="gtm.js"]')).toHaveLength(1);
});

it('tells whose events they are, and clears the last e-commerce block', async () => {
  settingsStore.supportsNullificationOfAnalyticsEcom = true;
  await start();
  inject(StateDispatcher).dispatch('AUTHENTICATE', new User({ userguid: 'g1' }));
  const order = new Basket({
    id: 'b1',
    products: [
      { productId: 1, quantity: 1 },
      { productId: 2, quantity: 1 },
    ],
  });
  inject(EventStateActions).startOrder(new StartOrderEvent({ order, origin: OrderOrigin.REORDER }));
  const profile = { emailOptIn: true };
  inject(EventStateActions).accountCreated(new AccountCreatedEvent({ type: 'email', success: true, profile }));

  // Length and order must match exactly, while a record may have more fields than are listed. The
  // reset stands directly before add_to_cart, the record that carries ecommerce, and sign_up gets
  // its user_id from logEvent.
  expect(layer()).toMatchObject([
    { user_id: undefined },
    { user_id: 'g1' },
    { event: 'order_start', basket_origin: 'reorder' },
    { ecommerce: null },
    { event: 'add_to_cart', add_method: 'reorder', ecommerce: { items: [{ item_id: '1' }, { item_id: '2' }] } },
    { event: 'optin_email', optin_location: 'signup' },
    { event: 'sign_up', method: 'email', user_id: 'g1' },
  ]);
});

describe('a referral', () => {
  // Poses as the address the page was opened with. It must be in place before the referral timer
  // fires, as the token is read then.
  const opened = (address: string) =>
    vi.spyOn(performance, 'getEntriesByType').mockReturnValue([{ name: `https://order.example${address}` }] as any);
  const openBasket = () => inject(StateDispatcher).dispatch('SET_BASKET', new Basket({ id: 'b1' }));

  // Set before start, because the service looks at this setting once, in its constructor.
  beforeEach(() => (settingsStore.canTrackRWGToken = true));
  afterEach(() => vi.restoreAllMocks());

  // The first basket makes call one and the click on checkout call two. The finished checkout
  // clears the token, so the next click finds nothing to submit and the count stays at two.
  it('goes into the first basket and again into the one that is checked out, until that is an order', async () => {
    opened('/menu?rwg_token=friend');
    await start();
    await vi.advanceTimersByTimeAsync(2500);
    openBasket();
    expect(submitBasketReferralCode.mock.calls).toEqual([[{ id: 'b1' }, 'friend']]);
    inject(EventStateActions).checkoutClicked(new CheckoutClickedEvent());
    expect(submitBasketReferralCode).toHaveBeenCalledTimes(2);
    inject(EventStateActions).checkout(new CheckoutEvent());
    inject(EventStateActions).checkoutClicked(new CheckoutClickedEvent());
    expect(submitBasketReferralCode).toHaveBeenCalledTimes(2);
  });

  // Number 14 means the referral is refused for good, so the token goes. After any other number,
  // such as 2, it stays and the next click on checkout can try again.
  it.each([
    [14, null],
    [2, 'friend'],
  ])('refused with number %d leaves the token %s', async (num, token) => {
    submitBasketReferralCode.mockRejectedValue({ num });
    opened('/?rwg_token=friend');
    await start();
    await vi.advanceTimersByTimeAsync(2500);
    openBasket();
    // Lets the rejected promise reach its handler before the token is read.
    await vi.advanceTimersByTimeAsync(0);
    expect(inject(EventStateSelectors).snapshot.rwgToken).toBe(token);
  });
});
