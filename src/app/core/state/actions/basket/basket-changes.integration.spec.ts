/*
 * Runs the bag and checkout actions of a whole app against a sandbox server, and checks that state
 * and server agree when answers are lost, late, repeated or refused. Each test starts from a reset
 * server and a newly opened app whose bag holds two potatoes. A test sets its faults first, since
 * they strike requests made afterwards, then acts, then compares the app's state with the server's
 * record. Calls made directly on `OloOrderingService` change the server behind the state's back,
 * as another tab or device would. Opening the app again within a test replaces `actions` and
 * `selectors`, which the helpers share.
 */
import { Location } from '@angular/common';
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { openApp } from '../../../../../testing/facade-providers';
import { failureOf } from '../../../../../testing/failure-of';
import { RunningSandbox } from '../../../../../testing/running-sandbox';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../../../api/clients/quorva-location-service';
import type { Basket } from '../../../models/basket/basket';
import { BasketProduct } from '../../../models/basket/basket-product';
import { DeliveryAddress } from '../../../models/places/delivery-address';
import { Login } from '../../../models/guests/login';
import { PaymentBillingAccount } from '../../../models/payment/payment-billing-account';
import type { Restaurant } from '../../../models/stores/restaurant';
import type { AppStateSelectors } from '../../app-state-selectors';
import type { AppStateActions } from '../app-state-actions';
import { OrderInDoubt } from './order-in-doubt';
import { noteSentPayment } from './sent-payment';

const LINDEN_GROVE = 1001;
/**
 * Most of the expected counts build on this quantity: 2 at the start, 4 after one more add, 6
 * after an add of two such lines.
 */
const POTATOES = { productid: 1001032, quantity: 2, choices: [] };
const HOME = new DeliveryAddress({ streetaddress: '12 Juniper Lane', city: 'Linden Grove', zipcode: '43091' });
const BAG = '/api/olo/baskets/*';
/**
 * With `after`, the server carries out the request and only then answers with the status, so the
 * change is made but the app hears of a failure. Without it, the request has no effect.
 */
const LOST = { after: true, status: 502 };

let sandbox: RunningSandbox;
let actions: AppStateActions;
let selectors: AppStateSelectors;

/**
 * These are functions because `openApp` reassigns `selectors` and a change can put another bag in
 * the state; a value kept from earlier could be that of the former app or bag.
 */
const state = () => selectors.snapshot;
const bag = () => state().basket!;
/**
 * Adds up quantities instead of counting lines, because the store may spread one product over
 * several lines: 2 + 1 + 1 and 2 + 2 are both 4. The default is read at each call; server records
 * are passed in.
 */
const quantity = (products: { quantity?: number | null }[] = bag().products) =>
  products.reduce((sum, line) => sum + line.quantity!, 0);
const signIn = () => actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));

/**
 * The amount is the bag's total at the moment of the call, so build the card only once the bag has
 * its final lines.
 */
function card(token = 'pm_ok_visa_1111') {
  const account = { billingmethod: 'creditcardtoken', token, amount: bag().total, tipportion: 0 };
  return { billingaccounts: [new PaymentBillingAccount(account)] };
}
const pay = () => actions.checkout(card());

// One server serves the whole file, so tests stay independent only through the reset before each
// of them.
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  ({ actions, selectors } = openApp());
  await actions.getLocation(LINDEN_GROVE);
  await actions.addToBasket([POTATOES]);
});

// Each row gives the request to disturb, the change, and how to see that it was made. Changes and
// checks are functions because the table is built before any bag exists, and each change runs
// twice. The tip's row first makes the bag a delivery, but its fault strikes the tip request
// alone; its check accepts either trace of the tip, so a failed attempt may leave neither.
describe.each<[string, string, string, () => Promise<unknown>, () => boolean]>([
  ['a new line', 'POST', 'products/batch', () => actions.addToBasket([POTATOES]), () => quantity() === 4],
  [
    'a quantity',
    'PUT',
    'products/batch',
    () => actions.updateInBasket([new BasketProduct({ ...bag().products[0], quantity: 3 })]),
    () => quantity() === 3,
  ],
  ['a removal', 'DELETE', 'products/*', () => actions.deleteFromBasket(bag().products[0]), () => bag().isEmpty()],
  ['a mode', 'PUT', 'deliverymode', () => actions.setDeliveryMode('dinein'), () => bag().deliverymode === 'dinein'],
  ['an address', 'PUT', 'dispatchaddress', () => actions.makeDispatch(HOME), () => bag().isDispatch()],
  [
    'a time',
    'PUT',
    'timewanted',
    () => actions.setTimeWanted(bag().getCurrentTime().add(1, 'day').startOf('day').set('hour', 18)),
    () => bag().inLaterMode(),
  ],
  [
    'a tip',
    'PUT',
    'tip',
    () => actions.makeDispatch(HOME).then(() => actions.applyTip(1, 3, false)),
    () => bag().tip === 3 || state().tipIndex === 1,
  ],
  ['a coupon', 'PUT', 'coupon', () => actions.applyCoupon('save2'), () => bag().discount === 2],
])('%s', (_, method, path, change, isMade) => {
  // Both attempts work on the same bag, so the first must leave no trace. For a new line the
  // quantity is still 2 after the 503, and 4 after the lost answer; 6 would mean that the app had
  // sent the line again.
  it('fails when it never arrived, and succeeds when only its answer was lost', async () => {
    await sandbox.fault({ method, path: `${BAG}/${path}`, status: 503 });
    await failureOf(change());
    expect(isMade()).toBe(false);

    await sandbox.fault({ method, path: `${BAG}/${path}`, ...LOST });
    await change();
    expect(isMade()).toBe(true);
    // The total is compared too, since a state could show the change and still carry the old
    // price.
    expect(bag().total).toBe((await sandbox.record('basket', bag().id!)).total);
  });
});

it('adds once when the guest tries again what neither an answer nor a read has told of', async () => {
  await sandbox.fault({ method: 'POST', path: `${BAG}/products/batch`, ...LOST });
  // Takes away the read by which the app could find out that the line did arrive. The first add
  // therefore has to fail, although the server already holds 4.
  await sandbox.fault({ method: 'GET', path: BAG, status: 503 });
  await failureOf(actions.addToBasket([POTATOES]));
  await actions.addToBasket([POTATOES]);
  // Counted in the server's record: a line added twice would make 6 there, whatever the app shows.
  expect(quantity((await sandbox.record('basket', bag().id!)).products)).toBe(4);
});

describe('a request that the browser has sent again by itself', () => {
  // Makes each call of the method go out `times` times, one after the other, and hands back the
  // last answer. For 3, the loop sends twice and the return sends once more.
  function repeat(method: 'addToBasket' | 'deleteFromBasket', times: number): void {
    const ordering = TestBed.inject(OloOrderingService);
    // Bound before the spy takes the method's place; looked up later, it would be the spy itself
    // and call itself without end.
    const send = ordering[method].bind(ordering) as (...request: any[]) => Promise<Basket>;
    vi.spyOn(ordering, method).mockImplementation(async (...request: any[]) => {
      for (let sent = 1; sent < times; sent++) await send(...request);
      return send(...request);
    });
  }

  // Two lines of 2 on top of the first 2 make 6. Left uncorrected, two sendings would give 10 and
  // three would give 14. The request holds two equal lines on purpose, so equal lines alone are no
  // proof of a repetition.
  it.each([2, 3])('adds once: sent %i times', async (times) => {
    repeat('addToBasket', times);
    await actions.addToBasket([POTATOES, POTATOES]);
    expect(quantity((await sandbox.record('basket', bag().id!)).products)).toBe(6);
  });

  // The one line of 2 goes out as two lines of 1, so the answer has more new lines than were asked
  // for but the right quantity: 2 + 1 + 1. Judging by the number of lines would take one away and
  // leave 3.
  it('keeps what the store has only split into several lines', async () => {
    const ordering = TestBed.inject(OloOrderingService);
    const send = ordering.addToBasket.bind(ordering);
    const half = { ...POTATOES, quantity: 1 };
    vi.spyOn(ordering, 'addToBasket').mockImplementation((basket) => send(basket, [half, half]));
    await actions.addToBasket([POTATOES]);
    expect(quantity()).toBe(4);
  });

  // Signing out copies the bag through `addToBasket`, so a repeated request would double the copy
  // to 4. In the second half, the repeated removal asks for a line that is already gone, and the
  // action must still succeed.
  it('copies the bag once, and removes a line without a complaint', async () => {
    await signIn();
    repeat('addToBasket', 2);
    await actions.userLoggedOut();
    expect(quantity((await sandbox.record('basket', bag().id!)).products)).toBe(2);
    repeat('deleteFromBasket', 2);
    await actions.deleteFromBasket(bag().products[0]);
    expect(bag().isEmpty()).toBe(true);
  });
});

// The store was read during the setup, before this mock. The bag must keep that store when the new
// read fails, and the add must not be reported as failed.
it('takes a change for made although its store can’t be read again', async () => {
  const stores = TestBed.inject(QuorvaLocationService);
  vi.spyOn(stores, 'location').mockRejectedValue(new HttpErrorResponse({ status: 503 }));
  await actions.addToBasket([POTATOES]);
  expect([quantity(), bag().restaurant?.id]).toEqual([4, LINDEN_GROVE]);
});

// Both ways leave the bag at store 1002 on the server while the app still takes it to be at 1001.
// The first goes past the actions; the second loses the answer to the move and then the read that
// would have told of it.
it.each<[string, () => Promise<unknown>]>([
  ['in another tab', () => TestBed.inject(OloOrderingService).transfer(bag(), 1002)],
  [
    'by a move that seemed to fail',
    async () => {
      const store = await actions.getLocation(1002, false);
      await sandbox.fault({ path: `${BAG}/transfer`, ...LOST });
      await sandbox.fault({ method: 'GET', path: BAG, status: 503 });
      await failureOf(actions.transferBasket(store as Restaurant));
    },
  ],
])('follows the bag to another store, and tells the guest: moved %s', async (_, move) => {
  const ask = vi.spyOn(actions, 'ask');
  await move();
  // The coupon is only an occasion: its answer brings the bag with the other store's id, which is
  // how the app learns of the move.
  await actions.applyCoupon('save2');
  await vi.waitFor(() => expect([bag().vendorid, state().selectedLocation?.id]).toEqual([1002, 1002]));
  // The last call is taken because the move itself may have asked something before. The text is
  // the bare translation key.
  expect(ask.mock.lastCall?.[0].description).toEqual(['Order.bag_moved']);
});

it('lets the last of two changes hold, however slow the first', async () => {
  await actions.makeDispatch(HOME);
  // Gives the bag the very tip that the last change will ask for. That change must still be sent,
  // though it equals what the state shows when it is called.
  await actions.applyTip(0, 1, false);
  // The delay strikes one request, the first of the two below. If both went out at once, the slow
  // one would finish last and leave a tip of 2 with index 1.
  await sandbox.fault({ path: `${BAG}/tip`, delay: 300 });
  await Promise.all([actions.applyTip(1, 2, false), actions.applyTip(0, 1, false)]);
  expect([bag().tip, state().tipIndex]).toEqual([1, 0]);
});

it('drops the answer about a bag that is no longer the guest’s', async () => {
  await sandbox.fault({ path: `${BAG}/products/batch`, delay: 300 });
  const slow = actions.addToBasket([POTATOES]);
  // Lets the request leave before the bag is cleared, well within its delay of 300 ms; cleared
  // sooner, the test might not meet a late answer at all. The add itself must then end without an
  // error.
  await new Promise((resolve) => setTimeout(resolve, 50));
  actions.clearBasket();
  await slow;
  expect(state().basket).toBeNull();
});

it.each<[string, () => Promise<unknown>]>([
  ['carry-out', () => actions.makePickup()],
  ['delivery', () => actions.makeDispatch(HOME)],
])('takes the hold off when dine-in gives way to %s', async (_, change) => {
  await actions.setDeliveryMode('dinein');
  await actions.setTimeWanted(null, true);
  // Makes sure that there is a hold to take off; otherwise the last check could pass without
  // proving anything.
  expect(bag().timemode).toBe('manualfire');
  await change();
  expect((await sandbox.record('basket', bag().id!)).timemode).toBe('asap');
});

// The setup leaves a signed-out guest with the bag of their signed-in time. The 500 strikes one
// attempt to begin a copy, so the next attempt, made by the step under test, can succeed.
describe('the bag of a guest who signed out while it could not be copied', () => {
  const CREATE = '/api/olo/baskets/create';
  let theirs: string;

  beforeEach(async () => {
    await signIn();
    theirs = bag().id!;
    await sandbox.fault({ path: CREATE, status: 500 });
    await actions.userLoggedOut();
    ({ actions, selectors } = openApp()); // a reload
    await actions.getBasket(true);
    // The tests below compare ids with this one, so the old bag must have outlived both the
    // sign-out and the reload.
    expect(bag().id).toBe(theirs);
  });

  // The number is what the copy holds after the step: 2 + 2 for a new line, 3 for a set quantity,
  // 0 after the removal, and the original 2 where the lines are untouched. The changed id proves
  // that the step met a copy.
  it.each<[string, () => Promise<unknown>, number]>([
    ['a new line', () => actions.addToBasket([POTATOES]), 4],
    ['a quantity', () => actions.updateInBasket([new BasketProduct({ ...bag().products[0], quantity: 3 })]), 3],
    ['a removal', () => actions.deleteFromBasket(bag().products[0]), 0],
    ['the check', () => actions.validateBasket(), 2],
    ['an order, which is refused', () => failureOf(pay()), 2],
  ])('is copied before %s', async (_, step, left) => {
    await step();
    const copy = await sandbox.record('basket', bag().id!);
    expect(copy.id).not.toBe(theirs);
    expect(quantity(copy.products)).toBe(left);
  });

  // Unlike the 500 of the setup, a 400 is the store's own refusal. The first one still leaves the
  // guest their 2 potatoes, so that they can try again; the second ends the bag.
  it('is given up when the store refuses the copy twice', async () => {
    await sandbox.fault({ path: CREATE, status: 400, times: 2 });
    await failureOf(actions.validateBasket());
    expect(quantity()).toBe(2);
    await failureOf(actions.validateBasket());
    expect(state().basket).toBeNull();
  });
});

it('keeps the order that was begun while the first bag at another store was on its way', async () => {
  const create = { method: 'POST', path: '/api/olo/baskets/create' };
  actions.clearBasket();
  await sandbox.fault({ ...create, delay: 2000 });
  const late = actions.getLocation(1002);
  // The first request to create a bag came from the setup, the second is the delayed one. Waiting
  // for it makes sure that the delay is used up, so the bag begun next is answered first and the
  // late answer really comes last.
  await vi.waitFor(async () => expect(await sandbox.requests(create.method, create.path)).toHaveLength(2));
  await actions.createBasket(LINDEN_GROVE, null, 'dispatch', HOME);
  const begun = bag().id;
  await late;
  expect([bag().id, bag().deliverymode, state().selectedLocation?.id]).toEqual([begun, 'dispatch', LINDEN_GROVE]);
});

describe('a bag that changes a placed order', () => {
  const statusOf = async (id: string) => (await sandbox.record('order', id)).status;
  const [CANCELED, STAYS] = ['Order.reopened_order_canceled', 'Order.reopened_order_stays'];
  let id: string;
  let told: string[];

  beforeEach(async () => {
    await signIn();
    actions.clearBasket();
    await actions.getRecentOrders();
    const order = state().recent!.find(({ iseditable }) => iseditable)!;
    id = order.id!;
    // The first call reopens the order on trial; calling what it returns with `true` confirms it
    // as the bag.
    (await actions.modifyRecentOrder(order, true))(true);
    ({ actions, selectors } = openApp()); // a reload
    await actions.getBasket(true);
    told = [];
    // Set after the reload, because the spy must sit on the new `actions`. It records the notices
    // in place of opening them.
    vi.spyOn(actions, 'openAlertModal').mockImplementation(({ description }) => void told.push(String(description)));
  });

  // The payment must cancel the old order and leave one new order in its stead, with no notice to
  // the guest.
  it.each([false, true])('changes that one order, be that told as not editable meanwhile: %s', async (lockReopened) => {
    await sandbox.set({ lockReopened });
    await actions.addToBasket([POTATOES]);
    await actions.validateBasket();
    const placed = await pay();
    expect([await statusOf(id), await statusOf(placed.id!)]).toEqual(['Canceled', 'Scheduled']);
    ({ actions, selectors } = openApp()); // another tab, which still shows the bag
    await failureOf(actions.validateBasket());
    // The one request is that of the first setup. A second would mean that the other tab had
    // copied a bag that was already ordered, which could lead to a second order.
    expect(await sandbox.requests('POST', '/api/olo/baskets/create')).toHaveLength(1);
    expect(told).toEqual([]);
  });

  // Each row gives the old order's status at the end, the notice expected, and what cuts the tie.
  // In every row the next payment places a separate order, and the notice comes exactly once, even
  // where a payment has failed before.
  it.each<[string, string, string, () => Promise<unknown>]>([
    ['that one is canceled', 'Canceled', CANCELED, () => sandbox.setStatus(id, 'Canceled')],
    ['that one is in the kitchen', 'In Progress', STAYS, () => sandbox.setStatus(id, 'In Progress')],
    [
      'it is paid for too late',
      'In Progress',
      STAYS,
      () => sandbox.setStatus(id, 'In Progress').then(() => failureOf(pay())),
    ],
    ['the guest has signed out', 'Scheduled', STAYS, () => actions.userLoggedOut()],
    [
      'it was emptied',
      'Scheduled',
      STAYS,
      async () => {
        const emptied = bag().id;
        for (const line of bag().products) await actions.deleteFromBasket(line);
        // Emptying the bag leads to a new one under another id. Adding before that has happened
        // could put the potatoes into the old bag, which is still tied to the order.
        await vi.waitFor(() => expect(bag().id).not.toBe(emptied));
        await actions.addToBasket([POTATOES]);
      },
    ],
  ])('is an order of its own once %s', async (_, status, notice, happen) => {
    await happen();
    await actions.validateBasket();
    const placed = await pay();
    expect([placed.products!.length > 0, await statusOf(id), told]).toEqual([true, status, [notice]]);
  });
});

describe('an order', () => {
  it('whose answer was lost is told from the bag, or found among those of a signed-in guest', async () => {
    const { total } = bag();
    // The two lost answers serve the two payments below, one each. Without a sign-in there is no
    // list to search, so the order has no id and is described from the bag; the signed-in guest
    // gets the real id.
    await sandbox.fault({ path: '/api/pci/submit/*', times: 2, ...LOST });
    expect(await pay()).toMatchObject({ id: null, total, vendorid: LINDEN_GROVE });

    actions.clearBasket();
    await signIn();
    await actions.addToBasket([POTATOES]);
    expect(await sandbox.record('order', (await pay()).id!)).toMatchObject({ total });
    expect(state().openAlert).toBeFalsy();
  });

  it.each([900, 213])(
    'is a doubt when the ordered bag is refused as %i, unless the guest’s list has it',
    async (closedBag) => {
      await sandbox.set({ closedBag });
      // The server places the order and only the answer is lost. The first payment ends in doubt
      // because nothing can tell a signed-out guest of it; the second meets the same loss, but is
      // found in the guest's list.
      await sandbox.fault({ path: '/api/pci/submit/*', times: 2, after: true, status: 504 });
      expect(await failureOf(pay())).toMatchObject({ message: 'Error.order_unheard' });
      expect(await failureOf(actions.findOrder(bag()))).toBeInstanceOf(OrderInDoubt);

      actions.clearBasket();
      await signIn();
      await actions.addToBasket([POTATOES]);
      expect(await sandbox.record('order', (await pay()).id!)).toMatchObject({ owner: 'dana.rivers@example.com' });
    },
  );

  it('is a doubt, not the one that the guest placed on another device just before', async () => {
    await signIn();
    // Places an order with the same content directly, so it stands in the guest's list when the
    // payment below fails. That payment has no `after` and places nothing, and no request about
    // the bag is answered; taking the listed order for it would confirm one that was never made.
    await TestBed.inject(OloOrderingService).multiplePayments(bag(), card());
    actions.clearBasket();
    await actions.addToBasket([POTATOES]);
    await sandbox.fault({ path: '/api/pci/submit/*', times: null, status: 504 });
    await sandbox.fault({ path: '/api/olo/baskets/**', times: null, status: 404 });
    expect(await failureOf(pay())).toMatchObject({ message: 'Error.order_unheard' });
  });

  // Each entry is one payment, in order. A 504 leaves open whether it may still arrive, while a
  // 400 or a refusal by the script settles it. In `[504, 400]` the later refusal must not wipe out
  // the doubt about the first.
  it.each([
    [[504], 'Error.order_not_confirmed'],
    [[400], undefined],
    [[504, 400], 'Error.order_not_confirmed'],
    [[null], undefined], // by the checkout script, whose refusals have a code and no status
    [[504, null], 'Error.order_not_confirmed'],
  ])('may come after the bag was seen open, unless each payment was refused: %j', async (statuses, told) => {
    await sandbox.set({ closedBag: 900 });
    const byScript = () => Promise.reject({ code: 915, error: 'Your card was declined.' });
    for (const status of statuses) {
      if (status) await sandbox.fault({ path: '/api/pci/submit/*', status });
      await failureOf(status ? pay() : actions.checkout(card(), byScript));
    }
    // The order arrives behind the app's back after all attempts have failed, and the next read
    // finds the bag closed.
    await TestBed.inject(OloOrderingService).multiplePayments(bag(), card());
    await actions.getBasket(true);
    expect([state().basket, state().alertContent?.title]).toEqual([null, told]);
    await actions.addToBasket([POTATOES]);
    expect((await pay()).id).toBeTruthy(); // told once
  });

  it('is refused at once when the store refuses its bag for another reason', async () => {
    await sandbox.fault({ path: '/api/pci/submit/*', status: 400, message: 'Your card was declined.' });
    await sandbox.fault({ path: `${BAG}/validate`, status: 400, message: 'Potatoes are unavailable.', times: null });
    expect(await failureOf(pay())).toMatchObject({ message: 'Your card was declined.' });
    // One look is enough here: the refusal is about the bag's contents, so the payment's own
    // message is given without asking again.
    expect(await sandbox.requests('POST', `${BAG}/validate`)).toHaveLength(1);
  });

  it.each([
    [209, 'Alert'],
    [900, undefined],
  ])('is looked for three hours after a lost answer only if its bag tells: %i', async (closedBag, told) => {
    noteSentPayment(bag());
    await sandbox.set({ closedBag });
    await TestBed.inject(OloOrderingService).multiplePayments(bag(), card());
    // No fake timers are on, so this moves the date alone and requests run as usual. It must come
    // after the payment is noted, or the note would not be three hours old.
    vi.setSystemTime(Date.now() + 3 * 3_600_000);
    await actions.initializeBasket(); // by a copy, unless it was ordered
    vi.useRealTimers();
    expect([state().basket, state().alertContent?.title, !!state().lastSessionOrder]).toEqual([null, told, !!told]);
  });

  it('is no doubt again after the bag was seen open, just because the line is bad', async () => {
    await sandbox.fault({ path: '/api/pci/submit/*', status: 504 });
    await failureOf(pay());
    // From here on no look at the bag gets through. The search must still give `null`, relying on
    // the look made after the failed payment, instead of raising a new doubt.
    await sandbox.fault({ path: '/api/olo/baskets/*/validate', times: null, drop: true });
    expect(await actions.findOrder(bag())).toBeNull();
  });

  it('is a doubt, and its bag not copied, once a payment that had left it open is being made', async () => {
    await signIn();
    await sandbox.fault({ path: '/api/pci/submit/*', status: 504 });
    await failureOf(pay());
    const { id } = bag();
    // Faults for one path are used up in the order they are set: the first look is refused with
    // 209, and the later ones get no answer. The earlier finding that the bag was open no longer
    // counts after that refusal.
    await sandbox.fault({ path: `${BAG}/validate`, status: 400, num: 209 });
    await sandbox.fault({ path: `${BAG}/validate`, times: null, drop: true });
    expect(await failureOf(actions.findOrder(bag()))).toBeInstanceOf(OrderInDoubt);
    await actions.userLoggedOut();
    expect(bag().id).toBe(id);
  });

  it('that is looked for while the guest is signed out takes no open bag from them', async () => {
    await signIn();
    await sandbox.fault({ path: '/api/pci/submit/*', status: 504 });
    await failureOf(pay());
    const looks = () => sandbox.requests('POST', `${BAG}/validate`);
    const before = (await looks()).length;
    // The shorter delay is meant for the look made by the sign-out, the longer for `findOrder`.
    // The bag is thus replaced by its copy while the search for the old one is still waiting, and
    // its late answer must not touch the copy.
    for (const delay of [100, 300]) await sandbox.fault({ path: `${BAG}/validate`, delay });
    const signedOut = actions.userLoggedOut();
    await vi.waitFor(async () => expect(await looks()).toHaveLength(before + 1));
    expect(await actions.findOrder(bag())).toBeNull();
    await signedOut;
    expect(bag().products).not.toEqual([]);

    await signIn();
    // The other way round: the search starts first and the sign-out overtakes it.
    await sandbox.fault({ path: `${BAG}/validate`, delay: 300 });
    const look = actions.findOrder(bag());
    await actions.userLoggedOut();
    expect([await look, quantity()]).toEqual([null, 2]);
  });

  it.each([
    ['has arrived since', 504],
    ['was under way when the page was loaded anew', null],
  ])('is a doubt, once, when the payment for the bag that it was copied from %s', async (_, status) => {
    await signIn();
    if (status) await sandbox.fault({ path: '/api/pci/submit/*', status });
    if (status) await failureOf(pay());
    else noteSentPayment(bag());
    // Kept before the sign-out, because `bag()` gives the copy afterwards, and the payment must
    // arrive for the bag it was made from. The first payment for the copy is stopped; the second
    // goes through, as the guest has been told.
    const original = bag();
    await actions.userLoggedOut();
    await TestBed.inject(OloOrderingService).multiplePayments(original, card());
    expect(await failureOf(pay())).toBeInstanceOf(OrderInDoubt);
    expect((await pay()).id).toBeTruthy();
  });

  it('has its number although the answer takes longer than anybody waits', async () => {
    const ordering = TestBed.inject(OloOrderingService);
    let answer!: () => void;
    const slow = async () => {
      const order = await ordering.multiplePayments(bag(), card());
      // Holds back the answer after the order is already placed. `answer` is set only at this
      // point, so waiting for it below ensures that the clock moves on with the order on the
      // server.
      await new Promise<void>((resolve) => (answer = resolve));
      return order;
    };
    // Only these two are faked, so the app's waiting can run out in an instant while the date
    // stays real.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const placed = actions.checkout(card(), slow);
    await vi.waitFor(() => expect(answer).toBeDefined());
    await vi.advanceTimersByTimeAsync(30_000);
    answer();
    vi.useRealTimers();
    expect((await placed).id).toBeTruthy();
  });

  it('is a doubt for a guest who signs out before they hear of it, and whose bag is gone', async () => {
    await signIn();
    noteSentPayment(bag());
    await sandbox.set({ closedBag: 900 });
    await TestBed.inject(OloOrderingService).multiplePayments(bag(), card());
    await actions.userLoggedOut();
    expect([state().basket, state().alertContent?.title]).toEqual([null, 'Error.order_not_confirmed']);
  });

  // The bag and its order belong to the guest who leaves. No request for a new bag may follow, and
  // a later search for the paid bag must end in doubt, not hand that order to whoever uses the app
  // next.
  it('leaves nothing to copy, or to tell the next guest, when the guest signs out before they hear of it', async () => {
    await signIn();
    const paid = bag();
    noteSentPayment(paid);
    await TestBed.inject(OloOrderingService).multiplePayments(bag(), card());
    const begun = () => sandbox.requests('POST', '/api/olo/baskets/create');
    const before = await begun();
    await actions.userLoggedOut();
    expect([state().basket, state().lastSessionOrder]).toEqual([null, null]);
    expect(await begun()).toHaveLength(before.length);
    expect(await failureOf(actions.findOrder(paid))).toBeInstanceOf(OrderInDoubt);
  });

  it('is not called "already placed" by a read that meets it', async () => {
    await pay();
    await actions.getBasket(true);
    expect(state().openAlert).toBeFalsy();
  });

  it('stays to be confirmed, and its bag is not copied, when the session turns out to be over', async () => {
    await signIn();
    // Refuses the profile requests only, so the payment still succeeds and the end of the session
    // shows up afterwards, when the confirmation page is viewed.
    await sandbox.fault({ path: '/api/profiles/**', status: 401, times: null });
    const order = await pay();
    TestBed.inject(Location).go('/order/confirmation');
    actions.viewedConfirmationPage(); // the points are read behind it
    await vi.waitFor(() => expect(state().authentication).toBeNull());
    // The order must outlast the sign-out that the 401 brings about, or the confirmation page
    // would have nothing to show.
    expect(state().lastSessionOrder?.orderResponse?.id).toBe(order.id);
    await vi.waitFor(() => expect(state().basket).toBeNull());
  });
});
