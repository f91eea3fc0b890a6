/*
 * Checks the store as pages use it, with its real reducers and both meta reducers, over the
 * browser's localStorage. Each open() builds a new store that reads the stored text as it starts,
 * so opening twice plays a reload. Another tab is played by putting its text into the storage and
 * dispatching STORAGE_UPDATED by hand. The storage outlives a page and is emptied before each
 * test; records come from functions, because rehydration changes them in place.
 */
import { TestBed } from '@angular/core/testing';
import { Basket } from '../../models/basket/basket';
import { Calendar } from '../../models/stores/calendar';
import { LastSessionOrder } from '../../models/orders/last-session-order';
import { linesKnown } from '../../models/basket/lines-known';
import { Menu } from '../../models/menu/menu';
import { OAuthToken } from '../../models/guests/oauth-token';
import { Restaurant } from '../../models/stores/restaurant';
import { User } from '../../models/guests/user';
import { loadCipher } from '../../util/session-cipher';
import { deviceStorage } from '../../util/browser-storage';
import { AppStateSelectors } from '../app-state-selectors';
import { SessionStateActions } from '../session-state-actions';
import { StateDispatcher } from '../state-dispatcher';
import type { AppState } from './app-state';
import { provideAppStore } from './provide-app-store';
import { fromReferenceText, toReferenceText } from './reference-text';

/** A new page over the same storage. */
function open() {
  TestBed.resetTestingModule().configureTestingModule({ providers: [provideAppStore()] });
  const dispatcher = TestBed.inject(StateDispatcher);
  const selectors = TestBed.inject(AppStateSelectors);
  return {
    dispatch: (type: string, payload?: unknown) => dispatcher.dispatch(type, payload),
    // Injected at the call, so it belongs to the page opened last, while dispatcher and selectors
    // stay with their own.
    clearGuestData: () => TestBed.inject(SessionStateActions).clearGuestData(),
    selectors,
    get state(): AppState {
      return selectors.snapshot;
    },
  };
}

const storedText = () => localStorage.getItem('reduxStore') ?? '';
const restaurant = () => {
  const calendar = [{ type: 'business', ranges: [{ weekday: 'Mon', start: '20240115 10:00', end: '20240115 22:00' }] }];
  return new Restaurant({ id: 1001, name: 'Harbor Street', utcoffset: -5, calendars: { calendar } });
};
const menu = () =>
  new Menu({ store_id: 1001, categories: [{ id: 1, name: 'Burgers', products: [{ id: 5, name: 'Smash Burger' }] }] });
/**
 * The changes are spread last, so they can also blank a default: restaurant: undefined leaves a
 * basket that knows its store by vendorid alone.
 */
const basket = (changes = {}) =>
  new Basket({
    id: 'b',
    vendorid: 1001,
    total: 12,
    restaurant: restaurant(),
    products: [{ id: 1, productId: 5 }],
    timewanted: '20240115 17:15',
    ...changes,
  });
const guest = (id: string, fields = {}) => new User({ userguid: id, firstname: id, ...fields });

beforeAll(loadCipher);
beforeEach(() => localStorage.clear());
afterEach(() => vi.restoreAllMocks());

describe('state after a reload', () => {
  it('holds models again, linked, with the times on the clock of the store', () => {
    const before = open();
    before.dispatch('SET_MENU', menu());
    before.dispatch('SET_LOCATION', restaurant());
    before.dispatch('SET_BASKET', basket());
    before.dispatch('AUTHENTICATE', guest('ada'));
    before.dispatch('AUTHENTICATE_OAUTH', new OAuthToken({ token: 'aB', refreshToken: 'secret' }));
    before.dispatch(
      'SET_LAST_SESSION_ORDER',
      new LastSessionOrder({
        basket: basket(),
        orderResponse: { id: 'o', restaurant: before.state.selectedLocation, readytime: '20240115 17:30' },
      }),
    );
    // The menu's store_id 1001 equals the store's id, so rehydrateAppState has linked them once
    // the second one arrived.
    expect(before.state.selectedLocation!.menu).toBe(before.state.selectedMenu);
    expect(storedText()).not.toMatch(/Smash Burger|secret/);

    const { state } = open();
    expect(state.basket).toBeInstanceOf(Basket);
    expect(state.basket!.restaurant).toBe(state.selectedLocation);
    expect([state.basket!.total, state.basket!.timewanted!.format('h:mmA')]).toEqual([12, '5:15PM']);
    // The lines are not stored. An empty list after a reload therefore doesn't mean an empty
    // basket, and linesKnown tells the two apart.
    expect([state.basket!.products, linesKnown(state.basket!), linesKnown(basket())]).toEqual([[], false, true]);
    expect(state.selectedLocation!.calendars![0]).toBeInstanceOf(Calendar);
    expect(state.selectedLocation!.menu).toBeNull();
    expect([state.authentication instanceof User, state.authenticationOauth!.getRefreshToken()]).toEqual([
      true,
      'secret',
    ]);
    expect(state.lastSessionOrder!.orderResponse!.readytime!.format('h:mmA')).toBe('5:30PM');
  });

  it('does not take the store that the guest looks at for the store of the basket', () => {
    const { dispatch, state } = open();
    dispatch('SET_LOCATION', restaurant());
    dispatch('SET_BASKET', basket({ vendorid: 2, restaurant: undefined }));
    // The basket's vendorid 2 doesn't match the selected store's 1001, so rehydration leaves it
    // without a store.
    expect(open().state.basket!.restaurant).toBeUndefined();
    // Destructuring read the getter once, before both dispatches, so this is still the first
    // record, which changes in place must not reach.
    expect(state.basket).toBeUndefined(); // the initial state is not changed
  });

  // The first two fail in JSON.parse. The third is a root without slices, the fourth points to
  // element 7 of a list of one, and null can't be walked as a list.
  it.each(['{', '[1', '[{}]', '[{"appState":"7"}]', 'null'])(
    'begins anew when the stored text is damaged: %s',
    (text) => {
      localStorage.setItem('reduxStore', text);
      const page = open();
      expect(storedText()).not.toBe(text);
      page.dispatch('SET_REDIRECT', '/menu');
      expect(open().state.redirect).toBe('/menu');
    },
  );
});

describe('writing', () => {
  it('happens only when something kept was replaced, or changed in place and sent again', () => {
    const { dispatch } = open();
    const settings = { onboardingComplete: false };
    dispatch('MOBILE_APP_SETTINGS', settings);
    const write = vi.spyOn(Storage.prototype, 'setItem');
    dispatch('SET_MENU', menu());
    dispatch('SET_CURRENT', true);
    expect(write).not.toHaveBeenCalled();
    // The reference stays the same, so comparing it with the stored values shows nothing. The
    // write comes only because the record is itself the payload of the next action.
    settings.onboardingComplete = true;
    dispatch('MOBILE_APP_SETTINGS', settings);
    dispatch('SET_TIP_INDEX', 2);
    expect(write).toHaveBeenCalledTimes(2);
    expect(open().state).toMatchObject({ tipIndex: 2, mobileAppSettings: { onboardingComplete: true } });
  });

  it('may be refused, and a reducer may fail: the next change still arrives', () => {
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    const page = open();
    const heard: unknown[] = [];
    page.selectors.redirect.subscribe((redirect) => heard.push(redirect));
    page.dispatch('SET_REDIRECT', '/menu');
    // These are the failing actions: guarded catches the error and returns the old state, so the
    // store lives on and listeners hear nothing twice.
    page.dispatch('ADD_GUEST_ADDRESS', null);
    page.dispatch('ADD_GUEST_ADDRESS', null);
    page.dispatch('SET_REDIRECT', '/order');
    expect(heard).toEqual([undefined, '/menu', '/order']);
    // deviceStorage is one object for all tests and remembers the refused text as standing over
    // null. Clearing localStorage doesn't touch that memory: with nothing stored, get would hand
    // "/order" to the next page that opens.
    deviceStorage.remove('reduxStore');
  });

  it('forgets the guest at sign-out', () => {
    const page = open();
    page.dispatch('USER_BILLING_ACCOUNTS', [{ cardsuffix: '1111' }]);
    page.dispatch('ADD_GUEST_ADDRESS', { equals: () => false, streetaddress: '1 Elm St' });
    page.dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ paymentData: { firstname: 'Ada' } }));
    // Without this, the check after sign-out would also pass if the order had never been stored.
    expect(storedText()).toContain('Ada');
    page.clearGuestData();
    expect(JSON.stringify(page.state) + storedText()).not.toMatch(/1111|Elm|Ada/);
  });
});

describe('another tab', () => {
  /** What another tab would have written, while this one keeps its state. */
  function otherTab(...actions: [string, unknown][]): string {
    // This resets the test module, so call otherTab before opening the page under test. The
    // storage is cleared afterwards to let that page start empty.
    const { dispatch } = open();
    for (const [type, payload] of actions) dispatch(type, payload);
    const text = storedText();
    localStorage.clear();
    return text;
  }

  it('replaces the guest whole and takes the former guest’s cards along', () => {
    const text = otherTab(['AUTHENTICATE', guest('bo', { deliveryaddresses: ['b1'] })]);
    const page = open();
    page.dispatch('AUTHENTICATE', guest('ada', { contactdetails: '555', deliveryaddresses: ['a1', 'a2'] }));
    page.dispatch('USER_BILLING_ACCOUNTS', [{ cardsuffix: '1111' }]);
    page.dispatch('SET_TIP_INDEX', 3);
    localStorage.setItem('reduxStore', text);
    page.dispatch('STORAGE_UPDATED', true);
    expect(page.state.authentication).toMatchObject({ firstname: 'bo', deliveryaddresses: ['b1'] });
    // The userguid "ada" differs from "bo", so hasLeft is true and SIGN_OUT runs before the other
    // text is taken in. That drops the cards, and nothing of ada's record is merged into bo's; the
    // tip index survives both steps.
    expect([page.state.authentication!.contactdetails, page.state.billingAccounts, page.state.tipIndex]).toEqual([
      undefined,
      null,
      3,
    ]);
  });

  it('leaves an equal basket alone; of a changed one the lines stay until they are read', () => {
    const [same, changed] = [otherTab(['SET_BASKET', basket()]), otherTab(['SET_BASKET', basket({ total: 20 })])];
    const page = open();
    page.dispatch('SET_BASKET', basket());
    const mine = page.state.basket!;
    localStorage.setItem('reduxStore', same);
    page.dispatch('STORAGE_UPDATED', true);
    expect(page.state.basket).toBe(mine);
    localStorage.setItem('reduxStore', changed);
    page.dispatch('STORAGE_UPDATED', true);
    // The total comes from the other tab. Its text has no lines, so the one held here stays,
    // marked as not known to be current.
    expect([page.state.basket!.total, page.state.basket!.products.length, linesKnown(page.state.basket!)]).toEqual([
      20,
      1,
      false,
    ]);
  });

  it('may have written nonsense: this one keeps its own state and stores it', () => {
    const page = open();
    page.dispatch('SET_REDIRECT', '/menu');
    localStorage.setItem('reduxStore', 'nonsense');
    page.dispatch('STORAGE_UPDATED', true);
    // The failed restore removes the text and empties the list of stored values. "/menu" then
    // differs from undefined, so the same action writes this tab's state, which the newly opened
    // page reads.
    expect([page.state.redirect, open().state.redirect]).toEqual(['/menu', '/menu']);
  });
});

it('the stored text keeps shared and circular references', () => {
  const store: Record<string, unknown> = { name: 'x', days: ['x', 1, null, undefined], gone: undefined, call: () => 1 };
  store['self'] = store;
  const text = toReferenceText({ a: store, b: store });
  // Root is element 0, the store 1, "x" 2 and the days 3; "x" occurs twice but is written once.
  // Undefined and functions vanish from a record, but in a list undefined becomes null, so that
  // later places don't shift.
  expect(text).toBe('[{"a":"1","b":"1"},{"name":"2","days":"3","self":"1"},"x",["2",1,null,null]]');
  const read = fromReferenceText<Record<string, { self: unknown }>>(text);
  expect(read.a).toBe(read.b);
  expect(read.a.self).toBe(read.a);
});
