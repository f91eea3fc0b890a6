/*
 * Runs the session operations against a running sandbox server, from sign-in through renewal to
 * sign-out, and checks the state, the stored data and the requests that the server has received.
 * One sandbox serves the whole run; before each test it is reset and a new app is opened, which
 * replaces the shared actions and selectors. A test usually signs in first, then sets a fault for
 * a path, acts, and reads the state. Faults have to be in place before the request they are meant
 * for.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { openApp } from '../../../../../testing/facade-providers';
import { failureOf } from '../../../../../testing/failure-of';
import { RunningSandbox } from '../../../../../testing/running-sandbox';
import type { AccountLoginEvent } from '../../../models/events/account-login-event';
import { AccountProfile } from '../../../models/guests/account-profile';
import { DeliveryAddress } from '../../../models/places/delivery-address';
import { Login } from '../../../models/guests/login';
import { OAuthToken } from '../../../models/guests/oauth-token';
import { LastSessionOrder } from '../../../models/orders/last-session-order';
import { failureStatus } from '../../../util/failures';
import type { AppStateSelectors } from '../../app-state-selectors';
import { EventStateSelectors } from '../../event-state-selectors';
import type { AppStateActions } from '../app-state-actions';

const DANA = 'dana.rivers@example.com';
const SAM = 'new.guest@example.com';
const REFRESH = { method: 'POST', path: '/api/profiles/refresh', times: null };
const SAVED_DATA = '/api/olo/users/*';
const CARDS = '/api/olo/users/billingaccounts';
const FAVORITES = '/api/olo/users/faves';

let sandbox: RunningSandbox;
let actions: AppStateActions;
let selectors: AppStateSelectors;

/**
 * A function, not a constant, because tests read the state again after each step and some open a
 * second app.
 */
const state = () => selectors.snapshot;
const signIn = (login: string) => actions.authenticate(new Login({ login, password: 'Sandbox-Pass1' }));

/**
 * Puts the expiry 59 seconds ahead rather than in the past: a token this close to its end is
 * expected to be renewed already. The rest of the token is kept, so only its time changes.
 */
function letSessionRunOut(): void {
  const token = new OAuthToken({ ...state().authenticationOauth, expiresAt: Date.now() + 59_000 });
  actions.dispatch('AUTHENTICATE_OAUTH', token);
}

/** Five questions about the guest at once, as an opening account page asks them. */
const readGuest = () =>
  Promise.allSettled([
    actions.getUserAddresses(true),
    actions.getUserBillingAccounts(),
    actions.getFavoriteOrders(true),
    actions.getRecentOrders(true),
    actions.getUserFavoriteLocations(true),
  ]);

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

beforeEach(async () => {
  await sandbox.reset();
  ({ actions, selectors } = openApp());
});

it('renews a session once for everything that is asked at that moment', async () => {
  await signIn(DANA);
  const before = state().authenticationOauth?.token;
  letSessionRunOut();
  await readGuest();
  // Five reads meet the same ageing token, and still one renewal goes out.
  expect(await sandbox.requests('POST', REFRESH.path)).toHaveLength(1);
  expect(state().authenticationOauth?.token).not.toBe(before);
  expect(state().addresses?.length).toBeGreaterThan(0);
  expect(state().authentication?.firstName).toBe('Dana');

  letSessionRunOut();
  await new Promise((resolve) => setTimeout(resolve, 3100)); // the first renewal serves no longer
  await readGuest();
  // The count goes on from the first round, so 2 means one further renewal for the second five
  // reads.
  expect(await sandbox.requests('POST', REFRESH.path)).toHaveLength(2);
});

// The first two rows age the token and let its renewal fail. The third leaves the token's time
// alone and has the server refuse the guest's saved data, so that the refusal comes from the reads
// themselves.
it.each([
  ['can not be renewed', () => sandbox.fault({ ...REFRESH, status: 401 }), letSessionRunOut],
  ['is not renewed for a bad request', () => sandbox.fault({ ...REFRESH, status: 400 }), letSessionRunOut],
  ['is refused', () => sandbox.fault({ path: SAVED_DATA, status: 401, times: null }), () => undefined],
])('signs out once when the session %s, and the bag stays', async (_, refuse, prepare) => {
  await signIn(DANA);
  await actions.getLocation(1001);
  await actions.addToBasket([32, 33].map((product) => ({ productid: 1_001_000 + product, quantity: 1, choices: [] })));
  // Counted before the session ends, because filling the bag has created baskets of its own.
  const begun = (await sandbox.requests('POST', '/api/olo/baskets/create')).length;
  ({ actions, selectors } = openApp());
  const events: unknown[] = [];
  // Subscribed after the second openApp, so that TestBed hands out the event state of the app
  // under test.
  TestBed.inject(EventStateSelectors).genericTrackingEvent.subscribe((event) => events.push(event?.event));
  await refuse();
  prepare();
  // Several of these calls may reject, which allSettled accepts; what counts is the state they
  // leave together.
  await Promise.allSettled([actions.refreshQuorvaUser(), actions.refreshBasket(), readGuest()]); // as at the start
  // The guest leaves the state before the bag has been passed on. This call joins a sign-out that
  // is still running and waits for its end; when it is over already, it resolves at once.
  await actions.clearAuthentication();

  expect([state().authentication, state().authenticationOauth]).toEqual([null, null]);
  expect(state().basket?.products.map(({ name }) => name)).toEqual(['Mashed Potatoes', 'Green Beans']);
  // One basket more than before: the lines were copied once, although several refusals arrived
  // together.
  expect(await sandbox.requests('POST', '/api/olo/baskets/create')).toHaveLength(begun + 1);
  expect(events.filter((event) => event === 'logout')).toHaveLength(1);
});

// A guest is told only when both flags are true: the session was refused, and the page led away
// from itself because of it. Either one alone gives no alert.
it.each([
  ['is refused on a page that they lose by it', 'Error.signed_out', true, true],
  ['is refused on any other page', 'nothing', true, false],
  ['ends at their own wish', 'nothing', false, true],
])('a guest whose session %s reads %s', async (_, title, isRefused, losesPage) => {
  await signIn(DANA);
  const router = TestBed.inject(Router);
  // Plays a page for members. The navigation has to begin while SIGN_OUT is being dispatched,
  // since endSession compares the router's current navigation just before and just after that
  // step.
  if (losesPage) selectors.authentication.subscribe((guest) => guest || void router.navigateByUrl('/'));
  await actions.clearAuthentication(isRefused);
  // The alert comes 1000 ms after the navigation has ended, so 1200 ms is enough to see it. The
  // rows that expect nothing need the same wait, or a late alert would go unnoticed.
  await new Promise((resolve) => setTimeout(resolve, 1200));
  expect(state().alertContent?.title ?? 'nothing').toBe(title);
});

it.each([
  ['Error.signed_out', 'a guard for members', false],
  ['nothing', 'none', true],
])('a guest whose session is refused reads %s while a page with %s opens', async (title, _, isPublic) => {
  await signIn(DANA);
  const router = TestBed.inject(Router);
  // The session ends while the navigation to the page is already under way, so the navigation is
  // the same before and after SIGN_OUT and tellIfTurnedAway takes over. A redirect from the guard
  // cancels it with the code Redirect and leads to the alert; a guard that returns true ends it
  // normally, and nothing is said.
  const guard = () => actions.clearAuthentication(true).then(() => isPublic || router.parseUrl('/'));
  router.resetConfig([{ path: 'orders', canActivate: [guard], children: [] }]);
  await router.navigateByUrl('/orders');
  await new Promise((resolve) => setTimeout(resolve, 1200));
  expect(state().alertContent?.title ?? 'nothing').toBe(title);
});

it('renews a token that the server refuses although the device takes it for good', async () => {
  await signIn(DANA);
  // The token's own time is untouched, so only this 401 can set off the renewal. The read then has
  // to resolve, which it can't do with the refused answer.
  await sandbox.fault({ path: CARDS, status: 401 });
  await actions.getUserBillingAccounts();
  expect(await sandbox.requests('POST', REFRESH.path)).toHaveLength(1);
  expect(state().authentication?.firstName).toBe('Dana');
});

it('keeps the session when it can not be renewed for want of a connection', async () => {
  await signIn(DANA);
  letSessionRunOut();
  await sandbox.fault({ ...REFRESH, drop: true });
  await sandbox.fault({ path: CARDS, status: 401 });
  // Angular gives status 0 to a request that got no response. The caller thus learns of the lost
  // connection and not of the 401, and the guest stays signed in.
  expect(failureStatus(await failureOf(actions.getUserBillingAccounts()))).toBe(0);
  expect(state().authentication?.firstName).toBe('Dana');
});

describe('an answer for a guest who has left', () => {
  // The first row delays a refusal, the second an ordinary answer. The refusal must not sign Sam
  // out, and the answer must not show him Dana's cards.
  it.each([{ status: 401 }, {}])('says nothing about the next one: %o', async (answer) => {
    await signIn(DANA);
    await sandbox.fault({ path: CARDS, delay: 500, ...answer });
    const late = actions.getUserBillingAccounts().catch(() => undefined);
    // After 100 ms the request is on its way, while its answer is held back for 500 ms, so Dana
    // leaves in between.
    await new Promise((resolve) => setTimeout(resolve, 100));
    await actions.clearAuthentication(true);
    await signIn(SAM);
    await actions.getUserBillingAccounts();
    await late;
    expect(state().authentication?.firstName).toBe('Sam');
    expect(state().billingAccounts).toEqual([]);
    expect(await sandbox.requests('GET', CARDS)).toHaveLength(2); // never repeated in the next guest's name
  });
});

it.each<[string, object | null]>([
  ['answers', null],
  ['is slow', { delay: 1500 }],
  ['takes the token for run out', { status: 401 }],
])('leaves nothing of the guest behind at sign-out, when the server %s', async (_, fault) => {
  await signIn(DANA);
  await readGuest();
  // Makes sure that there is something to leave behind; without it the checks for missing traces
  // would prove nothing.
  expect(JSON.stringify(state().addresses)).toContain('Juniper');
  // These keys are written by hand, so the sign-out has to clear stored entries besides those that
  // this test's own calls have made.
  for (const key of ['appleUser', 'par_iframe_html']) localStorage.setItem(key, 'Dana');
  actions.setRedirect('/order/recent/order-details/Dana');
  actions.dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ orderResponse: { id: 'placed by Dana' } }));
  const heard: unknown[] = [];
  // Turned into text at the very moment the listener is told. A reference to the state or the
  // storage would show what they hold later and hide a trace that was still there.
  selectors.guestChanged.subscribe(() => heard.push(JSON.stringify([localStorage, state()])));
  // Built before the sign-out, because the token is gone from the state afterwards.
  const headers = { Authorization: `Bearer ${state().authenticationOauth!.token}` };
  if (fault) await sandbox.fault({ path: '/api/profiles/logout', ...fault });

  await actions.userLoggedOut();
  // A single notice means that no listener saw a stage in between, and its text must be free of
  // traces already.
  expect(heard).toHaveLength(1);
  for (const trace of ['Dana', 'dana.rivers', 'Juniper', 'Game Night', '"1111"']) expect(heard[0]).not.toContain(trace);
  expect(state().logout).toBe(true);
  const status = async () => (await fetch(`${sandbox.address}/api/profiles`, { headers })).status;
  // The sign-out doesn't wait for the server's part, which may be slow or refused at first. Hence
  // the old token is tried repeatedly, for up to 15 seconds.
  await expect.poll(status, { timeout: 15_000 }).toBe(401); // the server has ended the session, too
});

// In the second row the copy fails during the sign-out. passBagOn swallows that, so the lines stay
// and have to lose the address all the same.
it.each([
  ['is copied', () => Promise.resolve()],
  ['can not be copied yet', () => sandbox.fault({ path: '/api/olo/baskets/create', status: 503 })],
])('leaves the food of a delivery to the next guest, but not its way to the door: the bag %s', async (_, prepare) => {
  await signIn(DANA);
  await actions.getLocation(1001);
  await actions.addToBasket([{ productid: 1_001_032, quantity: 1, choices: [] }]);
  const way = { building: 'Apt 4', phonenumber: '6145550177', specialinstructions: 'Ring twice' };
  await actions.makeDispatch(
    new DeliveryAddress({ ...way, streetaddress: '12 Juniper Lane', city: 'Linden Grove', zipcode: '43091' }),
  );
  const texts = () => JSON.stringify([localStorage, state().basket!.deliveryaddress]);
  // The details must be found before the sign-out, or their absence afterwards would say nothing.
  for (const trace of Object.values(way)) expect(texts()).toContain(trace);
  await prepare();
  await actions.userLoggedOut();
  // Gives the bag that could not be copied its next step before the traces are looked for.
  await actions.getBasket(true);
  for (const trace of ['Juniper', ...Object.values(way)]) expect(texts()).not.toContain(trace);
  await signIn(SAM);
  await actions.validateBasket();
  expect(state().basket!.products.map(({ name }) => name)).toEqual(['Mashed Potatoes']);
  // Looks at the server's own record, since an address could be gone from the device and still be
  // attached to the order there.
  expect(await sandbox.record('basket', state().basket!.id!)).toMatchObject({
    deliverymode: 'pickup',
    deliveryaddress: null,
  });
});

it('takes an answer without a session for a failed sign-in', async () => {
  const logins: (AccountLoginEvent | undefined)[] = [];
  TestBed.inject(EventStateSelectors).accountLogin.subscribe((event) => logins.push(event));
  // The login itself succeeds here, but its answer carries no token. It has to end like a refusal,
  // with nobody signed in and a failed login reported.
  await sandbox.fault({ path: '/api/profiles/login', merge: { authToken: null } });
  await failureOf(signIn(DANA));
  expect(state().authentication).toBeFalsy();
  expect(logins.at(-1)).toMatchObject({ type: 'email', success: false });

  await failureOf(actions.authenticate(new Login({ login: DANA, password: 'wrong' })));
  expect(state().errors).toHaveProperty('error.message', 'Invalid email or password.');
});

// Both statuses give false, but only 401 ends the session: after a 503 Dana is still there, after
// a 401 there is no guest and the name is undefined.
it.each([
  [503, false, 'Dana'],
  [401, false, undefined],
])('an exchange of tokens that ends with %i', async (status, expected, guest) => {
  await signIn(DANA);
  await sandbox.fault({ method: 'POST', path: '/api/profiles/token-exchange', status });
  expect(await actions.tokenSwap(['other'])).toBe(expected);
  expect(state().authentication?.firstName).toBe(guest);
});

it('saves an earlier order as a favourite, and a late answer about the bag still shows the bag', async () => {
  await signIn(DANA);
  await actions.getLocation(1001);
  await actions.getRecentOrders();
  const id = state().basket!.id;
  // Holds the read of the bag back for 500 ms, so that the favourite is saved while it is still
  // open.
  await sandbox.fault({ method: 'GET', path: '/api/olo/baskets/*', delay: 500 });
  const late = actions.getBasket(true);
  await actions.addFavoriteOrder(state().recent![0], 'Tuesday lunch');
  await late;
  expect(state().favoriteOrders?.map(({ name }) => name)).toContain('Tuesday lunch');
  expect(state().basket!.id).toBe(id);
});

it('takes what is gone for removed, whoever has removed it', async () => {
  await signIn(DANA);
  await readGuest();
  const [card] = state().billingAccounts!;
  // A 503 leaves the card where it was, so the state must keep it and the caller must hear of the
  // failure.
  await sandbox.fault({ method: 'DELETE', path: `${CARDS}/*`, status: 503 });
  await failureOf(actions.deleteUserBillingAccount(card));
  expect(state().billingAccounts).toContainEqual(card);
  // Here the server has done the deletion by the time it answers 504. The call has to resolve and
  // drop the card, though the answer itself is a failure.
  await sandbox.fault({ method: 'DELETE', path: `${CARDS}/*`, status: 504, after: true });
  await actions.deleteUserBillingAccount(card);
  expect(state().billingAccounts).not.toContainEqual(card);
  await actions.deleteUserBillingAccount(card); // "Not found."

  const [{ id }] = state().favoriteOrders!;
  await actions.deleteFavoriteOrder(id!);
  // Repeating a deletion must not reject, for favourites as for addresses below.
  await actions.deleteFavoriteOrder(id!);
  const [address] = state().addresses!;
  await actions.deleteUserDeliveryAddress(address);
  await actions.deleteUserDeliveryAddress(address);
  expect(state().addresses).not.toContainEqual(address);
});

it('saves a favourite once, however often its answer is lost', async () => {
  await signIn(DANA);
  await readGuest();
  const save = () => actions.addFavoriteOrder(state().recent![0], 'Tuesday lunch');
  // The first save is carried out but answered with 504, and the list that could show it fails
  // with 503. That attempt has to reject; the second must find the favourite instead of adding
  // another.
  await sandbox.fault({ method: 'POST', path: FAVORITES, status: 504, after: true });
  await sandbox.fault({ method: 'GET', path: FAVORITES, status: 503 });
  await failureOf(save());
  await save();
  expect(state().favoriteOrders!.filter(({ name }) => name === 'Tuesday lunch')).toHaveLength(1);
});

it('creates an account and changes how the restaurant may reach the guest', async () => {
  const events = TestBed.inject(EventStateSelectors);
  const account = { firstName: 'Ida', lastName: 'Field', email: 'ida@example.com', password: 'Sandbox-Pass1' };
  await actions.createUser(new AccountProfile(account));
  expect(state().authentication?.firstName).toBe('Ida');
  expect(events.snapshot.accountCreated).toMatchObject({ type: 'email', success: true, profile: { firstName: 'Ida' } });
  // The event is meant for listeners outside the session, so the token must not travel with the
  // profile.
  expect(JSON.stringify(events.snapshot.accountCreated)).not.toContain(state().authenticationOauth!.token);

  await actions.updateContactOptions({ sms_opt_in: true, marketing_email_subscription: false });
  await actions.getContactOptions();
  expect(state().contactOptions).toMatchObject({ sms_opt_in: true, emailreceipts: false });
});

it('keeps what the guest has saved while an earlier read of the profile waits for the points', async () => {
  await signIn(DANA);
  const balance = '/api/punchh/api2/mobile/users/balance';
  await sandbox.fault({ path: balance, delay: 1000 });
  const asked = (await sandbox.requests('GET', balance)).length;
  const read = actions.refreshQuorvaUser();
  // Waits until the read hangs at the points. By then it has noted the guest as Dana, and the
  // update that follows is surely the later one.
  await vi.waitFor(async () => expect(await sandbox.requests('GET', balance)).toHaveLength(asked + 1));
  await actions.updateUser(new AccountProfile({ firstName: 'Dora' }));
  await read;
  // The read notices that firstName changed from Dana to Dora after it began and keeps the newer
  // value over its own.
  expect(state().authentication?.firstName).toBe('Dora');
});
