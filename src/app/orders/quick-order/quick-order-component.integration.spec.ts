/*
 * Runs the quick-order panel against a running sandbox with a guest signed in. `open` fills the
 * app state for a store before it creates the panel, and the tests compare what the panel shows
 * with that state, then change the state through the panel or the actions.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { Login } from '../../core/models/guests/login';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { QuickOrderComponent } from './quick-order-component';

let sandbox: RunningSandbox;
let actions: AppStateActions;

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  // The tests share one sandbox, and one of them deletes a favourite, so the reset has to come
  // before each sign-in.
  await sandbox.reset();
  TestBed.configureTestingModule({
    providers: [facadeProviders, provideInterfaceKit(), provideTranslateService(), provideRouter([])],
  });
  actions = TestBed.inject(AppStateActions);
  await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
});

async function open(store: number) {
  await actions.setLocation(store);
  await actions.getRecentOrders();
  await actions.getFavoriteOrders();
  const fixture = TestBed.createComponent(QuickOrderComponent);
  const announced = vi.fn();
  // The first `detectChanges` runs `ngOnInit`, which may already announce orders, so the listener
  // has to be there before it. The emitter is asynchronous; `whenStable` lets it deliver.
  fixture.componentInstance.willDisplay.subscribe(announced);
  fixture.detectChanges();
  await fixture.whenStable();
  return { panel: fixture.componentInstance, fixture, announced };
}

it('shows the last two orders and the first two favourites of the store', async () => {
  const { panel, announced } = await open(1001);
  const { recent, favoriteOrders } = TestBed.inject(AppStateSelectors).snapshot;
  // Canceled orders go before the cut to two, or one would take the place of an order that can be
  // shown.
  const here = recent!.filter(({ vendorid, status }) => vendorid === 1001 && status !== 'Canceled');
  expect(panel.recentOrders).toEqual(here.slice(0, 2));
  expect(panel.favoriteOrders).toEqual(favoriteOrders!.filter(({ vendorid }) => vendorid === 1001).slice(0, 2));
  expect(announced).toHaveBeenCalledWith(true);
});

it('empties the heart of an order whose favourite is deleted, and shows nothing once the guest has left', async () => {
  const { panel, fixture } = await open(1001);
  const hearted = panel.recentOrders.find(({ id }) => panel.getFavoriteState(id))!;
  // The guest declines the first question and agrees from then on, so the first tap must leave the
  // heart alone.
  vi.spyOn(actions, 'ask').mockResolvedValueOnce(false).mockResolvedValue(true);
  await panel.handleRecentFavoriting(hearted);
  expect(panel.getFavoriteState(hearted.id)).toBe(true);
  await panel.handleRecentFavoriting(hearted);
  // Hearts live in one map under both the order's id and the favourite's name; deleting has to
  // remove both keys.
  expect([panel.getFavoriteState(hearted.id), panel.getFavoriteState('Friday Lunch')]).toEqual([false, false]);
  await actions.clearAuthentication(true);
  fixture.detectChanges();
  expect([panel.recentOrders, panel.favoriteOrders]).toEqual([[], []]);
});

it('stays away where the guest has ordered nothing', async () => {
  // No order passes the store filter, so `showRecent` returns before it emits.
  const { panel, fixture, announced } = await open(1005);
  expect([panel.recentOrders, announced.mock.calls]).toEqual([[], []]);
  expect(fixture.nativeElement.children).toHaveLength(0);
});
