/*
 * Plays the start of the app and the life of a tab against a real store, with a fake clock and
 * requests that fail after being noted by name. `localStorage` stands for what survives a restart
 * or what another tab wrote, and window and document events are sent by hand. Each test goes
 * through `load`, which attaches the loader's listeners, so events sent before it would be missed.
 * Time must be advanced past the loader's delays: 800 ms for the first requests, 500 ms for a
 * burst of events.
 */
import { TestBed } from '@angular/core/testing';
import { LastSessionOrder } from '../../models/orders/last-session-order';
import { User } from '../../models/guests/user';
import { settingsStore } from '../../settings/settings-store';
import { AppStateSelectors } from '../app-state-selectors';
import { StateDispatcher } from '../state-dispatcher';
import { AppStateLoader } from './app-state-loader';
import { provideAppStore } from './provide-app-store';

describe('AppStateLoader', () => {
  let requests: string[];
  // Notes the name at the moment of the call, so `requests` shows the order of calls even though
  // each of them fails.
  const request = (name: string) => () => {
    requests.push(name);
    return Promise.reject(new Error('offline'));
  };
  // `getLocation` is left out, hence the cast: the loader calls it only for a path such as
  // /location/elm/menu.
  const refreshes = {
    getGlobalMenu: request('menu'),
    refreshQuorvaUser: request('guest'),
    refreshBasket: request('basket'),
  } as never;

  async function load(): Promise<void> {
    TestBed.configureTestingModule({ providers: [provideAppStore()] });
    expect(await TestBed.inject(AppStateLoader).load(refreshes)).toBeNull();
  }

  beforeEach(() => {
    localStorage.clear();
    requests = [];
    vi.useFakeTimers({ now: 1_000_000_000 });
  });
  // The loader hides the body before it reloads, and the settings are shared by the whole module,
  // so both would leak into the next test.
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    document.body.hidden = false;
    delete settingsStore.isMobileApp;
    delete settingsStore.globalMenuId;
  });

  // The menu is asked for at once because `globalMenuId` is set. Guest and basket share one timer
  // at 800 ms, and neither waits for the other, so the failed guest request doesn't hold up the
  // basket.
  it('reads guest and basket soon after the start, failures or not', async () => {
    settingsStore.globalMenuId = 9;
    await load();
    expect(requests).toEqual(['menu']);
    await vi.advanceTimersByTimeAsync(800);
    expect(requests).toEqual(['menu', 'guest', 'basket']);
  });

  // With the usual offset of -5 it is noon at the store: 12:10 yesterday is long over, 07:10 today
  // is not. In the last row 17:00 UTC less 14 hours is 03:00, just the ready time, although at
  // noon it would look nine hours old. A signed-in member's order is kept without asking its age.
  it.each([
    ['placed yesterday', '20240114 12:00', '20240114 12:10', {}, false],
    ['of this morning', '20240115 07:00', '20240115 07:10', {}, true],
    ['for next week, or held until the guest comes', '20240114 12:00', '20240122 12:00', {}, true],
    ['that waits for its guest since last night', '20240114 18:00', null, { status: 'Pending Manual Fire' }, true],
    ['of a member who is signed in', '20240114 12:00', '20240114 12:10', { member: 'dana' }, true],
    ['of a member whose session has ended', '20240114 12:00', '20240114 12:10', { guest: 'dana' }, false],
    ['placed minutes ago, far to the west', '20240115 02:50', '20240115 03:00', { utcoffset: -14 }, true],
  ])('an order %s: is it there after the start?', async (_, timeplaced, readytime, about, isKept) => {
    const { status, member, guest, utcoffset = -5 } = about as Record<string, never>;
    vi.setSystemTime(new Date('2024-01-15T17:00:00Z')); // noon at most of the stores
    const orderResponse = { timeplaced, readytime, status, deliveryaddress: { city: 'Elm' } };
    TestBed.configureTestingModule({ providers: [provideAppStore()] });
    const order = new LastSessionOrder({ basket: { restaurant: { utcoffset } }, orderResponse, guest });
    if (member) TestBed.inject(StateDispatcher).dispatch('AUTHENTICATE', new User({ userguid: member }));
    TestBed.inject(StateDispatcher).dispatch('SET_LAST_SESSION_ORDER', order);
    // Drops the first store, so that the order can reach the second one only through
    // `localStorage`, as after a restart.
    TestBed.resetTestingModule();
    await load();
    // Looks for the city in the stored text itself: an order that is over must leave the storage,
    // not just the state.
    expect(localStorage.getItem('reduxStore')!.includes('Elm')).toBe(isKept);
  });

  // The limit itself still counts as a short pause: 300 s reads nothing, 301 s reads both.
  it.each([
    [300, []],
    [301, ['guest', 'basket']],
  ])('phone: after %i s in the background it reads %s', async (seconds, expected) => {
    settingsStore.isMobileApp = true;
    await load();
    await vi.advanceTimersByTimeAsync(800);
    requests = [];
    document.dispatchEvent(new Event('pause'));
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    document.dispatchEvent(new Event('resume'));
    // On resuming, the basket is asked for only after the guest request has ended; this lets the
    // pending promises run without moving the clock.
    await vi.advanceTimersByTimeAsync(0);
    expect(requests).toEqual(expected);
  });

  it.each([
    [true, undefined],
    [false, 'Dana'],
  ])('a page that the browser kept whole (%s) learns of a sign-out when it shows again', async (persisted, shown) => {
    await load();
    const dispatcher = TestBed.inject(StateDispatcher);
    dispatcher.dispatch('SET_BASKET', { id: 'bag' });
    // Kept from before the sign-in, to be put back below as if another tab had signed the guest
    // out.
    const signedOut = localStorage.getItem('reduxStore')!;
    dispatcher.dispatch('AUTHENTICATE', new User({ userguid: '1', firstname: 'Dana' }));
    // Writing to the storage sends no `storage` event to the window that writes, so only
    // `pageshow` can tell the page.
    localStorage.setItem('reduxStore', signedOut);
    window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted }));
    expect(TestBed.inject(AppStateSelectors).snapshot.authentication?.firstname).toBe(shown);
  });

  // The second row changes the name but keeps the `userguid` '1', so it is the same guest: the new
  // name is taken over and nothing is loaded.
  it.each([
    ['Sam', '2', 1],
    ['Dana, renewed', '1', 0],
  ])(
    'a page that slept while %s signed in is loaded anew only for another guest',
    async (firstname, userguid, loads) => {
      const reload = vi.fn();
      // Must be in place before `load`, which reads `pathname`; the spy takes the place of a real
      // reload.
      vi.stubGlobal('location', { pathname: '/order/recents', reload });
      await load();
      const dispatcher = TestBed.inject(StateDispatcher);
      dispatcher.dispatch('AUTHENTICATE', new User({ userguid, firstname }));
      const signedIn = localStorage.getItem('reduxStore')!;
      dispatcher.dispatch('SIGN_OUT');
      dispatcher.dispatch('AUTHENTICATE', new User({ userguid: '1', firstname: 'Dana' }));
      localStorage.setItem('reduxStore', signedIn);
      window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
      expect(TestBed.inject(AppStateSelectors).snapshot.authentication?.firstname).toBe(firstname);
      expect(reload).toHaveBeenCalledTimes(loads);
    },
  );

  it('takes over what another tab wrote only while hidden, and reads the basket once it shows again', async () => {
    await load();
    await vi.advanceTimersByTimeAsync(800);
    requests = [];
    TestBed.inject(StateDispatcher).dispatch('SET_BASKET', { id: 'old' });
    const oldValue = localStorage.getItem('reduxStore')!;
    const newValue = oldValue.replace('"old"', '"new"');
    const basketId = () => TestBed.inject(AppStateSelectors).snapshot.basket!.id;
    // Imitates a burst from another tab: the state's key first, then one that the loader has to
    // ignore, although it comes last. The wait of 500 ms lets the burst settle.
    const written = async () => {
      localStorage.setItem('reduxStore', newValue);
      window.dispatchEvent(new StorageEvent('storage', { key: 'reduxStore', oldValue, newValue }));
      window.dispatchEvent(new StorageEvent('storage', { key: 'order-start-time-old', newValue: '1' }));
      await vi.advanceTimersByTimeAsync(500);
    };
    await written();
    // The tab is in use, so its own basket stands, even though the storage already holds the new
    // one.
    expect(basketId()).toBe('old');

    window.dispatchEvent(new Event('blur'));
    // The loader takes the tab for hidden only when the blur has settled; without this wait the
    // next write would be ignored like the first.
    await vi.advanceTimersByTimeAsync(500);
    await written();
    // The new basket is in the state, but a hidden tab only marks it for reading and sends no
    // request yet.
    expect([basketId(), requests]).toEqual(['new', []]);

    // Both events fall within 500 ms, so only the focus counts, and the marked basket is read
    // once.
    window.dispatchEvent(new Event('blur'));
    window.dispatchEvent(new Event('focus'));
    await vi.advanceTimersByTimeAsync(500);
    expect(requests).toEqual(['basket']);
  });
});
