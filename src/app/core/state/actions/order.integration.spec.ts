/*
 * Runs the action facade against a running sandbox server and follows whole guest journeys:
 * finding a store, filling and moving a bag, paying, coming back, using rewards. Each test starts
 * from a reset server and a newly opened app; opening the app again within a test plays a reload.
 * Faults planted in the sandbox delay, refuse or drop chosen requests, and the checks then compare
 * the state with what the server has on record. Server and app handles are shared variables, so
 * the tests depend on running one after another.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { openApp } from '../../../../testing/facade-providers';
import { failureOf } from '../../../../testing/failure-of';
import { RunningSandbox } from '../../../../testing/running-sandbox';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import type { Basket } from '../../models/basket/basket';
import { CustomFieldValue } from '../../models/basket/custom-field-value';
import { DeliveryAddress } from '../../models/places/delivery-address';
import { Login } from '../../models/guests/login';
import { findProductByProperty } from '../../models/menu/menu-search';
import { settingsStore } from '../../settings/settings-store';
import { failureKind, failureMessage } from '../../util/failures';
import type { AppStateSelectors } from '../app-state-selectors';
import { StateDispatcher } from '../state-dispatcher';
import type { AppStateActions } from './app-state-actions';
import { noteSentPayment } from './basket/sent-payment';

const LINDEN_GROVE = 1001;
const HARBOR_STREET = 1002;
const CEDAR_HEIGHTS = 1008;
const MASHED_POTATOES = 32;
const GREEN_BEANS = 33;
const BOTTLED_WATER = 39;
const CUTLERY = 44;

const HOME = new DeliveryAddress({
  id: 12,
  streetaddress: '12 Juniper Lane',
  city: 'Linden Grove',
  state: 'OH',
  zipcode: '43091',
});

/**
 * The server is started once for the file, while `actions` and `selectors` are replaced for each
 * test and at each simulated reload.
 */
let sandbox: RunningSandbox;
let actions: AppStateActions;
let selectors: AppStateSelectors;

/**
 * A function, so that each use reads the present snapshot; one kept in a constant would go stale
 * after the next action.
 */
const state = () => selectors.snapshot;
/**
 * Product ids carry their store: number 32 at store 1001 is 1001 * 1000 + 32 = 1001032.
 */
const productId = (store: number, number: number) => store * 1000 + number;
const names = (basket = state().basket) => basket?.products.map((line) => line.name);

/** The totals and lines that the guest sees are the ones that the server will charge. */
async function expectSameAsServer(): Promise<void> {
  const basket = state().basket!;
  const held = await sandbox.record('basket', basket.id!);
  // Picks the same few fields from both sides, because the app's basket and the server's record
  // are different types and would not match as wholes.
  const facts = ({ vendorid, deliverymode, subtotal, discount, tip, total, products }: Basket | typeof held) => {
    const lines = products.map(({ id, name, quantity }) => ({ id, name, quantity }));
    return { vendorid, deliverymode, subtotal, discount, tip, total, lines };
  };
  expect(facts(basket)).toEqual(facts(held));
}

/**
 * Bag, store and menu are checked together, since a move that stops halfway would leave one of
 * them at another store.
 */
function expectAtStore(id: number): void {
  const { basket, selectedLocation, selectedMenu } = state();
  expect([basket?.vendorid, selectedLocation?.id, selectedMenu?.id]).toEqual([id, id, id]);
}

/**
 * Selects the store first, which also begins a basket there, then adds two of each product. Tests
 * that expect a quantity of 2 rely on this.
 */
async function fillBag(store = LINDEN_GROVE, products = [MASHED_POTATOES, GREEN_BEANS]): Promise<void> {
  await actions.getLocation(store);
  await actions.addToBasket(
    products.map((number) => ({ productid: productId(store, number), quantity: 2, choices: [] })),
  );
}

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

// The reset comes before the app opens, so the app cannot pick up server records of the test
// before.
beforeEach(async () => {
  await sandbox.reset();
  ({ actions, selectors } = openApp());
});

it('orders a meal, from finding the store to the placed order', async () => {
  await actions.getLocations(40.061, -82.935);
  const store = state().searchLocations![0];
  expect(store.name).toBe('Linden Grove');

  await actions.getLocation(store.id!);
  const potatoes = findProductByProperty('name', 'Mashed Potatoes', state().selectedMenu)!;
  await actions.addToBasket([{ productid: potatoes.id, quantity: 3, choices: [] }]);
  await actions.makeDispatch(HOME);
  // Counts from the basket's own clock rather than the test machine's: tomorrow at 18:00.
  const wanted = state().basket!.getCurrentTime().add(1, 'day').startOf('day').set('hour', 18);
  await actions.setTimeWanted(wanted);
  await actions.applyTip(1, 2.5, false);
  await actions.applyCoupon('save2');
  await actions.validateBasket();

  const basket = state().basket!;
  expect(basket.timewanted?.valueOf()).toBe(wanted.valueOf());
  // Three portions make 8.97, so one costs 2.99; the coupon takes off 2 although it was typed in
  // lower case.
  expect(basket).toMatchObject({ tip: 2.5, discount: 2, subtotal: 8.97, deliverymode: 'dispatch' });
  await expectSameAsServer();

  const card = {
    billingmethod: 'creditcardtoken',
    billingschemeid: 11,
    token: 'pm_ok_visa_1111',
    cardtype: 'visa',
    cardlastfour: '1111',
  };
  const submission = { firstname: 'Ida', billingaccounts: [{ ...card, amount: basket.total, tipportion: 2.5 }] } as any;
  // Two submissions at once stand for a double tap. Both must resolve with the very same order
  // object, which `toBe` checks by identity.
  const [order, again] = await Promise.all([actions.checkout(submission), actions.checkout(submission)]);
  expect(again).toBe(order);
  expect(await sandbox.record('order', order.id!)).toMatchObject({ total: basket.total, status: 'Scheduled' });

  const last = state().lastSessionOrder!;
  expect(last.orderResponse?.id).toBe(order.id);
  // The bag that was ordered stays readable through the last order, as do the tip and the last
  // four digits of the card, while the token must not reach the browser's storage.
  expect(last.basket?.products[0].name).toBe('Mashed Potatoes');
  expect(last.paymentData?.billingaccounts[0]).toMatchObject({ tipportion: 2.5, cardlastfour: '1111' });
  expect(JSON.stringify(localStorage)).not.toContain('pm_ok_visa');
});

it('keeps the numbers of a gift card out of the browser', async () => {
  await fillBag();
  const fields = [
    { name: 'number', value: '6006111122220100' },
    { name: 'pin', value: '1234' },
  ];
  const amount = state().basket!.total;
  const account = { billingmethod: 'storedvalue', billingschemeid: 12, billingfields: fields, amount, tipportion: 1.5 };
  await actions.checkout({ firstname: 'Ida', billingaccounts: [account] } as any);
  // Looks in both places where payment data could remain, the storage and the last order in the
  // state.
  const kept = JSON.stringify([localStorage, state().lastSessionOrder?.paymentData]);
  // Stored values are JSON inside JSON, so a kept pin would read `\"1234\"`. The pattern therefore
  // allows backslashes before the closing quote, and the quotes keep a longer number that contains
  // 1234 from matching.
  expect(kept).not.toMatch(/6006111122220100|"1234\\*"/);
  // After the reload the name and the tip portion must still be there: leaving out the secret
  // fields may not cost the rest of the order.
  ({ actions, selectors } = openApp());
  expect(state().lastSessionOrder?.paymentData).toMatchObject({
    firstname: 'Ida',
    billingaccounts: [{ tipportion: 1.5 }],
  });
});

it('keeps the bag when a card is declined', async () => {
  await fillBag();
  const card = { billingmethod: 'creditcardtoken', token: 'pm_declined_visa_0002', amount: state().basket!.total };
  expect(failureMessage(await failureOf(actions.checkout({ billingaccounts: [card] } as any)))).toContain('declined');
  expect(names()).toEqual(['Mashed Potatoes', 'Green Beans']);
});

it('sends no payment for another total than the guest has agreed to', async () => {
  await fillBag();
  const submit = vi.fn(); // a wallet's: it names no amount
  // The last argument is the total that the guest agreed to. One less than the real total has to
  // stop the checkout before `submit` is called, which the empty list of calls proves.
  const refused = await failureOf(actions.checkout({ token: 'pm_wallet' }, submit, state().basket!.total! - 1));
  expect([failureMessage(refused), submit.mock.calls]).toEqual(['Error.wallet.amount_changed', []]);
});

describe('a bag that the server did not answer for', () => {
  // A 503 and a dropped connection say nothing about the bag itself, so its id must survive them,
  // and `getBasket` resolves here instead of rejecting.
  it.each([{ status: 503 }, { drop: true }])('stays when it could not be read: %o', async (trouble) => {
    await fillBag();
    const id = state().basket!.id;
    // A fault without `times` meets one request, so the second read below gets a real answer and
    // must bring the lines back.
    await sandbox.fault({ method: 'GET', path: '/api/olo/baskets/*', ...trouble });
    await actions.getBasket(true);
    expect(state().basket?.id).toBe(id);
    await actions.getBasket(true);
    expect(names()).toEqual(['Mashed Potatoes', 'Green Beans']);
  });

  it('goes when the server says that it was ordered, and the guest is told', async () => {
    await fillBag();
    await sandbox.fault({
      method: 'GET',
      path: '/api/olo/baskets/*',
      num: 209,
      message: 'This order has already been placed.',
    });
    await actions.getBasket(true);
    expect(state().basket).toBeNull();
    expect(state().alertContent).toMatchObject({
      title: 'Alert',
      description: ['This order has already been placed.'],
      button: 'Continue',
    });
  });

  // The first column completes the test's title and, when it is not empty, also switches on the
  // noted payment; the second is the alert text expected, undefined for none.
  it.each([
    ['', ['Error.bag_gone']],
    [', without a word about one that was paid for', undefined],
  ])('goes when the server refuses it for whatever reason, and the next dish begins another%s', async (paid, told) => {
    await fillBag();
    // The next call of `Date.now()` gets a time 3 * 3,600,000 ms, that is three hours, in the
    // past. `restoreAllMocks` below takes the value away again if nothing has used it.
    vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() - 3 * 3_600_000);
    if (paid) noteSentPayment(state().basket!);
    vi.restoreAllMocks();
    ({ actions, selectors } = openApp()); // the guest comes back days later
    // Unlike a 503, a 400 is the server's own refusal of this bag, so the app has to give it up.
    await sandbox.fault({ method: 'GET', path: '/api/olo/baskets/*', status: 400, num: 60 });
    await actions.addToBasket([{ productid: productId(LINDEN_GROVE, MASHED_POTATOES), choices: [] }]);
    // Only the new dish may be listed; green beans here would mean that the old bag was still in
    // use.
    expect(names()).toEqual(['Mashed Potatoes']);
    expect(state().alertContent?.description).toEqual(told);
  });
});

describe('moving the bag', () => {
  it.each([{ status: 500 }, { status: 503 }, { drop: true }])(
    'leaves bag, menu and store alone when it fails: %o',
    async (trouble) => {
      await fillBag();
      // Gives the bag a delivery address, so that the checks below can show that a failed move
      // does not lose it.
      await actions.makeDispatch(HOME);
      // With `false` the store is only read: neither the selection nor the bag follows it.
      const store = (await actions.getLocation(HARBOR_STREET, false))!;
      // Planted twice, because two moves are tried below: an explicit transfer and one that comes
      // from selecting the other store.
      await sandbox.fault({ method: 'POST', path: '/api/olo/baskets/*/transfer', times: 2, ...trouble });

      await failureOf(actions.transferBasket(store, 'pickup'));
      await failureOf(actions.getLocation(HARBOR_STREET));
      expectAtStore(LINDEN_GROVE);
      expect(names()).toEqual(['Mashed Potatoes', 'Green Beans']);
      expect(state().basket?.deliveryaddress?.streetaddress).toBe('12 Juniper Lane');
      await expectSameAsServer();
    },
  );

  it('refuses an unknown handoff mode before anything moves', async () => {
    await fillBag();
    const store = (await actions.getLocation(HARBOR_STREET, false))!;
    await failureOf(actions.transferBasket(store, 'drone'));
    // Together these two checks show that the server's bag did not move either: it equals the
    // app's bag, which is still at store 1001.
    await expectSameAsServer();
    expectAtStore(LINDEN_GROVE);
  });

  it('drops the cutlery, which the guest chooses anew at each store', async () => {
    await fillBag(LINDEN_GROVE, [MASHED_POTATOES, CUTLERY]);
    await actions.transferBasket((await actions.getLocation(HARBOR_STREET, false))!);
    expect(names()).toEqual(['Mashed Potatoes']);
    await expectSameAsServer();
  });
});

describe('changing the bag', () => {
  it('shows what the server kept when it refuses one of two changed lines', async () => {
    await fillBag(LINDEN_GROVE, [MASHED_POTATOES, BOTTLED_WATER]);
    const [potatoes, water] = state().basket!.products;
    // These are the state's own line objects, so the state already shows 5 and 1 before the server
    // has answered.
    potatoes.quantity = 5;
    water.quantity = 1; // sold from two bottles on
    const refused = await failureOf(actions.updateInBasket([potatoes, water]));
    expect(refused).toHaveLength(1);
    // The accepted 5 stays and the refused 1 goes back to the 2 that `fillBag` had ordered.
    // Without taking over the server's lines the guest would see a quantity that is not going to
    // be charged.
    expect(state().basket!.products.map((line) => line.quantity)).toEqual([5, 2]);
    await expectSameAsServer();
  });

  it('says in words why a bag could not be checked', async () => {
    await fillBag();
    // The empty body gives no reason, so the app has to supply a sentence of its own.
    await sandbox.fault({ path: '/api/olo/baskets/*/validate', status: 500, body: {} });
    expect(await failureOf(actions.validateBasket())).toMatchObject({
      message: 'Unable to validate your basket - please try again later',
    });
    // Checking the bag succeeds now that the fault is used up, so the rejection comes from the
    // unknown handoff mode.
    expect(await failureOf(actions.validateBasket().then(() => actions.setDeliveryMode('drivethru')))).toMatchObject({
      num: 910,
    });
  });

  it('sends a wanted time only when it is another one', async () => {
    await fillBag();
    const tomorrow = state().basket!.getCurrentTime().add(1, 'day').startOf('day').set('hour', 12);
    // Of the four calls the first and the last need a request. The repeated time and `undefined`
    // must send none, which leaves two, and 12:00 plus one hour gives the 13 below.
    for (const time of [tomorrow, tomorrow, undefined, tomorrow.add(1, 'hour')]) await actions.setTimeWanted(time);
    expect(await sandbox.requests('PUT', '/api/olo/baskets/*/timewanted')).toHaveLength(2);
    expect(state().basket!.timewanted?.get('hour')).toBe(13);
  });

  it('keeps the prices of the newest handoff mode when an older menu comes late', async () => {
    await fillBag(CEDAR_HEIGHTS, [MASHED_POTATOES]);
    const price = () => findProductByProperty('name', 'Mashed Potatoes', state().selectedMenu)?.cost;
    const atPickup = price();
    // Holds up the menu that the change to delivery asks for, so that the pickup menu, asked for
    // later, can arrive before it.
    await sandbox.fault({ path: `/api/olo/restaurants/${CEDAR_HEIGHTS}/menu`, delay: 400 });
    await actions.makeDelivery(
      new DeliveryAddress({ streetaddress: '19 Lantern Court', city: 'Cedar Heights', state: 'CO', zipcode: '80699' }),
    );
    await actions.makePickup();
    // 700 ms outlast the delay of 400 ms, so the late delivery menu has had its chance to
    // overwrite the pickup prices.
    await new Promise((resolve) => setTimeout(resolve, 700));
    expect(price()).toBe(atPickup);
  });
});

it('copies the whole bag for a new guest, also right after a reload', async () => {
  await fillBag(HARBOR_STREET);
  await actions.makeCurbside();
  // Searches the present bag at each call, because the bag is replaced by a copy before the last
  // check.
  const question = (label: string) => state().basket!.customfields!.find((field) => field.label === label)!;
  await actions.setCustomField(
    new CustomFieldValue({ ...question('Vehicle Color'), value: 'Blue' }),
    state().basket!.id!,
  );
  const id = state().basket!.id;
  ({ actions, selectors } = openApp());
  // An empty list, not undefined: the reopened app knows that there is a bag but has not read its
  // lines. Copying at this point without reading first would lose them.
  expect(names()).toEqual([]);

  await actions.initializeBasket();
  expect(state().basket?.id).not.toBe(id);
  expect(names()).toEqual(['Mashed Potatoes', 'Green Beans']);
  expect([state().basket?.deliverymode, question('Vehicle Color').value]).toEqual(['curbside', 'Blue']);
  await expectSameAsServer();
});

it('copies the bag whole while it is still being read', async () => {
  await fillBag();
  await sandbox.fault({ method: 'GET', path: '/api/olo/baskets/*', delay: 150 });
  // The read is held up for 150 ms and the batch of copied lines for 400 ms, so that reading the
  // old bag and filling the new one overlap.
  await sandbox.fault({ method: 'POST', path: '/api/olo/baskets/*/products/batch', delay: 400 });
  // Not awaited yet on purpose; waiting here would finish the read before the copy begins.
  const read = actions.getBasket(true);
  await actions.initializeBasket();
  await read;
  expect(names()).toEqual(['Mashed Potatoes', 'Green Beans']);
  await expectSameAsServer();
});

it('copies the trace id for support instead of sending a coupon', async () => {
  const writeText = vi.fn(async () => undefined);
  vi.stubGlobal('navigator', { ...navigator, clipboard: { writeText } });
  // The guest types the word in another case below, so the comparison must ignore case.
  Object.assign(settingsStore, { traceIdCouponWord: 'TraceMe' });
  sessionStorage.setItem('qv_trace_id', 'trace-7');
  // Subscribes before the coupon is applied, since a signal sent during that call could be missed
  // by a later subscriber.
  const cleared = firstValueFrom(actions.clearCouponCode$);
  // Rejecting keeps callers from treating the word as an accepted coupon, while the clear signal
  // awaited next empties the field.
  expect(await failureOf(actions.applyCoupon('traceme'))).toEqual({ error: 'qv_trace_id_shown' });
  await cleared;
  expect(writeText).toHaveBeenCalledWith('trace-7');
  expect(document.querySelector('ion-toast')).toMatchObject({ message: 'Copied Trace ID To Clipboard' });
  vi.unstubAllGlobals();
});

describe('searching for stores', () => {
  const near = { latitude: 40.061, longitude: -82.935 };
  const far = { latitude: 39.77, longitude: -105.04 };
  const found = () => state().searchLocations?.[0]?.name;

  it('asks again after a failure, and only then', async () => {
    await actions.setSearchLocation(near);
    await sandbox.fault({ path: '/api/stores/near', status: 503 });
    await failureOf(actions.setSearchLocation(far));
    // The failed search has to forget its address. Otherwise this call would join the rejected
    // promise instead of asking again.
    await actions.setSearchLocation(far);
    await actions.setSearchLocation(far);
    expect(found()).toBe('Cedar Heights');
    // One request for `near`, one failed and one answered for `far`. The last call passes the same
    // object and reuses the result; addresses are compared by identity, so an equal copy would
    // search again.
    expect(await sandbox.requests('GET', '/api/stores/near')).toHaveLength(3);
    expect(await failureOf(actions.setSearchLocation(null))).toBe('address undefined');
  });

  it('ignores the late answer of an earlier search', async () => {
    await sandbox.fault({ path: '/api/stores/near', delay: 300 });
    const earlier = actions.setSearchLocation(near);
    // Lets the earlier search reach the sandbox first and take the delay, so that the newer one is
    // answered ahead of it.
    await new Promise((resolve) => setTimeout(resolve, 100));
    await actions.setSearchLocation(far);
    await earlier;
    expect(found()).toBe('Cedar Heights');
  });

  it('says nothing new between the answer of an earlier search and that of the newest', async () => {
    // The shared search for `near` takes the delay of 200 ms and the one for `far` that of 500 ms,
    // so the older answer arrives while the newest is still awaited.
    for (const delay of [200, 500]) await sandbox.fault({ path: '/api/stores/near', delay });
    const before = state().searchLocations;
    // The second call passes the same object and waits for the first one's promise, without a
    // request of its own.
    const earlier = [near, near].map((place) => actions.setSearchLocation(place)); // the finder and its search box
    await new Promise((resolve) => setTimeout(resolve, 100));
    const newest = actions.setSearchLocation(far);
    await Promise.all(earlier);
    // Checks identity, because a new array with the same stores would already be news to whoever
    // watches the list. Neither of the earlier calls may dispatch once `far` has been asked for.
    expect(state().searchLocations).toBe(before);
    await newest;
    expect(found()).toBe('Cedar Heights');
  });
});

describe('a guest with rewards', () => {
  // Discount, coupon code and number of applied rewards in one list, so that a half-finished
  // exchange of one for another shows up.
  const totals = () => [
    state().basket?.discount,
    state().basket?.coupon?.couponcode,
    state().basket?.appliedrewards?.length,
  ];

  beforeEach(async () => {
    // Signs in before the bag is filled, so that the bag is begun by a signed-in guest; the test
    // of signing out builds on that.
    await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
    await fillBag();
    await actions.getRewards();
    // Waits for the state, as the list may arrive only after `getRewards` has resolved.
    await vi.waitFor(() => expect(state().rewards?.length).toBeGreaterThan(0));
  });

  it('keeps the reward when a coupon is refused, and the coupon when a reward is', async () => {
    const reward = (reference: string) => state().rewards!.find((candidate) => candidate.reference === reference)!;
    await actions.applyReward(reward('78'));
    expect(totals()).toEqual([2, undefined, 1]);
    expect(failureMessage(await failureOf(actions.applyCoupon('BAD')))).toBe('That promo code is not valid.');
    expect(totals()).toEqual([2, undefined, 1]);
    await expectSameAsServer();

    await actions.applyCoupon('SAVE5');
    // A coupon and a reward do not add up: the accepted code replaces the reward, and the discount
    // becomes 5, not 7.
    expect(totals()).toEqual([5, 'SAVE5', 0]);
    await failureOf(actions.applyReward(reward('56'))); // needs a soda in the bag
    expect(totals()).toEqual([5, 'SAVE5', 0]);
    await expectSameAsServer();
  });

  it('lists the rewards though their pictures cannot be read', async () => {
    const listed = state().rewards!.map(({ reference }) => reference);
    // Empties the list first; otherwise the old rewards would satisfy the wait below without
    // anything having been read.
    TestBed.inject(StateDispatcher).dispatch('LIST_REWARDS', null);
    await sandbox.fault({ path: '/api/punchh/api2/mobile/offers', status: 500 });
    await actions.getRewards('0');
    await vi.waitFor(() => expect(state().rewards?.map(({ reference }) => reference)).toEqual(listed));
    // Proves that the fault was really met, so the test cannot pass just because the pictures were
    // not asked for.
    expect((await sandbox.requests('GET', '/api/punchh/api2/mobile/offers')).at(-1)?.status).toBe(500);
  });

  it('orders an earlier meal again', async () => {
    await actions.getRecentOrders();
    const curbside = state().recent!.find((order) => order.isCurbside())!;
    vi.spyOn(actions, 'ask').mockResolvedValue(true); // it takes the place of a filled bag
    const begin = vi.spyOn(TestBed.inject(OloOrderingService), 'createBasketFromOrder');
    begin.mockReturnValueOnce(new Promise(() => {})); // no answer comes
    // Replaced before the call, so that the time limit set within it runs on the fake clock. Only
    // these two functions are faked; the rest keeps real time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const lost = failureOf(actions.createBasketFromOrder(curbside));
    // The request must have gone out before the clock moves, or the 30 seconds could pass before
    // there is anything to time out.
    await vi.waitFor(() => expect(begin).toHaveBeenCalled());
    await vi.advanceTimersByTimeAsync(30_000);
    vi.useRealTimers();
    expect(failureKind(await lost)).toBe('no-answer');
    // The promise without an answer was good for one call, so this one reaches the server. It must
    // work in spite of the lost attempt.
    await actions.createBasketFromOrder(curbside);
    expectAtStore(HARBOR_STREET);
    expect(state().basket?.deliverymode).toBe('curbside');
    expect(names()).toEqual(curbside.products!.map((line) => line.name));
    await expectSameAsServer();
  });

  it('takes the bag along when they sign out, and loses it for no failure', async () => {
    await actions.applyCoupon('SAVE5');
    const id = state().basket!.id;
    await sandbox.fault({ method: 'POST', path: '/api/olo/baskets/create', status: 500 });
    // Fails because the new basket cannot be created. The old one may be let go only once its
    // replacement exists, so id and lines stay.
    await failureOf(actions.initializeBasket());
    expect([state().basket?.id, names()]).toEqual([id, ['Mashed Potatoes', 'Green Beans']]);

    await actions.clearAuthentication();
    expect(state().authentication).toBeNull();
    expect(state().basket?.id).not.toBe(id);
    expect(names()).toEqual(['Mashed Potatoes', 'Green Beans']);
    // The lines move to the new bag, but the discount, the coupon and any rewards stay behind.
    expect(totals()).toEqual([0, undefined, 0]);
    expect((await sandbox.record('basket', state().basket!.id!)).owner).toBeNull();
  });
});
