/*
 * Drives the site header in a real document, with the app's store and router but with faked reward
 * requests, dialogs and window opening. Each test calls start with an address, then changes state
 * through dispatch or acts through click and press, and reads the outcome from the DOM or the
 * fakes. Timers are fake throughout, so tests move the time on themselves wherever the header
 * works with a delay.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { RouteConfigLoadStart, Router, provideRouter } from '@angular/router';
import type { Subject } from 'rxjs';
import { Basket } from '../../../core/models/basket/basket';
import { User } from '../../../core/models/guests/user';
import { environment } from '../../../core/settings/environment';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { EventStateSelectors } from '../../../core/state/event-state-selectors';
import { StateDispatcher } from '../../../core/state/state-dispatcher';
import { provideAppStore } from '../../../core/state/store/provide-app-store';
import { DialogOpener } from '../../../ui/dialog/dialog-opener';
import { CustomNavbarComponent } from './custom-navbar-component';

const bag = new Basket({ id: 'b1', products: [{ id: 1 }, { id: 2 }] });
/**
 * A basket that exists but holds nothing: the header has to treat it differently from a filled
 * one.
 */
const restored = new Basket({ id: 'b1', products: [] });

describe('The site header', () => {
  // The fakes live as long as the suite; clearing them after each test drops their recorded calls
  // and keeps their implementations.
  const getPurchasableRewards = vi.fn(() => Promise.resolve());
  const open = vi.fn();
  const openDialog = vi.fn(async (_options: { componentProps: object }) => ({}));
  let fixture: ComponentFixture<CustomNavbarComponent>;

  // Change detection runs right after the dispatch, so that the next expectation reads the updated
  // header.
  const dispatch = (type: string, payload?: unknown) => {
    TestBed.inject(StateDispatcher).dispatch(type, payload);
    fixture.detectChanges();
  };
  const find = <T extends HTMLElement>(selector: string) => fixture.nativeElement.querySelector(selector) as T;
  const click = (selector: string) => {
    find(selector).click();
    fixture.detectChanges();
  };
  // A synthetic Tab doesn't move the focus by itself, so any move seen afterwards is the header's
  // own doing. The event bubbles from the focused element, so listeners further up receive it.
  const press = (key: string, shiftKey = false) =>
    (document.activeElement ?? document.body).dispatchEvent(
      new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true }),
    );

  const start = async (address = '/menu') => {
    // Sets the browser's address before the header exists, for code that reads it there; the
    // router follows only further down.
    history.replaceState(null, '', address);
    TestBed.configureTestingModule({
      imports: [CustomNavbarComponent],
      providers: [
        provideRouter([{ path: '**', children: [] }]),
        provideAppStore(),
        { provide: AppStateActions, useValue: { getPurchasableRewards } },
        { provide: DialogOpener, useValue: { open: openDialog } },
      ],
    });
    await TestBed.compileComponents();
    fixture = TestBed.createComponent(CustomNavbarComponent);
    // Elements can take the focus only while they are attached to the document.
    document.body.append(fixture.nativeElement);
    fixture.detectChanges();
    await TestBed.inject(Router).navigateByUrl(address);
    fixture.detectChanges();
  };

  beforeEach(() => {
    vi.useFakeTimers();
    vi.stubGlobal('open', open);
    localStorage.clear();
  });

  afterEach(() => {
    fixture.destroy();
    vi.unstubAllGlobals();
    vi.useRealTimers();
    vi.clearAllMocks();
    // The address outlives a test, so it is put back for the next one.
    history.replaceState(null, '', '/');
  });

  // The columns are the address, the basket, a part of the link's label, what opens and in which
  // target. "dialog" is a marker for the dialog, not an address. An empty basket leads straight to
  // the website, as no basket does.
  it.each([
    ['/menu', null, 'opens the catering ordering website', `${environment.cateringbaseUrl}/menu`, '_blank'],
    ['/menu', restored, 'opens the catering ordering website', `${environment.cateringbaseUrl}/menu`, '_blank'],
    ['/menu', bag, 'because your bag has items', 'dialog', null],
    ['/location/elm-catering/menu', bag, 'because your bag has items', 'dialog', null], // a repeated order
  ])('leads to catering from %s', async (address, basket, label, opened, target) => {
    await start(address);
    if (basket) dispatch('SET_BASKET', basket);
    click('[aria-label^="Catering"]');
    const link = find<HTMLAnchorElement>('.dropdown a');
    expect(link.getAttribute('aria-label')).toContain(label);
    link.click();
    if (opened === 'dialog') {
      // The dialog may open some time after the click, so the expectation is repeated until it
      // holds.
      await vi.waitFor(() => expect(openDialog.mock.lastCall?.[0].componentProps).toEqual({ isCateringMenu: false }));
    } else {
      // Only the address and the target are compared; further arguments don't matter here.
      expect(open.mock.calls.map(([url, where]) => [url, where])).toEqual(opened ? [[opened, target]] : []);
    }
    // Sent in every case, whether the website or the dialog opens.
    expect(TestBed.inject(EventStateSelectors).snapshot.genericTrackingEvent).toMatchObject({
      event_name: 'catering_order_entry',
      params: { entry_location: 'Header - Catering Menu' },
    });
  });

  it('counts the bag, also before its store’s menu is known', async () => {
    await start();
    expect(find<HTMLButtonElement>('.c-navbar__bag').disabled).toBe(true);
    dispatch('SET_BASKET', restored);
    // An empty basket shows no count at all, not a "0".
    expect(find('.c-navbar__count')).toBeNull();
    dispatch('SET_BASKET', bag);
    expect(find('.c-navbar__count').textContent).toBe('2');
    expect(find('.c-navbar__bag').getAttribute('aria-label')).toBe('My bag, navigates to your bag page. 2 item(s)');
  });

  it('asks once a sign-in what points can buy, and again after a failure', async () => {
    await start();
    const signIn = async () => {
      dispatch('AUTHENTICATE', new User({ firstname: 'Dana' }));
      // Moving on by 0 ms lets pending promises settle, so that a failure is dealt with before the
      // next sign-in.
      await vi.advanceTimersByTimeAsync(0);
    };
    getPurchasableRewards.mockRejectedValueOnce(new Error('offline'));
    // The first request fails, the second sign-in asks again and succeeds, and the third asks no
    // more: two calls.
    for (let news = 0; news < 3; news++) await signIn();
    expect(getPurchasableRewards).toHaveBeenCalledTimes(2);
    // Signing out ends what was remembered, so the next sign-in makes the third call.
    dispatch('AUTHENTICATE', null);
    await signIn();
    expect(getPurchasableRewards).toHaveBeenCalledTimes(3);
  });

  it('keeps the focus in the open drawer and gives it back afterwards', async () => {
    await start();
    click('.c-navbar__auth');
    await vi.advanceTimersByTimeAsync(500);
    await vi.waitFor(() => {
      // The drawer may arrive later than the click, and the fixture has to be refreshed on each
      // try to show it.
      fixture.detectChanges();
      expect(find('app-navbar-drawer')).not.toBeNull();
    });
    const name = () => document.activeElement?.getAttribute('aria-label');
    expect(name()).toBe('Close menu');
    // Backwards from the first control the focus wraps to the last, and forwards from there to the
    // first again.
    press('Tab', true);
    expect(name()).toBe('Instagram, opens in new tab');
    press('Tab');
    expect(name()).toBe('Close menu');
    // The cast relies on the router's events being a Subject, which allows a single event to be
    // sent without a navigation. Loading a route must not close the drawer; the completed
    // navigation below must.
    (TestBed.inject(Router).events as Subject<unknown>).next(new RouteConfigLoadStart({})); // a page fetched ahead
    fixture.detectChanges();
    expect(find('.c-navbar__drawer').getAttribute('aria-hidden')).toBe('false');

    await TestBed.inject(Router).navigateByUrl('/order/finder');
    fixture.detectChanges();
    expect(find('.c-navbar__drawer').getAttribute('aria-hidden')).toBe('true');
    await vi.advanceTimersByTimeAsync(500);
    // Any element of the bar will do, as long as the focus isn't left in the hidden drawer.
    expect(find('.c-navbar__bar').contains(document.activeElement)).toBe(true);
  });

  it('leaves the focus of a page alone that moves it on navigation', async () => {
    await start();
    // Stands outside the header, like a search field on a page. The drawer was never open, so the
    // header has no focus to give back.
    const field = document.body.appendChild(document.createElement('input'));
    field.focus();
    await TestBed.inject(Router).navigateByUrl('/menu?search=fries');
    expect(document.activeElement).toBe(field);
    // The field was added by hand, so destroying the fixture wouldn't remove it.
    field.remove();
  });

  // Where no entry fits the address, nothing is marked and the call to order appears instead.
  it.each([
    ['/menu', 'Menu', false],
    ['/order/finder', 'Locations', false],
    ['/account/settings', undefined, true],
  ])('marks where the guest is: %s', async (address, selected, orderNow) => {
    await start(address);
    expect(find('.selected')?.textContent?.trim()).toBe(selected);
    expect(find('.c-navbar__cta') !== null).toBe(orderNow);
  });

  // The parameter needs a value to hide the header; an empty one leaves it visible.
  it.each([
    ['/menu?noHeader=1', false],
    ['/menu?noHeader=', true],
  ])('shows at %s: %s', async (address, shown) => {
    await start(address);
    expect(find('#navbar') !== null).toBe(shown);
  });
});
