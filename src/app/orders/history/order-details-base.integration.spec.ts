/*
 * Tests the logic of the order details through OrderDetailsComponent, whose template is empty,
 * against a sandbox that is reset before each test. The route is a BehaviorSubject, so a test
 * moves to another order by pushing a new parameter map and then waits for `orderBusy` before it
 * looks at the page. Alerts take their reply from `answers` and leave their title in `asked`, and
 * a spy records the navigations.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router, convertToParamMap } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { Login } from '../../core/models/guests/login';
import type { Order } from '../../core/models/orders/order';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { OrderDetailsComponent } from './order-details-component';

let sandbox: RunningSandbox;
let actions: AppStateActions;
let address: BehaviorSubject<ReturnType<typeof convertToParamMap>>;
/** What the guest presses in the alerts to come. */
let answers: boolean[];
let asked: string[];

const state = () => TestBed.inject(AppStateSelectors).snapshot;
const orderOf = (matches: (order: Order) => boolean) => state().recent!.find(matches)!;
const led = () => vi.mocked(TestBed.inject(Router).navigateByUrl).mock.calls.map(([to]) => to);

/**
 * The address is pushed before the component exists, so ngOnInit gets this id as soon as it
 * subscribes. The inputs are assigned before detectChanges, which is what runs ngOnInit.
 */
async function open(id: string, inputs: Partial<OrderDetailsComponent> = {}): Promise<OrderDetailsComponent> {
  address.next(convertToParamMap({ id }));
  const fixture = TestBed.createComponent(OrderDetailsComponent);
  Object.assign(fixture.componentInstance, inputs);
  fixture.detectChanges();
  // ngOnInit has started the load by now; waiting for it means that order, store, menu and
  // favourite have been dealt with.
  await fixture.componentInstance.orderBusy;
  return fixture.componentInstance;
}

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  address = new BehaviorSubject(convertToParamMap({}));
  TestBed.configureTestingModule({
    providers: [
      facadeProviders,
      provideInterfaceKit(),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { paramMap: address } },
    ],
  });
  vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  actions = TestBed.inject(AppStateActions);
  answers = [];
  asked = [];
  vi.spyOn(actions, 'openAlertModal').mockImplementation((alert) => {
    asked.push(alert.title!);
    // An alert without a prepared answer counts as declined.
    alert.callback?.(answers.shift() ?? false);
  });
  await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
  // orderOf searches the recent orders in the state, so they have to be loaded before a test
  // starts.
  await actions.getRecentOrders();
});

it('shows the order of the address with its store, menu and favourite, and follows the address', async () => {
  const saved = orderOf(({ products }) => products!.some((line) => line.choices.some(({ name }) => name === 'Extra')));
  const page = await open(saved.id!);
  expect([page.order?.id, page.selectedLocation?.id, page.selectedMenu?.id]).toEqual([saved.id, 1001, 1001]);
  expect([page.isFavorite, page.favoriteName]).toEqual([true, 'Friday Lunch']);
  expect(page.deliveryModeLocationMessage).toBe('Pickup Location');

  const curbside = orderOf((order) => order.isCurbside());
  // The same page instance gets a new id. The favourite's name must go back to empty, since this
  // order repeats none.
  address.next(convertToParamMap({ id: curbside.id }));
  await page.orderBusy;
  expect([page.order?.id, page.selectedLocation?.id, page.favoriteName]).toEqual([curbside.id, 1002, '']);
  expect(page.deliveryModeLocationMessage).toBe('Curbside Location');
  // A failed load would have led to the start, so an empty list also shows that both orders were
  // found.
  expect(led()).toEqual([]);
});

it('leaves for the start when there is no such order', async () => {
  const page = await open('unknown');
  expect([page.order, led()]).toEqual([null, ['/']]);
});

it('shows the order as cancelled once it is', async () => {
  const page = await open(orderOf(({ iseditable }) => !!iseditable).id!);
  // No answer is prepared, so cancelling is declined and the status stays. With true, the page
  // loads the order again, which is why `page.order` is read anew below.
  await page.cancelOrder(page.order!);
  expect(page.order!.status).toBe('Scheduled');
  answers = [true];
  await page.cancelOrder(page.order!);
  expect(page.order!.status).toBe('Canceled');
});

it('orders a delivery again to the same address, and gives up a filled bag only when the guest agrees', async () => {
  const delivery = orderOf((order) => order.isDispatch());
  // In a modal the address isn't followed; the id comes from the input.
  const page = await open('', { id: delivery.id!, isModalView: true });
  // Two presses at once: both pass the question about the bag, but the second finds a reorder
  // running and stops, so one request is sent.
  await Promise.all([page.checkIfBasket(page.order!), page.checkIfBasket(page.order!)]);
  expect(await sandbox.requests('POST', '/api/olo/baskets/createfromorder')).toHaveLength(1);
  expect(state().basket!.deliverymode).toBe('dispatch');
  expect(state().basket!.deliveryaddress!.streetaddress).toBe(delivery.deliveryaddress!.streetaddress);
  expect([asked, led().at(-1)]).toEqual([[], '/order/my-bag']);

  const bag = state().basket!.id;
  await page.checkIfBasket(page.order!);
  expect([asked, state().basket!.id]).toEqual([['Alert_Action.order_in_progress.title'], bag]);
  // Agreeing replaces the bag, which shows in its new id.
  answers = [true];
  await page.checkIfBasket(page.order!);
  expect(state().basket!.id).not.toBe(bag);
});
