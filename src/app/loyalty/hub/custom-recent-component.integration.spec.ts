/*
 * Exercises the page with the recent orders, favourites and rewards tabs against a running
 * sandbox, with a guest really signed in. Before a test the sandbox is reset and the guest
 * authenticated; open() then creates the page at a chosen address. From there the tests dispatch
 * state or inject faults and watch what the page shows. Only the router is partly mocked, so that
 * the address can be set freely and navigation is recorded without happening.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { OrderService } from '../../core/flows/orders/order-service';
import { Login } from '../../core/models/guests/login';
import { Order } from '../../core/models/orders/order';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { CustomRecentComponent } from './custom-recent-component';

let sandbox: RunningSandbox;
let actions: AppStateActions;
/**
 * The mocked router url returns this, so it has to be set before the page is created; open() does
 * that.
 */
let address: string;

/**
 * Puts state in place directly, without a request to the sandbox.
 */
const dispatch = (type: string, payload: unknown) => TestBed.inject(StateDispatcher).dispatch(type, payload);

// One sandbox serves all the tests here, which is why it is reset before each of them.
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  TestBed.configureTestingModule({
    providers: [facadeProviders, provideInterfaceKit(), provideTranslateService(), provideRouter([])],
  });
  vi.spyOn(TestBed.inject(Router), 'url', 'get').mockImplementation(() => address);
  vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  actions = TestBed.inject(AppStateActions);
  // Signs in through the real actions, so that the state holds a guest before a page opens.
  await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
});

/**
 * Enters the page by hand, as there is no router outlet to call its Ionic hooks. The awaited tick
 * between the two renderings lets queued promise callbacks run, so the tabs are read after those
 * have taken effect.
 */
async function open(at: string) {
  address = at;
  const fixture = TestBed.createComponent(CustomRecentComponent);
  const page = fixture.componentInstance;
  page.ionViewWillEnter();
  fixture.detectChanges();
  await Promise.resolve();
  fixture.detectChanges();
  const tabs = Array.from<HTMLElement>(fixture.nativeElement.querySelectorAll('[role=tab]'));
  const selected = () => page.tabs.filter((tab) => tab.selected).map(({ id }) => id);
  return { fixture, page, tabs, selected };
}

// The last two rows show the fallback: an address that names no tab, or goes on after a tab's
// name, opens the recent orders.
it.each([
  ['/order/favorites', 'favorites'],
  ['/order/my-rewards', 'my-rewards'],
  ['/order/dashboard', 'recents'],
  ['/order/my-rewards/scan', 'recents'],
])('opens %s on the tab %s', async (at, tab) => {
  const { selected, page } = await open(at);
  expect([selected(), page.currentTab?.id]).toEqual([[tab], tab]);
});

it('keeps the tab that a returning guest picks at once', async () => {
  const { page, selected } = await open('/order/recents');
  page.onTabChange('favorites');
  page.ionViewWillLeave();
  page.ionViewWillEnter();
  page.onTabChange('favorites');
  // Gives whatever was delayed by entering the page time to run; it must not replace the guest's
  // pick.
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(selected()).toEqual(['favorites']);
});

it('lets arrow keys lead round the tabs', async () => {
  const { fixture, tabs, selected } = await open('/order/favorites');
  const press = (key: string) => {
    const event = new KeyboardEvent('keydown', { key, cancelable: true });
    // Looked up anew for each key, because the selection moves with the arrows.
    tabs.find((tab) => tab.getAttribute('aria-selected') === 'true')!.dispatchEvent(event);
    fixture.detectChanges();
    return [selected()[0], event.defaultPrevented];
  };
  // ArrowDown neither moves the selection nor has its default prevented. ArrowRight goes from
  // favorites to my-rewards, and ArrowLeft goes back.
  expect(['ArrowDown', 'ArrowRight', 'ArrowLeft'].map(press)).toEqual([
    ['favorites', false],
    ['my-rewards', true],
    ['favorites', true],
  ]);
});

it('shows the latest of many orders however old they are, and of a few only those of late', async () => {
  const refresh = vi.spyOn(TestBed.inject(OrderService), 'doRefresh');
  const { page } = await open('/order/recents');
  await refresh.mock.results[0].value; // or the guest's own orders would come in between
  // All date from 2020. With seven of them the page shows the first five; with the six that remain
  // after slice(1) it shows none, so the number of orders decides whether age matters.
  const old = Array.from(
    { length: 7 },
    () => new Order({ timeplaced: '20200101 12:00', restaurant: { utcoffset: -5 } }),
  );
  dispatch('RECENT', old);
  await vi.waitFor(() => expect(page.recentOrders).toEqual(old.slice(0, 5)));
  dispatch('RECENT', old.slice(1));
  await vi.waitFor(() => expect(page.recentOrders).toEqual([]));
});

it('says that there are no orders only once they were read', async () => {
  const { fixture, page } = await open('/order/recents');
  const saysNone = () => {
    // Renders first, because the check reads the DOM and not the page's fields.
    fixture.detectChanges();
    return !!fixture.nativeElement.querySelector('.empty-state');
  };
  // Looks every 10 ms until the guest's orders arrive, so a message that appeared too early would
  // be caught. The empty list dispatched afterwards must bring it up.
  while (!page.recentOrders.length) {
    expect(saysNone()).toBe(false);
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  dispatch('RECENT', []);
  await vi.waitFor(() => expect(saysNone()).toBe(true));
});

it('shows the rewards of a guest whose balance comes after the page', async () => {
  // Kept before the state is cleared, so that the same profile can be handed back once the page is
  // open.
  const { punchhUser } = TestBed.inject(AppStateSelectors).snapshot;
  dispatch('PUNCHH_USER', null);
  dispatch('WALLET_REWARDS', []);
  const { page } = await open('/order/my-rewards');
  dispatch('PUNCHH_USER', punchhUser);
  await vi.waitFor(() => expect(page.walletRewards?.length).toBeGreaterThan(0));
});

it('shows the rewards of a guest whose points come after the page could not read them', async () => {
  await sandbox.fault({ path: '/api/punchh/api2/mobile/users/balance', status: 500 });
  dispatch('PUNCHH_USER', null);
  dispatch('LOYALTY_POINTS', null);
  const read = vi.spyOn(actions, 'refreshWallet');
  const { page } = await open('/order/my-rewards');
  // The first read has to end without points before they are fetched again; otherwise the rewards
  // might come from that read.
  await read.mock.results[0].value;
  await actions.getPunchhUser();
  await vi.waitFor(() => expect(page.walletRewards?.length).toBeGreaterThan(0));
  // One read on opening and a second one once the points are there.
  expect(read).toHaveBeenCalledTimes(2);
});

it('says that the points could not be read, until they are', async () => {
  // Two faults cover the read on opening and the first press of the button; the second press gets
  // through and shows 640.
  await sandbox.fault({ path: '/api/punchh/api2/mobile/users/balance', status: 503, times: 2 });
  dispatch('PUNCHH_USER', null);
  dispatch('LOYALTY_POINTS', null);
  const { fixture } = await open('/order/my-rewards');
  const header: HTMLElement = fixture.nativeElement.querySelector('.c-hub__header');
  const shown = () => header.querySelector('.c-hub__points b')?.textContent;
  const tryAgain = () => {
    fixture.detectChanges();
    // Unread points must not pass for a balance of zero.
    expect(shown()).not.toBe('0');
    return header.querySelector<HTMLElement>('.c-hub__unread button')!;
  };
  for (let tries = 0; tries < 2; tries++) {
    // Waits until the button is there and no longer busy. While it is missing, the optional chain
    // gives undefined, which is not null, so the wait goes on.
    await vi.waitFor(() => expect(tryAgain()?.ariaBusy).toBeNull());
    tryAgain().click();
  }
  await vi.waitFor(() => {
    fixture.detectChanges();
    expect(shown()).toBe('640');
  });
});

it('counts the points that are left', async () => {
  const { page } = await open('/order/my-rewards');
  // Numeric text is taken as a number, so '2500' reads 2,500. Neither 12.5 nor null replaces it,
  // whereas 0 is a real balance and does.
  const shown = [1234567, '2500', 12.5, null, 0].map((currentPoints) => {
    dispatch('LOYALTY_POINTS', { currentPoints });
    return [page.loyaltyPoints, page.loyaltyPointsDisplay];
  });
  expect(shown).toEqual([
    [1234567, '1,234,567'],
    [2500, '2,500'],
    [2500, '2,500'],
    [2500, '2,500'],
    [0, '0'],
  ]);
});

it('leads away who is no longer signed in, but not from a page that was left', async () => {
  const { page } = await open('/order/recents');
  const { navigateByUrl } = TestBed.inject(Router);
  // Leaving comes before signing out, so the page no longer reacts to the change. It finds nobody
  // signed in when it is entered again, and navigates then.
  page.ionViewWillLeave();
  await actions.clearAuthentication(true);
  expect(navigateByUrl).not.toHaveBeenCalled();
  page.ionViewWillEnter();
  expect(navigateByUrl).toHaveBeenCalledWith('/');
});
