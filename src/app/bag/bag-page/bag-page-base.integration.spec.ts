/*
 * Runs the bag page's logic against a sandbox server, with the real state and ordering services
 * behind it. The pages are created as plain providers without a template, so the tests call
 * Ionic's page events themselves and stub what only a rendered page would have. `openBag` resets
 * the server, chooses a store, fills the bag and enters the page. The tests then change the bag,
 * inject faults or replace the dialogs, and read the outcome from the alerts, the state and the
 * stubbed router.
 */
import { ChangeDetectorRef, Directive } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { failureOf } from '../../../testing/failure-of';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { DeliveryAddress } from '../../core/models/places/delivery-address';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { BasketProductsBase } from '../basket-card/basket-products-base';
import { SharedComponentService } from '../order-setup/shared-component-service';
import { BagPageBase } from './bag-page-base';
import { CustomBagComponent } from './custom-bag-component';

const LINDEN_GROVE = 1001; // never closes
const CHILI = { productid: 1_001_027, quantity: 1, choices: [] };
const HOME = { streetaddress: '12 Elm Street', city: 'Linden Grove', state: 'OH', zipcode: '43091' };
const NEARBY = { latitude: 40.06, longitude: -82.94, phonenumber: '6145550199' };

/**
 * The base class is abstract; an empty subclass lets the injector create it.
 */
@Directive()
class BagPage extends BagPageBase {}

@Directive()
class Lines extends BasketProductsBase {}

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

/**
 * The order matters: the store comes before the line, and both before the page, which leaves for
 * the menu when it finds no bag. `state` and `alert` are functions because each call has to read
 * the latest snapshot.
 */
async function openBag<T extends BagPageBase>(Page: new () => T, store = LINDEN_GROVE, line = CHILI) {
  await sandbox.reset();
  const navigateByUrl = vi.fn().mockResolvedValue(true);
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideTranslateService(),
      Page,
      Lines,
      { provide: ChangeDetectorRef, useValue: { markForCheck: () => undefined } },
      { provide: ActivatedRoute, useValue: {} },
      { provide: Router, useValue: { navigateByUrl, url: '/order/my-bag' } },
      { provide: ModalController, useValue: {} },
    ],
  });
  const actions = TestBed.inject(AppStateActions);
  const state = () => TestBed.inject(AppStateSelectors).snapshot;
  await actions.getLocation(store);
  await actions.addToBasket([line]);
  const page = TestBed.inject(Page);
  page.ionViewWillEnter();
  const alert = () => state().alertContent?.description;
  return { actions, state, page, alert, navigateByUrl };
}

it('lets a delivery through once it reaches the minimum of the store', async () => {
  settingsStore.validateMinimumDelivery = true;
  const { actions, page, alert, navigateByUrl } = await openBag(BagPage);
  await actions.makeDispatch(new DeliveryAddress({ ...HOME, ...NEARBY }));
  // Set on the page's own store, which the check compares with. One portion stays below 15, while
  // the four in the bag later on reach it.
  page.selectedLocation!.minimumdeliveryorder = 15;
  await page.validateBasket();
  // No translations are loaded, so the key itself comes back as the text.
  expect(alert()).toEqual(['Error.total_does_not_meet_requirement']);
  expect(navigateByUrl).not.toHaveBeenCalled();

  await actions.addToBasket([{ ...CHILI, quantity: 3 }]);
  expect(page.basket?.products).toHaveLength(2); // the page follows the bag again
  // The second call finds `paused` set by the first and returns at once, hence a single
  // navigation.
  await Promise.all([page.validateBasket(), page.validateBasket()]);
  expect(navigateByUrl.mock.calls).toEqual([['/order/checkout']]);
});

it('remembers until when a busy store takes no order for now, and leads nobody on who has left the page', async () => {
  const { state, page, alert, navigateByUrl } = await openBag(BagPage);
  await sandbox.fault({ path: '/api/olo/baskets/*/validate', status: 400, num: 210 });
  await page.validateBasket();
  expect(alert()).toHaveLength(1);
  const wanted = state().basket!.getTimeWanted().add(15, 'minute');
  // A precision of -4 allows a difference of less than 5 s, so the two times needn't stem from the
  // same instant.
  expect(state().orderVolumeErrorMoment!.valueOf()).toBeCloseTo(wanted.valueOf(), -4);

  const checks = page.validateBasket();
  // The check has already noted which visit it belongs to. Leaving closes that visit, and the
  // check stops when its answer arrives.
  page.ionViewDidLeave();
  await checks;
  expect(navigateByUrl).not.toHaveBeenCalled();
});

it('begins another bag at its top, and leaves the same one where the guest was', async () => {
  const { actions, page } = await openBag(CustomBagComponent);
  const scrollToTop = vi.fn();
  Object.assign(page, { content: { scrollToTop } });
  // `calls` picks the case and is also the sum of scrolls expected by then: none for the same bag,
  // one after a bag was cleared out of sight, a second after one was cleared in view.
  for (const calls of [0, 1, 2]) {
    if (calls === 2) actions.clearBasket(); // in sight of the guest, who has ordered it in another tab
    page.ionViewDidLeave();
    if (calls === 1) actions.clearBasket(); // as an order does
    await actions.addToBasket([CHILI]);
    page.ionViewWillEnter();
    expect(scrollToTop).toHaveBeenCalledTimes(calls);
  }
});

it('leads nobody on with food that they have not seen', async () => {
  const { actions, state, page, navigateByUrl } = await openBag(CustomBagComponent);
  const dialogs = vi.spyOn(TestBed.inject(SharedComponentService), 'showOrderSetup');
  const ordering = TestBed.inject(OloOrderingService);
  dialogs.mockImplementation(async () => {
    // The state changes while the dialog is open, so what the guest has seen must be noted before
    // it, not after.
    await actions.setAsap();
    return { confirmed: true };
  });
  // The line gets into the bag but its answer is lost, and the next two reads fail as well. The
  // page can't know the contents until `readBasket` finds two lines: the first one and this one.
  await sandbox.fault({ method: 'POST', path: '/api/olo/baskets/*/products/batch', after: true, status: 502 });
  await sandbox.fault({ method: 'GET', path: '/api/olo/baskets/*', status: 503, times: 2 });
  await failureOf(actions.addToBasket([CHILI]));
  await vi.waitFor(() => expect([page.isUnread, page.hasProducts]).toEqual([true, false]));
  await page.readBasket();
  expect([page.isUnread, page.basket?.products.length]).toEqual([false, 2]);

  // Goes past the state, which still holds two lines while the server has three.
  await ordering.addToBasket(state().basket!, [CHILI]); // in another window
  await page.checkout();
  expect(navigateByUrl).not.toHaveBeenCalled();
  expect(page.basket?.products).toHaveLength(3);
  // The first attempt stopped because the bag had changed and left all three lines in view, so
  // this one compares like with like.
  await page.checkout();
  expect(navigateByUrl).toHaveBeenCalledWith('/order/checkout');
});

it('leads on with all that the guest has tapped before, also when that is still on its way', async () => {
  const { state, page, navigateByUrl } = await openBag(CustomBagComponent);
  vi.spyOn(TestBed.inject(SharedComponentService), 'showOrderSetup').mockResolvedValue({ confirmed: true });
  const lines = TestBed.inject(Lines);
  const [line] = state().basket!.products;
  // Neither change is awaited. The checkout has to wait for both, and must not take the guest's
  // own step from 1 to 3 for a change made elsewhere.
  for (const value of [2, 3]) void lines.changeQuantity(line, { value, min: 1 });
  await page.checkout();
  expect(state().basket!.products[0].quantity).toBe(3);
  expect(navigateByUrl).toHaveBeenCalledWith('/order/checkout');
});

const SIDES_FOR_A_CROWD = { ...CHILI, productid: 6_001_065 };

// Each row holds a name, the store, the line, the dialogs expected as pairs of mode and hours of
// notice, and the address reached, if any.
it.each([
  ['restaurant', LINDEN_GROVE, CHILI, [['confirmDetails', null]], ['/order/checkout']],
  [
    'catering kitchen, on whatever site',
    6001,
    SIDES_FOR_A_CROWD,
    [
      ['confirmDetails', null],
      ['time', 2],
    ],
    undefined,
  ],
])('gives a store the notice that it needs: %s', async (_, store, line, asked, address) => {
  const { page, navigateByUrl } = await openBag(CustomBagComponent, store, line);
  const dialogs: unknown[] = [];
  vi.spyOn(TestBed.inject(SharedComponentService), 'showOrderSetup').mockImplementation(async (inputs) => {
    dialogs.push([inputs.currentMode, inputs['neededPrepTimerHrs']]);
    // Rejecting stands for a time dialog that is closed without a choice, which ends the attempt.
    return inputs.currentMode === 'time' ? Promise.reject(null) : { confirmed: false };
  });
  await page.checkout();
  expect(dialogs).toEqual(asked);
  // `lastCall` is undefined as long as nothing was called, which is what the kitchen's row
  // expects.
  expect(navigateByUrl.mock.lastCall).toEqual(address);
});

// Covers two moments: the checks are still running, and then they are done and the router is at
// the checkout already while this page can still be pressed.
it('asks nothing more of a guest who presses "Checkout" again while the first press leads on', async () => {
  const { page } = await openBag(CustomBagComponent);
  const ask = vi.spyOn(TestBed.inject(SharedComponentService), 'showOrderSetup').mockRejectedValue(null);
  page.paused = true;
  await page.checkout();
  page.paused = false;
  Object.assign(TestBed.inject(Router), { url: '/order/checkout' }); // its page is still sliding in
  await page.checkout();
  expect(ask).not.toHaveBeenCalled();
});
