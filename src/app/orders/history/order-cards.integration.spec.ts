/*
 * Tests the cards for recent and favourite orders against a sandbox that is started once and reset
 * before each test. Before each test a guest signs in and the favourites, recent orders and menus
 * are loaded, so a test can pick an order by a property it needs instead of by an id. Navigation
 * and alerts are replaced by spies: a test scripts the guest's presses in `answers` and reads back
 * `alerts` and `led()`. The last test calls cateringItems directly and draws no card.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import type { AlertContent } from '../../core/models/screens/alert-content';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { BasketProduct } from '../../core/models/basket/basket-product';
import { Login } from '../../core/models/guests/login';
import { findProductByProperty } from '../../core/models/menu/menu-search';
import { Order } from '../../core/models/orders/order';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { cateringItems } from './catering-reorder';
import { CustomFavoriteOrderCardComponent } from './custom-favorite-order-card-component';
import { CustomRecentOrderCardComponent } from './custom-recent-order-card-component';

let sandbox: RunningSandbox;
let actions: AppStateActions;
/** What the guest presses in the alerts to come; anything but a boolean closes them. */
let answers: unknown[];
/**
 * Filled by the openAlertModal spy in the order the alerts are raised.
 */
let alerts: AlertContent[];

/**
 * Reads the snapshot anew at each call, so an expectation after an action sees what that action
 * left in the state.
 */
const state = () => TestBed.inject(AppStateSelectors).snapshot;
/**
 * The assertions only quiet the compiler: without a match this gives undefined, and the test fails
 * later, where the order is used.
 */
const orderOf = (matches: (order: Order) => boolean) => state().recent!.find(matches)!;
/**
 * The router's navigate() ends in navigateByUrl too, with a UrlTree; String() turns that into its
 * path, so both kinds of call compare as text.
 */
const led = () => vi.mocked(TestBed.inject(Router).navigateByUrl).mock.calls.map(([to]) => String(to));

/**
 * The order's own restaurant is the selected store unless `inputs` names another, because `inputs`
 * is spread last.
 */
function draw(order: Order, inputs: Partial<CustomRecentOrderCardComponent> = {}) {
  const fixture = TestBed.createComponent(CustomRecentOrderCardComponent);
  const all = { order, selectedLocation: order.restaurant, ...inputs };
  // Inputs are set before the first detectChanges, so that the card has its order when ngOnInit
  // runs.
  for (const [name, value] of Object.entries(all)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const element: HTMLElement = fixture.nativeElement;
  const texts = (css: string) => Array.from(element.querySelectorAll(css), (found) => found.textContent!.trim());
  return { card: fixture.componentInstance, fixture, element, texts };
}

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  TestBed.configureTestingModule({
    providers: [facadeProviders, provideInterfaceKit(), provideTranslateService(), provideRouter([])],
  });
  // Resolves to true, as a navigation that worked would, since the router has no routes here.
  vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  actions = TestBed.inject(AppStateActions);
  answers = [];
  alerts = [];
  // Answers at once, inside the call that raises the alert, and uses up one answer each time. With
  // none left the callback gets undefined, which is no boolean and so only closes the alert.
  vi.spyOn(actions, 'openAlertModal').mockImplementation((alert) => {
    alerts.push(alert);
    alert.callback?.(answers.shift());
  });
  // Signing in comes first, because the favourites and recent orders loaded next are this guest's.
  await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
  await actions.getFavoriteOrders();
  const orders = (await actions.getRecentOrders())!.payload!;
  await Promise.all(orders.map(({ restaurant }) => TestBed.inject(QuorvaLocationService).addMenu(restaurant!))); // as the page does
});

it('shows three lines of food, or all that the guest came for', () => {
  const order = new Order(orderOf(({ status }) => status === 'Completed'));
  const utensils = findProductByProperty('name', 'No Cutlery', order.restaurant!.menu)!;
  // Five lines of food, and the utensils put in front make six products. The folded card shows 3
  // lines and "+ 2", so the utensils count in neither number.
  order.products = Array.from({ length: 5 }, () => order.products![0]);
  order.products.unshift(new BasketProduct({ name: utensils.name, productId: utensils.id }));
  const folded = draw(order);
  // No translations are loaded, so a label shows as its key.
  expect([folded.texts('.lines li').length, folded.texts('.more')]).toEqual([3, ['+ 2 Order.more_items']]);
  expect(folded.texts('.foot button')).toEqual(['Order.order_again']);
  // A target equal to the order's own oloid draws the card unfolded: all five lines of food and
  // nothing left to count.
  const open = draw(order, { targetOloId: order.oloid! });
  expect([open.texts('.lines li').length, open.texts('.more')]).toEqual([5, []]);
  expect(open.texts('.details button')).toEqual(['Order.hide_order_details']);
  expect(open.texts('app-order-costs dt').at(-1)).toBe('Common.Labels.order_total');
});

it('offers to change a later order, and cancels it when the guest is sure', async () => {
  const { card, texts } = draw(orderOf(({ iseditable }) => !!iseditable));
  expect(texts('.foot button')).toEqual(['Order.modify_order', 'Order.cancel_order']);
  const cancelled = vi.fn();
  card.cancelled.subscribe(cancelled);
  // Each cancelOrder call takes one answer: the first is declined and must emit nothing, the
  // second is agreed to.
  answers = [false, true];
  await card.cancelOrder(card.order!);
  expect(cancelled).not.toHaveBeenCalled();
  await card.cancelOrder(card.order!);
  expect(cancelled).toHaveBeenCalledOnce();
});

it('fills the heart of an order that repeats a favourite, also when the favourites change', async () => {
  const saved = orderOf(({ products }) => products!.some((line) => line.choices.some(({ name }) => name === 'Extra')));
  const { card } = draw(saved);
  // The search for a matching favourite is asynchronous and may not be done when draw returns, so
  // pending microtasks get a turn first.
  await Promise.resolve();
  expect([card.isFavorite, card.favoriteName]).toEqual([true, 'Friday Lunch']);
  answers = [true];
  await card.handleFavorite(saved);
  expect([card.isFavorite, card.favoriteName]).toEqual([false, '']);
  // The replaced alert can't take typed text, so the name is put in the state before the guest
  // agrees to save.
  actions.setFavoriteName('Again');
  answers = [true];
  await card.handleFavorite(saved);
  expect([card.isFavorite, state().favoriteOrders!.some(({ name }) => name === 'Again')]).toEqual([true, true]);
});

it('leads on from a favourite that can no longer be had', async () => {
  const favorite = state().favoriteOrders!.find(({ products }) => products.some(({ disabled }) => disabled))!;
  const fixture = TestBed.createComponent(CustomFavoriteOrderCardComponent);
  fixture.componentRef.setInput('favoriteOrder', favorite);
  fixture.componentRef.setInput('storeInfo', favorite.restaurant);
  fixture.detectChanges();
  // The backdrop only closes the alert, true leads to the store's menu and false to the locations:
  // three alerts, but two navigations.
  answers = [{ role: 'backdrop' }, true, false];
  // Ends only because each call raises an alert that takes an answer.
  while (answers.length) await fixture.componentInstance.orderAgain(favorite.products);
  expect(alerts.map(({ title }) => title)).toEqual(['HEADS UP!', 'HEADS UP!', 'HEADS UP!']);
  expect(led()).toEqual([`/location/${favorite.restaurant!.slug}/menu`, '/location']);
});

it('gives up a filled bag only when the guest agrees', async () => {
  const { card } = draw(orderOf(({ status }) => status === 'Completed'));
  // There is no bag yet, so this reorder asks nothing and fills one; the next call finds it and
  // has to ask.
  await card.checkIfBasket(card.order!);
  expect([alerts.length, led()]).toEqual([0, ['/order/my-bag']]);
  const bag = state().basket!.id;
  answers = [false];
  await card.checkIfBasket(card.order!);
  expect([alerts[0].title, state().basket!.id]).toEqual(['Alert_Action.order_in_progress.title', bag]);
});

it('tells analytics of a line only what is known', () => {
  const { products } = orderOf(({ status }) => status === 'Completed');
  // Object.assign changes the product itself and returns it, so `line` is still the order's first
  // product.
  const line = Object.assign(products![0], {
    quantity: 2,
    categoryProduct: { chainproductid: 7, name: 'Burger Box', cost: 0, category: { name: 'Boxes' } },
  });
  expect(cateringItems([line], 1001)).toEqual([
    expect.objectContaining({ item_id: '7', item_category: 'Boxes', affiliation: '1001', quantity: 2 }),
  ]);
  // Although the product's cost is 0, the item carries no price at all instead of a price of 0.
  expect(cateringItems([line], null)[0]).not.toHaveProperty('price');
});
