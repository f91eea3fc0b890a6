/*
 * Plays guest journeys against a running sandbox server and checks what becomes of the bag when a
 * move, a new bag or an earlier order would take its place. An entry of cases holds the act, the
 * faults set for it, the guest's answer, and the expected alerts, outcome and bag. The single test
 * body at the end gives them all the same start, a logged-in guest with two products at
 * LINDEN_GROVE, then runs the act and compares the sandbox's record with the app's state.
 */
import { readFileSync } from 'node:fs';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { openApp } from '../../../../../testing/facade-providers';
import { RunningSandbox } from '../../../../../testing/running-sandbox';
import { DeliveryAddress } from '../../../models/places/delivery-address';
import { Login } from '../../../models/guests/login';
import type { AppStateSelectors } from '../../app-state-selectors';
import type { AppStateActions } from '../app-state-actions';
import { BagKept } from './bag-kept';

/**
 * Ids from the sandbox's data. The cases depend on how these stores behave there, for instance
 * that LACKS_COBBLER leaves the second product behind.
 */
const [LINDEN_GROVE, HARBOR_STREET, TAKES_NO_BAGS, LACKS_COBBLER, OLD_FOUNDRY, ORDERS_ELSEWHERE] = [
  1001, 1002, 1003, 1010, 1012, 1014,
];
const BOTH = ['Mashed Potatoes', 'Peach Cobbler'];
const OUT_OF_REACH = new DeliveryAddress({
  streetaddress: '1 Silo Road',
  city: 'Dry Creek',
  state: 'NE',
  zipcode: '69399',
});
/**
 * Matched against title and description joined by a space, so it shows both that the question came
 * and that it names the two lines.
 */
const NEW_BAG = /^Start a New Bag\?.*Mashed Potatoes, Peach Cobbler/;

/**
 * Set anew whenever the app is opened, even in the middle of a case; the helpers below therefore
 * read actions and selectors when called and must not keep a copy.
 */
let sandbox: RunningSandbox;
let actions: AppStateActions;
let selectors: AppStateSelectors;

const state = () => selectors.snapshot;
/**
 * The false looks the store up without taking the bag along; visit leaves it out, so there the bag
 * has to follow.
 */
const storeOf = async (id: number) => (await actions.getLocation(id, false))!;
const visit = (id: number) => () => actions.getLocation(id);
/**
 * Like visit and begin, this returns a function, so nothing is sent until the test calls act,
 * after the start and the faults are in place.
 */
const move = (id: number, mode: string, address?: DeliveryAddress) => async () =>
  actions.transferBasket(await storeOf(id), mode, address);
const begin = (id: number, mode?: string, address?: DeliveryAddress) => () =>
  actions.createBasket(id, null, mode, address);
const fault = (method: string, path: string, trouble: object) => ({
  method,
  path: `/api/olo/baskets/${path}`,
  ...trouble,
});
/**
 * Set for nine reads, so that trying again doesn't help; the cases with a single 503 expect the
 * app to get over it.
 */
const UNREADABLE = fault('GET', '*', { status: 503, times: 9 });

/**
 * Counts on an editable order in the sandbox's data: the ! checks nothing at run time, and
 * undefined would be passed on.
 */
async function editableOrder() {
  await actions.getRecentOrders();
  return state().recent!.find(({ iseditable }) => iseditable)!;
}

interface Case {
  act(): Promise<unknown>;
  /** The page was loaded anew, so that the bag's lines are unread. */
  reloaded?: boolean;
  faults?: Record<string, unknown>[];
  /**
   * Left out, the alert's callback gets undefined, which the app has to take for a no.
   */
  agrees?: boolean;
  alerts?: RegExp[];
  outcome?: 'done' | 'kept' | 'failed';
  /** Store and lines of the bag afterwards; without it, the bag is the one from before. */
  bag?: [number, string[]];
}

const cases: Record<string, Case> = {
  'a move takes everything along': { act: visit(HARBOR_STREET), bag: [HARBOR_STREET, BOTH] },
  'a move names what stays behind': {
    act: visit(LACKS_COBBLER),
    alerts: [/^Heads Up.*Port Alder.*Peach Cobbler$/],
    bag: [LACKS_COBBLER, ['Mashed Potatoes']],
  },
  'lines that were given up are not named again': {
    // slice(1) gives up the second of the two lines, Peach Cobbler. As the case lists no alerts, a
    // notice about it would fail the test.
    act: async () =>
      actions.transferBasket(await storeOf(HARBOR_STREET), 'pickup', null, {
        givenUp: state().basket!.products.slice(1),
      }),
    bag: [HARBOR_STREET, ['Mashed Potatoes']],
  },
  'an unreadable bag is moved': {
    reloaded: true,
    faults: [fault('GET', '*', { status: 503 })],
    act: move(HARBOR_STREET, 'pickup'),
    bag: [HARBOR_STREET, BOTH],
  },
  'an unreadable bag is asked about': {
    reloaded: true,
    faults: [UNREADABLE],
    act: begin(HARBOR_STREET),
    alerts: [/^Start a New Bag/],
    outcome: 'kept',
  },
  'a store that takes no moved bags, and the guest says no': {
    act: visit(TAKES_NO_BAGS),
    alerts: [NEW_BAG],
    outcome: 'kept',
  },
  'the same for two pages at once, and the guest says yes': {
    // Both visits start before either has an answer, yet one alert is expected: they have to share
    // the question and its yes.
    act: () => Promise.all([visit(TAKES_NO_BAGS)(), visit(TAKES_NO_BAGS)()]),
    agrees: true,
    alerts: [NEW_BAG],
    bag: [TAKES_NO_BAGS, []],
  },
  'lines that do not fit the store': {
    faults: [fault('POST', '*/transfer', { message: 'Please make a selection for Bun.' })],
    act: move(HARBOR_STREET, 'pickup'),
    alerts: [NEW_BAG],
    outcome: 'kept',
  },
  'no new bag can be begun': {
    faults: [fault('POST', 'create', { status: 500 })],
    act: visit(TAKES_NO_BAGS),
    agrees: true,
    outcome: 'failed',
  },
  'a new bag whose address is refused': {
    act: begin(OLD_FOUNDRY, 'dispatch', OUT_OF_REACH),
    agrees: true,
    outcome: 'failed',
  },
  'a move whose address is refused': { act: move(LACKS_COBBLER, 'dispatch', OUT_OF_REACH), outcome: 'failed' },
  'a move that fails halfway is taken back': {
    faults: [fault('PUT', '*/deliverymode', { status: 500 })],
    act: move(LACKS_COBBLER, 'pickup'),
    outcome: 'failed',
  },
  'a store that orders elsewhere': { act: visit(ORDERS_ELSEWHERE) },
  'a past order': {
    act: async () => actions.createBasketFromOrder(await editableOrder()),
    alerts: [/^Order in Progress/],
    outcome: 'kept',
  },
  'a placed order that is reopened, asked about once, and taken back': {
    reloaded: true,
    faults: [fault('GET', '*', { status: 503 })],
    act: async () => {
      // The guest is asked here, and modifyRecentOrder must not ask a second time, since the case
      // expects just one alert.
      await actions.mayReplaceBasket('modify');
      const endTrial = await actions.modifyRecentOrder(await editableOrder(), true);
      // Shows that the reopened order really took the bag's place; otherwise the check after the
      // trial would pass without anything having been taken back.
      expect(state().basket!.products.map(({ name }) => name)).not.toEqual(BOTH);
      endTrial(false);
      // endTrial isn't awaited, so the return to the first store is waited for, up to five
      // seconds.
      await vi.waitFor(() => expect(state().selectedLocation?.id).toBe(LINDEN_GROVE), 5000);
    },
    agrees: true,
    alerts: [/^Modify this Order/],
  },
  'a placed order on trial while the app ends': {
    act: async () => {
      await actions.modifyRecentOrder(await editableOrder(), true);
      // A fresh app takes over while the trial is still open. The case names no bag, so reading
      // the basket must bring back the one from before, with the same id.
      ({ actions, selectors } = openApp());
      await actions.getBasket();
    },
    agrees: true,
    alerts: [/^Modify this Order/],
  },
  'a placed order over an unreadable bag': {
    reloaded: true,
    faults: [UNREADABLE],
    act: async () => actions.modifyRecentOrder(await editableOrder()),
    alerts: [/^Modify this Order/],
    outcome: 'kept',
  },
  'the copy for another guest lacks a line': {
    act: async () => {
      // 1_001_041 is the second product added at the start, Peach Cobbler; disabled, it can't come
      // along into the copy.
      await sandbox.patch('product', 1_001_041, { availability: { isdisabled: true } });
      await actions.initializeBasket();
    },
    alerts: [/^Heads Up.*Peach Cobbler$/],
    bag: [LINDEN_GROVE, ['Mashed Potatoes']],
  },
};

// One server serves all cases, so each has to begin with a reset to be free of what the one before
// it changed.
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

it.each(Object.entries(cases))(
  '%s',
  async (_name, { act, reloaded, faults = [], agrees, alerts = [], outcome = 'done', bag }) => {
    await sandbox.reset();
    ({ actions, selectors } = openApp());
    await actions.authenticate(new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' }));
    await actions.getLocation(LINDEN_GROVE);
    await actions.addToBasket([1_001_032, 1_001_041].map((productid) => ({ productid, quantity: 1, choices: [] })));
    const before = state().basket!.id;
    // Comes before the spy below, which has to sit on the actions that the act will use. Alerts of
    // an app opened within an act aren't recorded.
    if (reloaded) ({ actions, selectors } = openApp());
    const translateService = TestBed.inject(TranslateService);
    translateService.setTranslation('en', JSON.parse(readFileSync('src/assets/i18n/en.json', 'utf8')));
    translateService.use('en');
    const shown: string[] = [];
    // Stands in for the dialog: notes the text and answers at once, so an act that waits for the
    // guest can go on.
    vi.spyOn(actions, 'openAlertModal').mockImplementation(({ title, description, callback }) => {
      shown.push(`${title} ${description}`);
      callback?.(agrees);
    });
    // Set only now, so that the login and the filling of the bag don't run into them.
    for (const trouble of faults) await sandbox.fault(trouble);

    const ended = await act().then(
      () => 'done',
      (failure) => (failure instanceof BagKept ? 'kept' : 'failed'),
    );

    expect(ended).toBe(outcome);
    // Compares number and order too: an alert too many fails as well as a missing one.
    expect(shown).toEqual(alerts.map((alert) => expect.stringMatching(alert)));
    const [store, names] = bag ?? [LINDEN_GROVE, BOTH];
    const { basket, selectedLocation } = state();
    // Read from the sandbox under the id the app now holds, so an app that shows one bag while the
    // server keeps another is found out.
    const held = await sandbox.record('basket', basket!.id!);
    expect([held.vendorid, held.products.map(({ name }) => name)]).toEqual([store, names]);
    expect([basket!.vendorid, selectedLocation!.id]).toEqual([store, store]);
    // Equal lines aren't enough here: a new bag with the same products would have another id.
    if (!bag) expect(basket!.id).toBe(before);
    // Left out after a reload, when the app may hold the bag without having read its lines.
    if (!reloaded) expect(basket!.products.map(({ id }) => id)).toEqual(held.products.map(({ id }) => id));
  },
);
