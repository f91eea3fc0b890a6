/*
 * Drives the loyalty services against a running sandbox server. Before each test the sandbox is
 * reset and Dana signs in. A test then plants a fault for a path, such as a delay or an error
 * status, calls a service, and compares the result with the state or with the requests that the
 * sandbox recorded. With `after: true` the sandbox carries a request out and only its answer
 * fails.
 */
import { TestBed } from '@angular/core/testing';
import { facadeProviders } from '../../../testing/facade-providers';
import { failureOf } from '../../../testing/failure-of';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { PunchhApiService } from '../../api/loyalty/punchh-api-service';
import { RewardSourceType } from '../../core/models/enumerations';
import { Login } from '../../core/models/guests/login';
import type { ScanCodeCache } from '../../core/models/loyalty/scan-code-cache';
import type { UnifiedReward } from '../../core/models/loyalty/unified-reward';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { ScanChoice } from '../receipts/scan-choice';
import { ParPaymentApiService } from './cards/par-payment-api-service';
import { ParRewardService } from './offers/par-reward-service';
import { PaymentErrorSource } from './cards/payment-error';
import { ScanCodeService } from './code/scan-code-service';

const DANA = 'dana.rivers@example.com';
const SAM = 'new.guest@example.com';
const VISA = '5f0c2a1e-card-visa';
const CODES = '/api/punchh/api2/mobile/single_scan_tokens';
const CARDS = '/api/punchh/api2/mobile/payment_cards';
/**
 * Only the fields that a code request depends on: the type decides between `redeemable_id` and
 * `reward_id`, and the id fills it.
 */
const FRIES = { id: '55', type: RewardSourceType.PURCHASABLE_REWARD } as UnifiedReward;

let sandbox: RunningSandbox;
let actions: AppStateActions;
let codes: ScanCodeService;

const signIn = (login: string) => actions.authenticate(new Login({ login, password: 'Sandbox-Pass1' }));
const codeRequests = async () => (await sandbox.requests<object>('POST', CODES)).map(({ body }) => body);
/**
 * The barcode carries the points, padded to 13 digits: 500 becomes 0000000000500.
 */
const earnPoints = (points: number) =>
  TestBed.inject(PunchhApiService).submitBarcodePunchh({ bar_code: String(points).padStart(13, '0') });

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());
// Also gives `Date.now` back, which would otherwise stand still for the tests that follow.
afterEach(() => vi.restoreAllMocks());

beforeEach(async () => {
  await sandbox.reset();
  TestBed.configureTestingModule({ providers: facadeProviders });
  actions = TestBed.inject(AppStateActions);
  codes = TestBed.inject(ScanCodeService);
  await signIn(DANA);
});

describe('the next guest at this device', () => {
  // Signing out has to drop the code by itself: in the first case the test doesn't call `cleanup`.
  it.each([
    ['on the scan page', () => undefined],
    ['after leaving it', () => codes.cleanup()],
  ])('gets a code of their own when the last one signed out %s', async (_, leave) => {
    const danas = await codes.getScanCode(null, FRIES);
    leave();
    await actions.clearAuthentication();
    await signIn(SAM);
    await earnPoints(500);

    // The same choice as Dana's, so a code kept by choice alone would come back here. The second
    // request proves that it didn't.
    const sams = await codes.getScanCode(null, FRIES);
    expect(sams).toMatch(/^\d{16}$/);
    expect(sams).not.toBe(danas);
    expect(await codeRequests()).toHaveLength(2);
    expect(TestBed.inject(LocalAppStateSelectors).snapshot.scanCode?.rewardOnly?.single_scan_code).toBe(sams);
  });

  it('never sees a code that arrives late, nor the rewards of the last one', async () => {
    const rewards = TestBed.inject(ParRewardService);
    await rewards.loadRewards();
    rewards.cleanup();
    await sandbox.fault({ path: CODES, delay: 500 });
    const late = codes.getScanCode(null, FRIES);
    // Lets the request leave while Dana is signed in. Its answer is held for 500 ms, so that the
    // sign-out falls in between.
    await new Promise((resolve) => setTimeout(resolve, 100));
    await actions.clearAuthentication(true); // the server still answers the last guest
    await signIn(SAM);
    expect(await late).toBeNull();
    expect(TestBed.inject(LocalAppStateSelectors).snapshot.scanCode).toBeNull();
    expect(rewards.validRewards$.value).toEqual([]);
  });
});

it('shows a code again for the same choice until a minute before its end', async () => {
  const card = await codes.getScanCode(VISA);
  const both = await codes.getScanCode(VISA, FRIES);
  const state = TestBed.inject(LocalAppStateSelectors).snapshot.scanCode;
  // The round trip through JSON leaves plain objects and turns dates into strings, as in a state
  // that was stored and read back. The codes must still be found in it.
  TestBed.inject(LocalAppStateActions).setScanCode(JSON.parse(JSON.stringify(state)) as ScanCodeCache);
  expect([await codes.getScanCode(VISA), await codes.getScanCode(VISA, FRIES)]).toEqual([card, both]);
  // Two requests for four calls: the card alone and the card with a reward are kept side by side,
  // neither replacing the other.
  const [cardOnly, withReward, ...others] = await codeRequests();
  expect(cardOnly).toEqual({ client: expect.any(String), payment_type: 'recurring', transaction_token: VISA });
  expect(withReward).toEqual({ ...cardOnly, redeemable_id: '55' });
  expect(others).toEqual([]);

  const end = Date.parse(String(state!.paymentOnly!.expires_in));
  // One second on either side of the limit: 61 seconds before the end the code is reused, 59
  // seconds before it a new one is fetched.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(end - 61_000);
  expect(await codes.getScanCode(VISA)).toBe(card);
  clock.mockReturnValue(end - 59_000);
  expect(await codes.getScanCode(VISA)).not.toBe(card);
});

it('offers held rewards and what the points can buy, without those redeemed already', async () => {
  const rewards = TestBed.inject(ParRewardService);
  await rewards.loadRewards();
  const offered = rewards.validRewards$.value;
  expect(offered.map(({ type }) => type)).toContain(RewardSourceType.PUNCHH_REWARD);
  expect(offered.map(({ id }) => id)).toContain('55');
  expect(offered.map(({ id }) => id)).not.toContain('7210934');
  // 640 is Dana's balance, so nothing dearer may be offered. A reward without points counts as 0.
  expect(offered.every(({ points }) => (points ?? 0) <= 640)).toBe(true);
  const held = offered.find(({ type }) => type === RewardSourceType.PUNCHH_REWARD)!;
  expect(await codes.getScanCode(null, held)).toMatch(/^\d{16}$/);
  // A held reward is sent as `reward_id`, unlike one bought with points, and without a card there
  // are no payment fields.
  expect((await codeRequests())[0]).toEqual({ client: expect.any(String), reward_id: held.id });

  // Without `times` the fault hits a single request: the first load reports false, the second
  // succeeds.
  await sandbox.fault({ path: '/api/punchh/api2/mobile/users/balance', status: 503 });
  expect([await rewards.loadRewards(), await rewards.loadRewards()]).toEqual([false, true]);
});

it.each([
  ['arrived', true, 540],
  ['did not arrive', false, 640],
])('tells by the balance whether a purchase without an answer %s', async (_, after, points) => {
  await actions.refreshWallet();
  const { snapshot } = TestBed.inject(AppStateSelectors);
  const fries = snapshot.purchasableRewards!.find((reward) => reward.getPurchaseId() === '55')!;
  // The caller gets the same 504 in both cases, and only the balance differs. With `after` it
  // falls from 640 to 540 and the purchase counts as made; otherwise it stays at 640 and no
  // barcode comes back.
  await sandbox.fault({ method: 'POST', path: '/api/punchh/reward', status: 504, after });
  const bought = await actions.purchaseReward(fries).catch(() => null);
  expect(!!bought?.getBarcode()).toBe(after);
  expect(TestBed.inject(AppStateSelectors).snapshot.loyaltyPoints?.currentPoints).toBe(points);
});

it('spends points once for a purchase whose outcome could not be read, and again for another one', async () => {
  await actions.refreshWallet();
  const state = () => TestBed.inject(AppStateSelectors).snapshot;
  const fries = state().purchasableRewards!.find((reward) => reward.getPurchaseId() === '55')!;
  await sandbox.fault({ method: 'POST', path: '/api/punchh/reward', status: 504, after: true });
  await sandbox.fault({ path: '/api/punchh/api2/mobile/users/balance', status: 503, times: 2 });
  const points = [];
  for (let press = 0; press < 4; press++) {
    const bought = await actions.purchaseReward(fries).catch(() => null);
    points.push(bought && state().loyaltyPoints?.currentPoints);
  }
  // The first press already spent 100 points, but nothing could confirm it. The third returns that
  // purchase at 540 instead of buying again; the fourth is a new purchase and leads to 440.
  expect(points).toEqual([null, null, 540, 440]);
});

it.each([
  ['arrived', true, false],
  ['did not arrive', false, true],
])('shows the switch as the profile has it when a save without an answer %s', async (_, after, isOn) => {
  const choice = TestBed.runInInjectionContext(() => new ScanChoice());
  choice.readScanToggle();
  expect(choice.isScanToggled).toBe(true);
  await sandbox.fault({ method: 'PUT', path: '/api/profiles', status: 504, after });
  const reads = async () => (await sandbox.requests('GET', '/api/profiles')).length;
  const before = await reads();
  choice.switchOff();
  // Waits for the profile to be read again before looking at the switch. When the save did not
  // arrive, the switch ends as it began, so the next check alone could pass too early.
  await vi.waitFor(async () => expect(await reads()).toBeGreaterThan(before));
  await vi.waitFor(() => expect(choice.isScanToggled).toBe(isOn));
  choice.ngOnDestroy();
});

it('gives a code its whole time once the rewards were read, however long that took', async () => {
  const choice = TestBed.runInInjectionContext(() => new ScanChoice());
  await choice.checkReward();
  const [held] = TestBed.inject(ParRewardService).validRewards$.value;
  TestBed.inject(LocalAppStateActions).setPreferredReward(held);
  await sandbox.fault({ path: CODES, delay: 3500 });
  // The given moment lies 13 seconds back and the code takes another 3.5, so it arrives 16.5
  // seconds after that moment and must still be shown.
  await choice.changeCode(Date.now() - 13_000);
  expect(choice.scanCodeToken).toMatch(/^\d{16}$/);
  choice.ngOnDestroy();
});

it('keeps cards, and never reports a failed change as done', async () => {
  const cards = TestBed.inject(ParPaymentApiService);
  const saved = await cards.getCreditCards();
  expect(saved.map((card) => [card.card_details.cc_4, card.isExpired()])).toEqual([
    ['1111', false],
    ['4444', true],
  ]);
  expect((await cards.updatePaymentCardPreference(VISA, true)).map(({ preferred }) => preferred)).toEqual([
    true,
    false,
  ]);

  await sandbox.fault({ method: 'GET', path: CARDS, status: 500 });
  // A failed read has to reject: an empty list would look like a guest without cards.
  expect(await failureOf(cards.getCreditCards())).toMatchObject({ status: 500 });
  await sandbox.fault({ method: 'DELETE', path: `${CARDS}/*`, status: 500 });
  expect(await failureOf(cards.removePaymentCard(VISA))).toMatchObject({ source: PaymentErrorSource.API, status: 500 });
  await sandbox.fault({ method: 'DELETE', path: `${CARDS}/*`, status: 504, after: true });
  // The first removal is carried out although it is answered with 504; the second asks for a card
  // that no longer exists. Both count as done, since the wanted result is there.
  const remaining = [await cards.removePaymentCard(VISA), await cards.removePaymentCard(VISA)]; // it is gone by then
  expect(remaining.map((list) => list.map(({ uuid }) => uuid))).toEqual([[saved[1].uuid], [saved[1].uuid]]);

  // The sandbox refuses this token, and the reason is quoted in the message to the guest.
  expect(await failureOf(cards.addNewCreditCard('unknown', 'Dana Rivers'))).toMatchObject({
    source: PaymentErrorSource.IFRAME,
    userMessage: expect.stringMatching(/^We're facing .* "Card could not be verified\."$/),
  });
  await sandbox.fault({ method: 'POST', path: CARDS, drop: true });
  expect(await failureOf(cards.addNewCreditCard('unknown', 'Dana Rivers'))).toMatchObject({
    userMessage: "We're facing some issues while adding your card. Please try again!",
  });
  expect(await cards.getNewCreditCardIFrame()).toContain('/pay/card-form');

  await actions.clearAuthentication();
  await signIn(SAM);
  expect(await cards.getCreditCards()).toEqual([]);
});
