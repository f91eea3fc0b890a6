/*
 * Builds the frame by hand in an injection context, without rendering its template, and drives it
 * through the real router and the app's store. Only the alert service and the two store actions
 * the frame calls are replaced, the latter by bare dispatches. The frame subscribes in its
 * constructor, so navigating or dispatching is enough to move its tabs and alerts; ngOnInit does
 * not run here.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { AlertContent } from '../../core/models/screens/alert-content';
import { User } from '../../core/models/guests/user';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { AlertService } from '../../ui/alert/alert-service';
import { TabsComponent } from './tabs-component';

describe('The tab frame', () => {
  const constructAlertModal = vi.fn(() => Promise.resolve('Closed'));
  let frame: TabsComponent;
  // Asks the test bed at each call, so it reaches the store of the running test.
  const dispatch = (type: string, payload?: unknown) => TestBed.inject(StateDispatcher).dispatch(type, payload);

  beforeEach(() => {
    localStorage.clear();
    constructAlertModal.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', children: [] }]),
        provideAppStore(),
        { provide: AlertService, useValue: { constructAlertModal } },
        {
          provide: AppStateActions,
          useValue: {
            closeAlertModal: () => dispatch('CLOSE_ALERT_MODAL'),
            shownModal: (name: string) => dispatch('SHOWN_MODAL', name),
          },
        },
      ],
    });
    frame = TestBed.runInInjectionContext(() => new TabsComponent());
  });

  // Angular does not destroy a frame made with new, so its subscriptions are ended by hand.
  afterEach(() => frame.ngOnDestroy());

  it.each([
    ['/menu', 'order'],
    ['/location/dayton/menu', 'order'],
    ['/my-rewards', 'home'],
    ['/order/my-rewards', 'home'],
    ['/account/settings', 'account'],
    ['/account/settings?force=1', undefined],
    ['/order/my-bag', undefined],
  ])('selects at %s the tab %s', async (address, id) => {
    await TestBed.inject(Router).navigateByUrl(address);
    expect(frame.tabs.filter((tab) => tab.selected).map((tab) => tab.id)).toEqual(id ? [id] : []);
  });

  it.each([
    [1023, '/menu', true],
    [1025, '/menu', false],
    [500, '/account/login', false],
  ])('at %i pixels on %s shows the tab bar: %s', async (width, address, shown) => {
    // Answers from the limit in the query: at 1024, a width of 1023 matches and 1025 does not. It
    // must stand before the navigation, whose end works out the tab bar.
    vi.stubGlobal('matchMedia', (query: string) => ({ matches: width <= Number(/max-width: (\d+)/.exec(query)?.[1]) }));
    await TestBed.inject(Router).navigateByUrl(address);
    expect(frame.tabBarShown).toBe(shown);
    vi.unstubAllGlobals();
  });

  it('leads guests without a session to their dashboard', async () => {
    const router = TestBed.inject(Router);
    const tap = async (id: string) => {
      frame.tabClick(frame.tabs.find((tab) => tab.id === id)!);
      // tabClick hands back no promise, so the test polls until no navigation is under way.
      await vi.waitFor(() => expect(router.navigated && !router.getCurrentNavigation()).toBe(true));
      return router.url;
    };
    expect([await tap('home'), await tap('scan')]).toEqual(['/account/dashboard', '/account/scan-receipt']);
    dispatch('AUTHENTICATE', new User({ firstname: 'Dana' }));
    expect(await tap('home')).toBe('/my-rewards');
  });

  it('shows an alert of the kind "once" once, and never leaves the state with an alert that is not there', async () => {
    const raise = async (alert: object) => {
      dispatch('OPEN_ALERT_MODAL', new AlertContent(alert));
      // An alert that is skipped must close in the state as well, or this wait would run out.
      await vi.waitFor(() => expect(TestBed.inject(AppStateSelectors).snapshot.openAlert).toBe(false), 10_000);
      return constructAlertModal.mock.calls.length;
    };
    const welcome = { title: 'Welcome', name: 'welcome', once: true };
    expect([await raise(welcome), await raise(welcome)]).toEqual([1, 1]);
    // Without a name there is nothing to remember, so the count goes on from 1 to 2 and 3.
    expect([await raise({ title: 'No name', once: true }), await raise({ title: 'No name', once: true })]).toEqual([
      2, 3,
    ]);
  });
});
