/*
 * Runs lists of actions through the app state reducer and compares what comes out with the keys
 * each case cares about. The cases cover basket moves, tips, alerts, typed addresses and an order
 * kept after sign-out. A last test checks that foreign actions return the very same state object.
 */
import { Address } from '../../models/places/address';
import { User } from '../../models/guests/user';
import type { AppState } from './app-state';
import { appStateReducer } from './app-state-reducer';

/**
 * Folds the actions from left to right, beginning with the state that the reducer gives for
 * `undefined`, so no case inherits anything from another.
 */
const after = (...actions: [string, unknown?][]): AppState =>
  actions.reduce(
    (state, [type, payload]) => appStateReducer(state, { type, payload } as { type: string }),
    appStateReducer(undefined, { type: '' }),
  );

describe('appState', () => {
  const home = new Address({ streetaddress: '1 Elm St' });
  // The redirect has to come after `SIGN_OUT`, which would clear it. Here the guest count is 1:
  // 'ada' signing in again leaves it there, while 'bo' loses order and redirect and makes it 2.
  const paidAndSignedOut: [string, unknown?][] = [
    ['AUTHENTICATE', new User({ userguid: 'ada' })],
    ['SET_LAST_SESSION_ORDER', {}],
    ['SIGN_OUT', { keepsOrder: true }],
    ['SET_REDIRECT', '/order/confirmation'],
  ];
  const work = new Address({ streetaddress: '2 Oak St' });

  // `toMatchObject` looks at the named keys alone, so the `{}` of the last case only asks that
  // nothing is thrown.
  it.each<[string, [string, unknown?][], Partial<AppState>]>([
    [
      'a moved basket says what stayed behind',
      [['BASKET_TRANSFER', { id: 'b', itemsnottransferred: ['Fries'] }]],
      { itemsnottransferred: ['Fries'] },
    ],
    [
      'the notice goes, the basket stays',
      [['BASKET_TRANSFER', { id: 'b' }], ['CLEAR_NON_TRANSFERABLE']],
      { basket: { id: 'b' } as never, itemsnottransferred: null },
    ],
    [
      'one kind of tip at a time',
      [
        ['SET_USER_TIP', true],
        ['SET_DEFAULT_TIP', false],
      ],
      { defaultTip: true, userTip: false },
    ],
    [
      'a closed alert keeps its content',
      [['OPEN_ALERT_MODAL', { title: 'Hi' }], ['CLOSE_ALERT_MODAL']],
      { openAlert: false, alertContent: { title: 'Hi' } as never },
    ],
    [
      'typed addresses: newest first, each once',
      [
        ['ADD_GUEST_ADDRESS', home],
        ['ADD_GUEST_ADDRESS', work],
        ['ADD_GUEST_ADDRESS', new Address({ ...home, id: 5 })],
      ],
      { addressesGuest: [work, home] },
    ],
    [
      'shown alerts',
      [
        ['SHOWN_MODAL', 'a'],
        ['SHOWN_MODAL', 'a'],
      ],
      { shownModals: ['a', 'a'] },
    ],
    [
      'a seen dashboard',
      [['AUTHENTICATE', new User({ firstName: 'Ada' })], ['SET_DASHBOARD_SEEN']],
      { authentication: new User({ firstName: 'Ada', dashboardseen: true }) },
    ],
    [
      'an order that outlives the session of its guest, who signs in again',
      [...paidAndSignedOut, ['AUTHENTICATE', new User({ userguid: 'ada' })]],
      { lastSessionOrder: { guest: 'ada' } as never, redirect: '/order/confirmation', guestsGone: 1 },
    ],
    [
      'the same when somebody else signs in',
      [...paidAndSignedOut, ['AUTHENTICATE', new User({ userguid: 'bo' })]],
      { lastSessionOrder: null, redirect: null, guestsGone: 2 },
    ],
    ['a dashboard without a guest', [['SET_DASHBOARD_SEEN']], {}],
  ])('%s', (_, actions, expected) => expect(after(...actions)).toMatchObject(expected));

  it('stays the same record for the actions of others', () => {
    const state = after(['SET_BASKET', { id: 'b' }]);
    expect(appStateReducer(state, { type: 'PAGE_VIEWED' })).toBe(state);
    // Plain objects inherit a `constructor`, so a careless lookup in the table of changes would
    // find a function here.
    expect(appStateReducer(state, { type: 'constructor' })).toBe(state);
  });
});
