/*
 * Runs OrderService and the app state against a running sandbox of the ordering service: reading
 * past orders, starting a bag from one, changing, cancelling and saving orders, and filling a bag
 * from products. One sandbox serves the whole file and is reset before each test; then the guest
 * signs in and the orders are read, so that tests can pick theirs from the state. Failures are
 * planted as faults, the guest's answers are queued beforehand, and the sandbox's requests and
 * records show what really reached it.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../../testing/facade-providers';
import { failureOf } from '../../../../testing/failure-of';
import { RunningSandbox } from '../../../../testing/running-sandbox';
import { ResponseCacheService } from '../../../api/cache/response-cache-service';
import { ApiHelper } from '../../../api/request/api-helper';
import { provideInterfaceKit } from '../../../shell/start/interface-kit';
import type { AlertContent } from '../../models/screens/alert-content';
import { BasketProduct } from '../../models/basket/basket-product';
import { Login } from '../../models/guests/login';
import { findProductByProperty } from '../../models/menu/menu-search';
import type { Order } from '../../models/orders/order';
import { PaymentBillingAccount } from '../../models/payment/payment-billing-account';
import { DeliveryAddress } from '../../models/places/delivery-address';
import { AppStateActions } from '../../state/actions/app-state-actions';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { OrderService } from './order-service';

let sandbox: RunningSandbox;
let service: OrderService;
let actions: AppStateActions;
/** What the guest presses in the alerts to come: true for the main button. */
let answers: boolean[];
/**
 * The alerts opened so far, oldest first, so `at(-1)` is the one the guest saw last.
 */
let alerts: AlertContent[];

const state = () => TestBed.inject(AppStateSelectors).snapshot;
/**
 * Takes the first recent order that fits; the tests rely on the sandbox's data holding one.
 */
const orderOf = (matches: (order: Order) => boolean) => state().recent!.find(matches)!;
/**
 * Asks the sandbox and not the app's state, so a test sees what was really stored.
 */
const statusOf = async (order: Order) => (await sandbox.record('order', order.id!)).status;

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  TestBed.configureTestingModule({ providers: [facadeProviders, provideInterfaceKit(), provideTranslateService()] });
  vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  actions = TestBed.inject(AppStateActions);
  service = TestBed.inject(OrderService);
  answers = [];
  alerts = [];
  // Answers within the same call. An alert with a callback uses up one answer; one without leaves
  // the queue as it is. When no answer is left, the callback gets an object, as if the alert had
  // been dismissed. That object is truthy, so code that doesn't compare with true would take it
  // for a yes.
  vi.spyOn(actions, 'openAlertModal').mockImplementation((alert) => {
    alerts.push(alert);
    alert.callback?.(answers.shift() ?? { role: 'backdrop' });
  });
  // The spies must be in place by now, and the refresh must follow the sign-in, as the orders are
  // this guest's.
  await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
  await service.doRefresh();
});

it('misses no past orders but those of a store that can’t be read, and has these the next time', async () => {
  const readAgain = async () => {
    TestBed.inject(ApiHelper).forgetAnswered();
    await service.doRefresh();
    return state().recent!.map(({ id }) => id);
  };
  const all = state().recent!;
  // Other orders may come from the same store, so the expected list leaves out all orders with
  // this `vendorid`, not just the last one.
  const { vendorid } = all.at(-1)!;
  TestBed.inject(ResponseCacheService).forgetAll();
  // A fault is used up by the request it meets, which is why the second reading finds every order
  // again without a reset.
  await sandbox.fault({ method: 'GET', path: '/api/olo/users/faves', status: 500 });
  await sandbox.fault({ method: 'GET', path: `/api/stores/${vendorid}`, status: 500 });
  expect(await readAgain()).toEqual(all.filter((order) => order.vendorid !== vendorid).map(({ id }) => id));
  expect(await readAgain()).toEqual(all.map(({ id }) => id));
});

it('reorders without what is sold out, once the guest agrees', async () => {
  const order = orderOf(({ products }) => products!.length === 2);
  // For a refusal with the number 224, `processCreateBasketError` asks whether to go on without
  // the missing products.
  await sandbox.fault({ method: 'POST', path: '/api/olo/baskets/createfromorder', num: 224 });
  const refusal = await failureOf(service.createBasketFromOrder(order));

  answers = [false];
  await service.processCreateBasketError(refusal, order);
  expect(state().basket).toBeFalsy();

  answers = [true];
  await service.processCreateBasketError(refusal, order);
  expect(alerts.at(-1)!.description![0]).toMatch(/unavailable.*Would you like to proceed\?$/);
  const requests = await sandbox.requests('POST', '/api/olo/baskets/createfromorder');
  // Exactly two requests: the refused one, and the one sent after the yes with
  // `ignoreunavailableproducts` set. The no in between sent nothing.
  expect(requests).toMatchObject([false, true].map((ignores) => ({ body: { ignoreunavailableproducts: ignores } })));
  expect(state().basket!.vendorid).toBe(order.vendorid);
});

it('tells a guest who agreed to go on when that fails too', async () => {
  const order = orderOf((other) => other.isInStorePickup());
  await sandbox.fault({
    method: 'POST',
    path: '/api/olo/baskets/createfromorder',
    num: 919,
    message: 'Closed for today.',
  });
  // Covers the question only; the alert about the second failure finds the queue empty.
  answers = [true];
  await service.processCreateBasketError({ num: 224, message: 'Sold out.' }, order);
  expect(alerts.at(-1)!.description).toEqual(['Closed for today.']);
});

it('asks before the request when the order itself says what is missing', async () => {
  const order = orderOf(({ products }) => products!.length === 2);
  // With this list filled, the service refuses by itself with the number 250, and the sandbox must
  // see no request at all.
  order.unavailableproducts = order.products;
  const names = order.products!.map((line) => line.name).join(',');
  expect(await failureOf(service.createBasketFromOrder(order))).toMatchObject({
    num: 250,
    message: `The following item(s) are currently unavailable: ${names}. Would you like to proceed without them?`,
  });
  expect(await sandbox.requests('POST', '/api/olo/baskets/createfromorder')).toEqual([]);
});

it('begins one bag for two presses', async () => {
  const order = orderOf((other) => other.isInStorePickup());
  // Both calls start before either has its answer, as with a quick double press.
  await Promise.all([service.createBasketFromOrder(order), service.createBasketFromOrder(order)]);
  expect(await sandbox.requests('POST', '/api/olo/baskets/createfromorder')).toHaveLength(1);
});

it('cancels an order only on a clear yes, and says when it is too late', async () => {
  const order = orderOf(({ iseditable }) => !!iseditable);
  expect(await service.cancelOrder(order)).toBe(false); // the alert was closed
  answers = [false];
  expect(await service.cancelOrder(order)).toBe(false);
  expect(await statusOf(order)).toBe('Scheduled');

  answers = [true];
  await sandbox.fault({ path: '/api/olo/orders/*/cancel', num: 918 });
  expect(await service.cancelOrder(order)).toBe(false);
  expect(alerts.at(-1)!.description).toEqual(['It is too late to change this order.']);

  answers = [true];
  // The fault was spent on the attempt before, so the same order can be cancelled now.
  expect(await service.cancelOrder(order)).toBe(true);
  expect(await statusOf(order)).toBe('Canceled');
});

it('asks before an order to be changed replaces a bag', async () => {
  const order = orderOf(({ iseditable }) => !!iseditable);
  // The bag must come from another order than the one to be changed, or the test couldn't tell
  // whether it was replaced.
  await actions.createBasketFromOrder(orderOf((other) => other.isInStorePickup() && other !== order));
  const bag = state().basket!.id;
  answers = [false];
  expect(await service.modifyOrder(order)).toBe(false);
  expect(state().basket!.id).toBe(bag);

  answers = [true];
  expect(await service.modifyOrder(order)).toBe(true);
  expect(state().basket!.products.map((line) => line.name)).toEqual(order.products!.map((line) => line.name));
});

it('gives a reopened order its own code and typed tip again, and names what it goes without', async () => {
  const texts = TestBed.inject(TranslateService);
  // Without a text for this key the translation would give back the key itself, and the names
  // couldn't be checked.
  texts.setTranslation('en', { Order: { reopened_order_lacks: 'Without {{names}}' } });
  texts.use('en');
  // Picked before the new order is placed, so that it is surely a different one.
  const older = orderOf(({ iseditable }) => !!iseditable);
  await actions.getLocation(1001);
  await actions.addToBasket([{ productid: 1_001_027, quantity: 3, choices: [] }]);
  await actions.setDispatchAddress(new DeliveryAddress({ streetaddress: '12 Juniper Lane', zipcode: '43091' }));
  await actions.setTimeWanted(state().basket!.getCurrentTime().add(1, 'day'));
  await actions.applyCoupon('SAVE5');
  await actions.applyTip(null, 4, false);
  // Built after the coupon and the tip, so that the amount is the bag's total as it stands at
  // checkout.
  const card = { billingmethod: 'creditcardtoken', token: 'pm_ok_visa_1111', amount: state().basket!.total };
  const placed = await actions.checkout({ billingaccounts: [new PaymentBillingAccount(card)] });
  placed.coupon = null; // only the bag is sure to tell it

  expect(await service.modifyOrder(placed)).toBe(true);
  expect(state().basket).toMatchObject({ reopenedOrder: placed.id, coupon: { couponcode: 'SAVE5' }, tip: 4 });
  // Nothing was lost in reopening, so the guest isn't told anything.
  expect(alerts).toEqual([]);

  // The bag reopened above is still there, so the question about replacing it comes first and uses
  // this answer.
  answers = [true];
  // The order now claims a code and a reward that its reopened bag won't have. Both are named in
  // the alert, the reward before the code.
  Object.assign(older, { coupon: { couponcode: 'SUMMER' }, appliedrewards: [{ label: 'Free Fries' }] });
  expect(await service.modifyOrder(older)).toBe(true);
  // The code and the tip of 4 from the bag before must not carry over either.
  expect(state().basket).toMatchObject({ reopenedOrder: older.id, coupon: null, tip: 0 });
  expect(alerts.at(-1)!.description).toEqual(['Without Free Fries, SUMMER']);
});

it('knows a saved order again by its name', async () => {
  const order = orderOf(({ vendorid, products }) => vendorid === 1003 && products!.length === 2);
  expect(await service.findAssociatedFav(order)).toBeNull();
  answers = [true];
  // `favoriteThisOrder` takes the name from the state and not as an argument, so it has to be set
  // before the call.
  actions.setFavoriteName('Movie Night');
  expect(await service.favoriteThisOrder(order)).toBe('Movie Night');
  expect(await service.findAssociatedFav(order)).toBe('Movie Night');

  answers = [true];
  expect(await service.deleteFavoriteOrder('Movie Night')).toBe(true);
  expect(await service.findAssociatedFav(order)).toBeNull();
});

it('deletes the meant one of two favourites with the same name', async () => {
  // The name alone can't tell these two apart, so the second is passed along with it.
  const [first, second] = state().favoriteOrders!.filter(({ name }) => name === 'Game Night');
  answers = [true];
  await service.deleteFavoriteOrder('Game Night', second);
  const ids = state().favoriteOrders!.map(({ id }) => id);
  expect([ids.includes(first.id), ids.includes(second.id)]).toEqual([true, false]);
});

it('takes along what the menu still has, and names the rest', async () => {
  const order = orderOf(({ vendorid, products }) => vendorid === 1001 && products!.length === 2);
  const [kept, gone] = order.products!.map((line) => line.name!);
  await actions.getLocation(1001);
  const { selectedMenu, selectedLocation: location } = state();
  // Renames the product in the menu that the state holds. The order's line keeps the old name and
  // so no longer finds its product there.
  findProductByProperty('name', gone, selectedMenu)!.name = 'Something new';
  await service.getNonTransferableItems({ order, location: location!, selectedMenu, favoriteTab: false, products: [] });
  expect(state().basket!.products.map((line) => line.name)).toEqual([kept]);
  // The alert may open after the call has resolved, so the test waits for it.
  await vi.waitFor(() => expect(alerts.at(-1)?.description![0]).toContain(gone));
  expect(order.success).toBe('Order.basket_updated_message');
});

it('fills a new bag from a list of products, or says what the store refuses', async () => {
  const store = orderOf(({ vendorid }) => vendorid === 1003).restaurant!;
  const soup = new BasketProduct({ productid: 1_003_032, quantity: 1 });
  await service.createBasketFromProductList([soup], store);
  expect([state().basket!.vendorid, state().basket!.products.length, alerts]).toEqual([1003, 1, []]);

  // An order with several choices on one line, to show that the choices reach the new bag along
  // with the products.
  const { restaurant, products } = orderOf((order) => order.products!.some(({ choices }) => choices.length > 1));
  // The soup still lies in the bag, and the guest has to agree to lose it.
  answers = [true];
  await service.createBasketFromProductList(products!, restaurant);
  expect(alerts.splice(0)).toHaveLength(1); // the soup is given up
  const choicesOf = (lines: BasketProduct[]) => lines.map(({ name, choices }) => [name, choices.length]);
  expect([choicesOf(state().basket!.products), alerts]).toEqual([choicesOf(products!), []]);

  await service.createBasketFromProductList([new BasketProduct({ productid: 5, quantity: 1 })]);
  // Any text will do, as the wording of the refusal isn't fixed here; what counts is that the bag
  // keeps its products.
  expect(alerts.at(-1)!.description![0]).toMatch(/\w/);
  expect(state().basket!.products.length).toBe(products!.length);
});
