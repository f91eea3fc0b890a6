/*
 * Drives the checkout page's class against a running sandbox server, without rendering its
 * template. openCheckout() prepares a guest with a filled bag and an entered page; a case then
 * injects faults, mocks a service or moves the guest, presses the button and looks at three
 * things: the page's error, the router's calls and the payment requests that reached the server.
 * The sandbox is shared by all cases and reset at the start of each openCheckout(), so a case must
 * not set faults before that call.
 */
import { Location } from '@angular/common';
import { ChangeDetectorRef, ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { failureOf } from '../../../testing/failure-of';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { DineInPermissionService } from '../../bag/order-setup/dine-in-permission-service';
import { SharedComponentService } from '../../bag/order-setup/shared-component-service';
import { Basket } from '../../core/models/basket/basket';
import { Login } from '../../core/models/guests/login';
import { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { OrderInDoubt } from '../../core/state/actions/basket/order-in-doubt';
import { noteLeftOpen, noteSentPayment } from '../../core/state/actions/basket/sent-payment';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { RadarTripService } from '../../orders/arrival/radar-trip-service';
import type { PaymentMethodBase } from '../payment-method/payment-method-base';
import { CustomCheckoutComponent } from './custom-checkout-component';

const LINDEN_GROVE = 1001; // never closes
/**
 * Product ids here begin with the number of their store, 1001 and then 027, so a case at another
 * store has to name another product.
 */
const CHILI = { productid: 1_001_027, quantity: 1, choices: [] };
const NIGHT = 12 * 3_600_000;
/**
 * The asterisk takes the place of the basket's id; the same pattern counts payment requests and
 * sets faults on them.
 */
const SUBMITS = '/api/pci/submit/*';
/**
 * One navigation that replaces the checkout in the history, so going back doesn't lead to a bag
 * that was already ordered. Comparing the whole list also proves that nothing else was navigated
 * to.
 */
const CONFIRMED = [['/order/confirmation', { replaceUrl: true }]];

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

/** The page without its screen: each card container gets a chosen card with the token of the moment. */
async function openCheckout({ signedIn = false, mode = '', store = LINDEN_GROVE, line = CHILI } = {}) {
  // Wipes the traces of the case before, including its recorded requests and faults.
  await sandbox.reset();
  // Read at the moment of payment and not copied, so a case can change the token or the excess
  // between two presses.
  const card = { token: 'pm_ok_visa_1111', excess: 0 };
  const resume = new Subject<void>();
  const go = () => vi.fn().mockResolvedValue(true);
  const router = { navigateByUrl: go(), navigate: go(), currentNavigation: () => null, url: '' };
  // Runs in place of change detection, at the point where a real screen would create the payment
  // components. It uses page, which is declared further down, so it must not run before the page
  // has been injected.
  const mount = () => {
    for (const place of page.payments.containers ?? []) {
      // Saved accounts and other types stay without an instance; the form for a new card is what
      // pays.
      if (place.type !== 'creditcard' || place.billingSchemeAccount) continue;
      // Follows the current total, so the payment still fits after the bag's amount has changed;
      // an excess of 1 makes it one too many.
      const getAmount = () => page.basket!.total! + card.excess;
      const entry = () => ({ billingmethod: 'creditcardtoken', token: card.token, amount: getAmount(), tipportion: 0 });
      const form = { valid: true, controls: {} };
      place.instance = {
        ...{ type: 'creditcard', isSelected: true, paymentForm: form, creditCardForm: form, getAmount },
        ...{ isCreditCard: () => true, isGiftCard: () => false, isPrepaid: () => false, isPayInStore: () => false },
        ...{ valid: async () => true, submit: async () => entry(), resetCaptcha: () => undefined },
        getCheckoutOverrideFunc: () => null,
      } as unknown as PaymentMethodBase;
    }
  };
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideTranslateService(),
      CustomCheckoutComponent,
      { provide: ActivatedRoute, useValue: {} },
      { provide: Router, useValue: router },
      { provide: ModalController, useValue: {} },
      { provide: ElementRef, useValue: { nativeElement: document.body } },
      { provide: ChangeDetectorRef, useValue: { detectChanges: mount } },
      { provide: Platform, useValue: { is: () => false, resume } },
    ],
  });
  // The order of these steps matters: the session comes first so that the bag belongs to it, then
  // the store, then the product, then the mode.
  const actions = TestBed.inject(AppStateActions);
  const state = () => TestBed.inject(AppStateSelectors).snapshot;
  if (signedIn) await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
  await actions.getLocation(store);
  await actions.addToBasket([line]);
  if (mode) await actions.setDeliveryMode(mode);
  // Injected after the bag is ready, so the page finds a complete state when it is entered.
  const page = TestBed.inject(CustomCheckoutComponent);
  // Also used for a second entry. The containers and the form appear after requests to the server,
  // so it waits for both before it fills in the contact.
  const enter = async () => {
    page.ionViewWillEnter();
    await vi.waitFor(() => expect(page.payments.containers).not.toHaveLength(0));
    await vi.waitFor(() => expect(page.checkoutForm).not.toBeNull());
    const contact = { firstName: 'Ida', lastName: 'Moss', email: 'ida@example.com', phone: '(555) 234 5678' };
    page.checkoutForm!.patchValue(contact);
  };
  await enter();
  const submits = () => sandbox.requests('POST', SUBMITS);
  return { actions, state, page, card, router, resume, enter, submits };
}

// restoreAllMocks() brings back spied methods but not a plain property, so the app flag in the
// shared settings is put back by hand.
afterEach(() => {
  vi.restoreAllMocks();
  settingsStore.isMobileApp = false;
});

it('places one order however often the guest presses, and leaves them with an empty bag', async () => {
  const { state, page, router, submits } = await openCheckout();
  const ordered = state().basket!.id;
  expect(page.shouldDisableOrderButton()).toBe(false);
  // Three presses begin in the same turn, one of them past doSubmit(), so the guard has to hold in
  // submit() as well.
  await Promise.all([page.doSubmit(true), page.doSubmit(true), page.submit(true)]);
  // The first request is taken out, and whatever remains would be a second order.
  const [{ body }, ...more] = await submits();
  expect(more).toEqual([]);
  expect(body).toMatchObject({ firstname: 'Ida', contactnumber: '(555) 234 5678', usertype: 'guest' });
  expect(router.navigateByUrl.mock.calls).toEqual(CONFIRMED);
  // The new bag is fetched after the guest has moved on, so the case waits for it. Its id must
  // differ, or the guest would go on with the bag that was ordered.
  await vi.waitFor(() => expect(state().basket?.products).toEqual([]));
  expect(state().basket!.id).not.toBe(ordered);
  // The form kept for returning visits has to be forgotten after an order, or the next person
  // would see Ida's name.
  page.createForm(); // whoever comes next
  expect(page.checkoutForm!.value.firstName).toBeNull();
  // Nobody awaits the mailing list request, so it may arrive after doSubmit() has ended. One
  // request shows that the three presses also led to one sign-up.
  await vi.waitFor(async () => expect(await sandbox.requests('GET', '/api/punchh/eclub-guest-signup')).toHaveLength(1));
});

it('says why a card was refused, and takes another one for the same bag', async () => {
  const { page, card, router, submits } = await openCheckout();
  card.token = 'pm_declined_visa_0002';
  await page.doSubmit(true);
  expect(page.error).toContain('declined');
  // After a refusal the page must be free again, without any navigation, or the second press would
  // be ignored.
  expect([page.submitted, router.navigateByUrl.mock.calls]).toEqual([false, []]);
  card.token = 'pm_ok_visa_1111';
  await page.doSubmit(true);
  expect([page.error, router.navigateByUrl.mock.calls]).toEqual([null, CONFIRMED]);
  // One refused payment and one accepted payment, both for the same bag.
  expect(await submits()).toHaveLength(2);
});

it('says that an order may have been placed when a gateway gave up on its payment', async () => {
  const { page, router } = await openCheckout();
  // A 504 doesn't tell whether the payment went through, so the message must not say that it
  // failed.
  await sandbox.fault({ path: SUBMITS, status: 504, num: 999, message: 'Internal server error.' });
  await page.doSubmit(true);
  expect(page.error).toBe('Error.order_in_doubt');
  await page.doSubmit(true);
  expect([page.error, router.navigateByUrl.mock.calls]).toEqual([null, CONFIRMED]);
});

it('calls another press safe only while the bag is there', async () => {
  const { actions, state, page } = await openCheckout();
  // Empties the state while the order is under way and then fails in doubt. Without a bag another
  // press couldn't be matched to the first, so the text in the alert is a different one.
  vi.spyOn(actions, 'checkout').mockImplementation(() => {
    actions.clearBasket(); // as a sign-out does meanwhile
    return Promise.reject(new OrderInDoubt('Error.order_in_doubt'));
  });
  await page.doSubmit(true);
  expect(state().alertContent?.description).toEqual(['Error.order_unheard']);
});

it('never sends payments that come to more than the total', async () => {
  const { page, card, submits } = await openCheckout();
  // The payment becomes the total plus 1. The page has to notice this itself, since no request may
  // reach the server.
  card.excess = 1;
  await page.doSubmit(true);
  expect(page.error).toContain('amount');
  expect(await submits()).toEqual([]);
});

// With after set, the server handles the order and then drops the answer. The page has to find out
// by asking that the order exists.
it.each([true, false])('leads on when only the answer to the order was lost (signed in: %s)', async (signedIn) => {
  const { state, page, router, submits } = await openCheckout({ signedIn });
  await sandbox.fault({ path: SUBMITS, after: true, status: 502 });
  await page.doSubmit(true);
  expect([page.error, router.navigateByUrl.mock.calls]).toEqual([null, CONFIRMED]);
  // A signed-in guest's order can be read back with its id; for others no such record is there,
  // yet they are led on too.
  expect(!!state().lastSessionOrder?.orderResponse?.id).toBe(signedIn);
  await vi.waitFor(() => expect(state().basket?.isEmpty()).toBe(true));
  // One request proves that the page looked for the order instead of sending the payment again.
  expect(await submits()).toHaveLength(1);
});

it('does not tell a wallet’s sheet of an order that was never sent', async () => {
  const { page, submits } = await openCheckout();
  // An empty address makes the contact form invalid, so the order ends before anything is sent.
  // The wallet's handler must then fail, since a resolved promise would let the sheet show
  // success.
  page.checkoutForm!.patchValue({ email: '' });
  const [method] = page.payments.chosen;
  expect(await failureOf(page.getApplePayCheckoutHandler(method)('token', {}))).toBe('Payment not completed.');
  expect(await submits()).toEqual([]);
});

it('gives up a delivery whose address gets no answer, and says so', async () => {
  const { actions, page, submits } = await openCheckout();
  page.createDispatchForm();
  // A promise that never settles, as with a lost connection; a time limit in the page is the one
  // way out.
  vi.spyOn(actions, 'setDeliveryInstructions').mockReturnValue(new Promise(() => {}));
  // Just setTimeout is faked, so the clock and the sandbox's other work go on as usual while 30
  // seconds are skipped.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const attempt = page.doSubmit(true);
  await vi.advanceTimersByTimeAsync(30_000);
  vi.useRealTimers();
  await attempt;
  expect([page.submitted, page.error]).toEqual([false, 'Error.wallet.amount_unknown']);
  expect(await submits()).toEqual([]);
});

it('tells a guest whose session ends at the press that they must choose how and when again', async () => {
  const { state, page, router } = await openCheckout({ signedIn: true });
  // Both the payment and the renewal of the session are refused. If the renewal worked, the guest
  // would stay signed in and notice nothing.
  for (const path of [SUBMITS, '/api/profiles/refresh']) await sandbox.fault({ path, status: 401 });
  await page.doSubmit(true);
  await vi.waitFor(() => expect(state().alertContent?.description).toEqual(['Error.signed_out_bag']));
  expect(router.navigateByUrl.mock.calls).toEqual([]);
});

// Each row gives the alert titles expected and the way the session ends. In both, the payment has
// reached the server before the page hears of it, so no text may claim that the order wasn't
// placed.
it.each<[string, told: string[], signOut: (checkout: Awaited<ReturnType<typeof openCheckout>>) => Promise<void>]>([
  ['logs out in doubt of it', ['Alert'], ({ actions }) => actions.userLoggedOut()], // already placed
  [
    'is signed out while a page that was loaded anew looks for it',
    [],
    async ({ actions, state, page, router }) => {
      const path = '/api/olo/users/recentorders';
      // The page looks at the address to see that it was opened directly at the checkout, as after
      // a reload.
      vi.spyOn(TestBed.inject(Location), 'path').mockReturnValue('/order/checkout');
      page.ionViewDidLeave();
      page.basket = null;
      // Replaces the bag with a copy whose lines count as unread, the state a reload leaves
      // behind.
      actions.setBasket(new Basket({ ...state().basket!, linesUnread: true }));
      // The delay of 300 ms keeps the search for the order open long enough for the session to end
      // in the middle of it.
      await sandbox.fault({ path, delay: 300 });
      page.ionViewWillEnter();
      // Waits until the search has reached the server; signing out earlier would test another
      // order of events.
      await vi.waitFor(async () => expect(await sandbox.requests('GET', path)).toHaveLength(1));
      await actions.clearAuthentication(true);
      await vi.waitFor(() => expect(router.navigateByUrl.mock.calls).toEqual(CONFIRMED));
    },
  ],
])('does not call an order unplaced when the guest %s', async (_, told, signOut) => {
  const checkout = await openCheckout({ signedIn: true });
  const { actions, state, page } = checkout;
  const tell = vi.spyOn(actions, 'openAlertModalWith');
  // The next reading of the clock lies three hours back, so the payment noted below looks old.
  // Later readings are real again.
  vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() - 3 * 3_600_000);
  noteSentPayment(state().basket!);
  // Pays through the service and not through the page, so the server has the order while the page
  // knows just that a payment was sent.
  await TestBed.inject(OloOrderingService).multiplePayments(state().basket!, {
    billingaccounts: [new PaymentBillingAccount(await page.payments.chosen[0].submit())],
  });
  await signOut(checkout);
  await vi.waitFor(() => expect(tell.mock.calls.map(([title]) => title)).toEqual(told));
});

it.each(['a gift card can not be checked', 'the payment methods can not be loaded'])(
  'leads to the order when %s since a payment of before a reload has arrived',
  async (what) => {
    const { state, page, router } = await openCheckout();
    const ordering = TestBed.inject(OloOrderingService);
    const basket = state().basket!;
    noteSentPayment(basket);
    await ordering.multiplePayments(basket, {
      billingaccounts: [new PaymentBillingAccount(await page.payments.chosen[0].submit())],
    });
    const check = () => ordering.giftCardBalance(basket.id!, '6006111122220100', '1234', 12);
    const press = async () =>
      what.includes('gift') ? page.lookForOrder(await failureOf(check())) : page.initBillingSchemes(true);
    // Two failures arrive at once, yet the list of navigations may hold one entry.
    await Promise.all([press(), press()]);
    await page.checkoutBusy;
    expect(router.navigateByUrl.mock.calls).toEqual(CONFIRMED);
    // By now the basket on the page is another one. An answer about the old one must not navigate
    // a second time.
    await press(); // answered only when the guest has left and begun another bag
    await page.checkoutBusy;
    expect(router.navigateByUrl.mock.calls).toEqual(CONFIRMED);
  },
);

it('leaves the bag to a guest whose session ends at a gift card after a payment without an answer', async () => {
  const { state, page } = await openCheckout({ signedIn: true });
  const basket = state().basket!;
  // The notes say that a payment was sent and that its outcome stayed open. With 401 for the bag
  // and for the renewal the page can't look it up, so it keeps the product in the bag and asks the
  // guest to choose again.
  noteSentPayment(basket);
  noteLeftOpen(basket);
  for (const path of ['/api/olo/baskets/**', '/api/profiles/refresh']) await sandbox.fault({ path, status: 401 });
  const ordering = TestBed.inject(OloOrderingService);
  page.lookForOrder(await failureOf(ordering.giftCardBalance(basket.id!, '6006111122220100', '1234', 12)));
  await vi.waitFor(() => expect(state().alertContent?.description).toEqual(['Error.choose_again']));
  expect(state().basket?.products).toHaveLength(1);
});

it('leaves without a word a bag that is gone hours after its payment was sent', async () => {
  const { state, page, router } = await openCheckout();
  // Noted as three hours old, which makes this differ from a payment that may have just gone
  // through: the guest is taken to the menu, with no confirmation and no alert.
  vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() - 3 * 3_600_000);
  noteSentPayment(state().basket!);
  page.ionViewDidLeave();
  // With times set to null the fault stays in force, so repeated attempts to read the bag fail
  // too.
  await sandbox.fault({ path: '/api/olo/baskets/**', status: 400, num: 900, times: null });
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(router.navigateByUrl.mock.calls).toEqual([['/location/linden-grove/menu']]));
  expect(state().alertContent).toBeFalsy();
});

it('promises nobody that they pay once when only an earlier bag was paid for', async () => {
  const { page, router } = await openCheckout();
  // The notes carry the id of another basket, so they say nothing about the present one. The page
  // therefore shows 'order_unheard' and not 'order_in_doubt'.
  const earlier = new Basket({ id: 'ordered since' });
  noteSentPayment(earlier);
  noteLeftOpen(earlier);
  await page.doSubmit(true);
  expect(page.error).toBe('Error.order_unheard');
  await sandbox.fault({ path: '/api/olo/baskets/*/validate', status: 504 });
  await page.doSubmit(true);
  expect([page.error, router.navigateByUrl.mock.calls]).toEqual([null, CONFIRMED]);
});

it('asks for another time, on entry and at a press, while a catering order leaves the kitchen too little', async () => {
  // A rejection with null is how a closed dialog reports itself, so the page must neither show an
  // error nor order.
  const question = vi.spyOn(SharedComponentService.prototype, 'showOrderSetup').mockRejectedValue(null); // closed
  const { actions, page, submits } = await openCheckout({ store: 6001, line: { ...CHILI, productid: 6_001_065 } });
  await vi.waitFor(() => expect(question).toHaveBeenCalledOnce());
  await page.doSubmit(true);
  // One question came at entry and one at the press, and no payment was sent.
  expect([question.mock.calls.length, page.error, await submits()]).toEqual([2, null, []]);

  // Now the dialog is answered. For 24 hours of preparation the chosen time lies 24 * 60 - 10 =
  // 1430 minutes ahead.
  question.mockImplementation(async ({ neededPrepTimerHrs }) => {
    // the first time on offer, ten minutes later
    await actions.setTimeWanted(page.basket!.getCurrentTime().add(Number(neededPrepTimerHrs) * 60 - 10, 'minute'));
    return { confirmed: true };
  });
  await page.doSubmit(true);
  // The press that changed the time doesn't order. The next one does and asks no further question,
  // so the count stays at 3.
  expect([page.error, await submits()]).toEqual(['Error.time_changed', []]); // they haven't seen it yet
  await page.doSubmit(true);
  expect([question.mock.calls.length, (await submits()).length]).toEqual([3, 1]);
});

it('tells where the bag is now, before it orders there, when a look at another menu has moved it', async () => {
  const { actions, state, page, enter, submits } = await openCheckout();
  page.ionViewDidLeave();
  // Loading another location moves the bag there, which the guest on the checkout can't have
  // noticed.
  await actions.getLocation(1012); // never closes, either
  await enter();
  await page.doSubmit(true);
  // The press is spent on the message. Once the guest has answered it and the note has been read,
  // the next press orders.
  expect([state().alertContent?.description, await submits()]).toEqual([['Order.bag_moved'], []]);
  state().alertContent!.callback!(true);
  await actions.leftBehindRead();
  await page.doSubmit(true);
  expect(await submits()).toHaveLength(1);
});

it('orders no bag in doubt, and none for a time that the guest has not seen', async () => {
  const { actions, page, submits } = await openCheckout();
  const later = page.basket!.getCurrentTime().add(3, 'hour');
  // The server takes the new time but its answer is lost, and the two reads that follow fail as
  // well. For a while the page can't know which time the bag has.
  await sandbox.fault({ method: 'PUT', path: '/api/olo/baskets/*/timewanted', status: 504, after: true });
  await sandbox.fault({ method: 'GET', path: '/api/olo/baskets/*', status: 503, times: 2 });
  // Not awaited, so the first press falls into the middle of the change. failureOf() also takes
  // care of the rejection.
  const change = failureOf(actions.setTimeWanted(later));
  const errors = [];
  // The three presses come during the change, after it has failed, and when the bag can be read
  // again. The third finds the new time and shows it first; the fourth, below, may order.
  for (const ready of [null, change, null]) {
    await ready;
    await page.doSubmit(true);
    errors.push(page.error);
  }
  expect([errors, await submits()]).toEqual([
    ['Error.wallet.amount_unknown', 'Error.wallet.amount_unknown', 'Error.time_changed'],
    [],
  ]);
  await page.doSubmit(true);
  expect(await submits()).toHaveLength(1);
});

it('asks for a time when the restaurant closes while the guest fills in the form', async () => {
  const question = vi.spyOn(SharedComponentService.prototype, 'showOrderSetup').mockRejectedValue(null);
  const { page, submits } = await openCheckout();
  // Without calendars the store counts as closed, while the server's copy of the bag moves its
  // ready time to the next day. The page has to see at the press that the time on screen no longer
  // holds.
  page.selectedLocation!.calendars = [];
  const readytime = page.basket!.getCurrentTime().add(1, 'day').format('YYYYMMDD HH:mm');
  await sandbox.patch('basket', page.basket!.id!, { readytime, earliestreadytime: readytime });
  await page.doSubmit(true);
  expect([question.mock.calls.length, await submits()]).toEqual([1, []]);
});

it('sends no order for a guest who has gone back meanwhile', async () => {
  const { page, submits } = await openCheckout();
  const attempt = page.doSubmit(true);
  // Leaves in the same turn as the press, before any answer has arrived. The attempt must notice
  // this at a later step and stop before the payment.
  page.ionViewDidLeave();
  await attempt;
  expect(await submits()).toEqual([]);
});

it('has no bag until the new one is there, and leads to the order when it is loaded anew meanwhile', async () => {
  const { actions, state, page, router } = await openCheckout();
  const meanwhile: unknown[] = [];
  // Notes what the state holds when the new bag is asked for, and creates none. The null expected
  // below shows that the ordered bag is put away first.
  vi.spyOn(actions, 'createBasket').mockImplementation(async () => void meanwhile.push(state().basket));
  await page.doSubmit(true);
  expect([meanwhile, router.navigateByUrl.mock.calls]).toEqual([[null], CONFIRMED]);
  // Before and after the confirmation has been viewed, an entry without a bag still leads there,
  // as after a reload.
  for (const viewed of [false, true]) {
    actions.viewedConfirmationPage(viewed);
    page.ionViewWillEnter();
  }
  page.ionViewDidLeave(); // from now on they come back to it
  page.ionViewWillEnter();
  // The first call belongs to the order itself and is cut off. The two entries in the loop give
  // the confirmation; the entry after leaving gives '/'.
  const addresses = router.navigateByUrl.mock.calls.slice(1).map(([address]) => address);
  expect(addresses).toEqual(['/order/confirmation', '/order/confirmation', '/']);
});

it('takes a bag that is gone for an order only when a payment was sent', async () => {
  const { state, page, router } = await openCheckout();
  // Both validation and reading the bag fail for good. No payment was noted, so the server's words
  // are shown and no order is assumed.
  for (const path of ['/api/olo/baskets/*/validate', '/api/olo/baskets/*'])
    await sandbox.fault({ path, num: 209, message: 'Your basket has expired.', times: null });
  page.ionViewWillEnter();
  await vi.waitFor(() => expect(router.navigateByUrl.mock.calls).toEqual([['/location/linden-grove/menu']]));
  expect(state().alertContent).toMatchObject({ description: ['Your basket has expired.'], button: 'Continue' });
  expect([state().basket, state().lastSessionOrder]).toEqual([null, undefined]);
});

it('confirms a placed order though everything after it fails', async () => {
  const { state, page, router } = await openCheckout({ mode: 'dinein' });
  // The trip fails, the stored campaign data can't be parsed and no new bag can be created. None
  // of these may turn a paid order into an error.
  vi.spyOn(TestBed.inject(RadarTripService), 'startTrip').mockRejectedValue(new Error('no Radar'));
  sessionStorage.setItem('campaignAnalyticsData', '{damaged');
  await sandbox.fault({ method: 'POST', path: '/api/olo/baskets/create', status: 500 });
  await page.doSubmit(true);
  expect([page.error, router.navigateByUrl.mock.calls]).toEqual([null, CONFIRMED]);
  expect(state().basket).toBeNull(); // not the bag that was ordered
});

describe('a dine-in order in the phone app', () => {
  it('waits until the phone may follow the guest, and begins the trip before it is noted', async () => {
    const { state, page, resume, submits } = await openCheckout({ mode: 'dinein' });
    const service = TestBed.inject(DineInPermissionService);
    const granted = vi.spyOn(service, 'allPermissionsGranted').mockResolvedValue(false);
    // Even when the permission dialog fails, the page has to go on waiting for the guest's return.
    vi.spyOn(service, 'requiredDineInConditionalChecks').mockRejectedValue(new Error('store refused'));
    const trip = vi.spyOn(TestBed.inject(RadarTripService), 'startTrip').mockImplementation(async () => {
      // Checked inside the mock, at the moment the trip starts: the time must not be stored yet.
      expect(localStorage.getItem('dineInOrderPlacedTime')).toBeNull();
    });
    settingsStore.isMobileApp = true;

    const taps = [page.doSubmit(true), page.doSubmit(true)];
    // Gives both taps time to reach the wait for the phone's return; a resume sent earlier would
    // be missed.
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(await submits()).toEqual([]);
    granted.mockResolvedValue(true);
    // Wakes both taps. The first has been overtaken by the second, so one order is sent.
    resume.next();
    await Promise.all(taps);
    expect(await submits()).toHaveLength(1);
    const order = state().lastSessionOrder!.orderResponse!;
    expect(trip.mock.calls).toEqual([[order.oloid, order.id]]);
    expect(JSON.parse(localStorage.getItem('dineInOrderPlacedTime')!)).toMatchObject({ storeId: LINDEN_GROVE });
  });

  // Each row changes something between the tap and the return. The night is 12 hours, far beyond
  // the five minutes a tap holds.
  it.each<[string, (actions: AppStateActions) => unknown]>([
    ['changed to carry-out', (actions) => actions.setDeliveryMode('pickup')],
    ['was called away for a night', () => vi.spyOn(Date, 'now').mockReturnValue(Date.now() + NIGHT)],
  ])('is not placed by a tap from before the guest %s', async (_, happen) => {
    const { actions, page, resume, submits } = await openCheckout({ mode: 'dinein' });
    const service = TestBed.inject(DineInPermissionService);
    const granted = vi.spyOn(service, 'allPermissionsGranted').mockResolvedValue(false);
    vi.spyOn(service, 'requiredDineInConditionalChecks').mockResolvedValue();
    settingsStore.isMobileApp = true;
    const tap = page.doSubmit(true);
    await new Promise((resolve) => setTimeout(resolve, 20));
    await happen(actions);
    // The permissions are granted in the end, so they can't be the reason that no order is sent.
    granted.mockResolvedValue(true);
    resume.next();
    await tap;
    expect(await submits()).toEqual([]);
  });
});
