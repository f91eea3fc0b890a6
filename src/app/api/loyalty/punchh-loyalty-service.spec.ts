/*
 * Plays the loyalty server to `PunchhLoyaltyService` and checks the points and wallet that end up
 * in the app's state. A test starts a call, answers its requests one by one with `answer`, and
 * only then awaits the result; awaiting first would hang, as nothing else answers. The order of
 * the answers is part of many cases: it shows what a late or refused read may change.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ANEW } from '../../core/contracts/loyalty-provider';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';
import { PunchhCatalogRedeemable } from '../../core/models/loyalty/punchh-catalog-redeemable';
import { PunchhRedeemable } from '../../core/models/loyalty/punchh-redeemable';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { PunchhLoyaltyService } from './punchh-loyalty-service';

/**
 * A new object at each call, so the service has to know the guest by their data and not by
 * identity.
 */
const guest = () => new User({ profiles: { punchh: { firstName: 'Dana', email: 'dana@example.com' } } });
/**
 * A balance answer: the points, then redemptions already made, then rewards held. The lifetime
 * points stay at 2000.
 */
const balance = (points: number, active_redemptions: object[] = [], rewards: object[] = []) => ({
  account_balance: { redeemable_points: points, lifetime_points: 2000 },
  active_redemptions,
  rewards,
});

describe('PunchhLoyaltyService', () => {
  let service: PunchhLoyaltyService;
  let http: HttpTestingController;
  let getUser: () => Promise<User>;
  const state = () => TestBed.inject(AppStateSelectors).snapshot;

  beforeEach(() => {
    // Storage outlasts a test, so it is emptied before the store is built.
    localStorage.clear();
    Object.assign(settingsStore, {
      apiBaseUrl: '/api',
      supportsAPIv5: true,
      loyaltyProvider: 'PUNCHH',
      loggerLevels: [],
    });
    getUser = async () => guest();
    // Wrapped in a function so that a test can replace `getUser` later; handing it over directly
    // would fix the first one.
    const accounts = { getUser: () => getUser(), checkProfileInstance: () => false };
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideAppStore(),
        { provide: QuorvaSSOProvider, useValue: accounts },
      ],
    });
    service = TestBed.inject(PunchhLoyaltyService);
    http = TestBed.inject(HttpTestingController);
  });

  /** Answers the next request to the address, once it was sent; null refuses it. */
  async function answer(path: string, body: object | null): Promise<void> {
    // `expectOne` throws unless exactly one open request fits, and `waitFor` tries again until it
    // does. Matching the end keeps "/punchh/reward" apart from "/punchh/rewards".
    const request = await vi.waitFor(() => http.expectOne((sent) => sent.url.endsWith(path)));
    if (body) request.flush(body);
    else request.flush({}, { status: 500, statusText: 'Server error' });
  }

  async function readProfile(body: object | null): Promise<void> {
    // "0" rules out a kept answer, so there is a request to answer below.
    const profile = service.getLoyaltyProfile(guest(), '0');
    await answer('/users/balance', body);
    await profile;
  }

  it('keeps the points when the balance cannot be read, for the same guest only', async () => {
    await readProfile(null);
    expect(state().loyaltyPoints).toBeNull(); // unknown, which isn't 0
    await readProfile(balance(420));
    await readProfile(null);
    expect(state().loyaltyPoints).toMatchObject({ currentPoints: 420, lifetimePoints: 2000 });

    // The points of the first guest are still in the state here; showing them to the second would
    // be wrong, so a refused read must end in null.
    const other = service.getLoyaltyProfile(
      new User({ profiles: { punchh: { firstName: 'Sam', email: 'sam@example.com' } } }),
    );
    await answer('/users/balance', null);
    await other;
    expect(state().loyaltyPoints).toBeNull();
  });

  it('gives the bought reward though the profile cannot be read, with the new points and wallet', async () => {
    await readProfile(balance(500));
    getUser = () => Promise.reject(new Error('500'));
    // Puts the guest into the state, as `getUser` now rejects and can't tell who is buying.
    TestBed.inject(AppStateSelectors)
      .getStore()
      .dispatch({ type: 'AUTHENTICATE', payload: guest() } as { type: string });

    const purchase = service.purchaseReward(
      new PunchhCatalogRedeemable({ redeemable_id: 55, redeemable_image_url: '/fries.webp' }),
    );
    await answer('/punchh/reward', { redemption_tracking_code: 'CODE', redeemable_id: 55 });
    await answer('/users/balance', balance(400, [{ redemption_tracking_code: 'CODE', redeemable_id: 55 }]));
    // The answer to the purchase held no picture; it comes from the reward that was handed in.
    expect((await purchase).redemption_image_url).toBe('/fries.webp');
    expect(state().loyaltyPoints?.currentPoints).toBe(400);

    // The purchase has already resolved: the wallet is read after it, which is why the state is
    // waited for below.
    await answer('/punchh/rewards', [{ redeemable_id: 55, redeemable_image_url: '/fries.webp' }]);
    await answer('/offers', { rewards: [] });
    await vi.waitFor(() => expect(state().walletRewards?.map((reward) => reward.getId())).toEqual(['CODE']));
  });

  it('shows the bought reward though nothing can be read afterwards, nor lets a read from before hide it', async () => {
    const shown = () => [state().loyaltyPoints?.currentPoints, state().walletRewards?.map((reward) => reward.getId())];
    await readProfile(balance(500, [], [{ reward_id: 77 }]));
    // Both reads start before the purchase, and their last answers come after it.
    const older = { wallet: service.getWalletRewards(), profile: service.getLoyaltyProfile(guest(), ANEW) };
    // Taken but not answered yet, to arrive later with the 500 points from before the purchase.
    const olderBalance = await vi.waitFor(() => http.expectOne((sent) => sent.url.endsWith('/users/balance')));
    await answer('/punchh/rewards', []);

    const purchase = service.purchaseReward(
      new PunchhCatalogRedeemable({ redeemable_id: 55, points_required_to_redeem: 100 }),
    );
    await answer('/punchh/reward', { redemption_tracking_code: 'CODE', redeemable_id: 55 });
    await answer('/users/balance', null);
    await purchase;
    // The balance was refused, so the points are reckoned: 500 less the price of 100. The bought
    // reward stands before the held 77.
    expect(shown()).toEqual([400, ['CODE', 77]]);

    // This answer is older than the purchase: its 500 points must not replace the 400, nor its
    // wallet drop "CODE". The offer 91, which is new, is still added.
    olderBalance.flush(balance(500, [], [{ reward_id: 77 }]));
    await answer('/offers', { rewards: [{ reward_id: 91 }] });
    await Promise.all([older.wallet, older.profile]);
    expect(shown()).toEqual([400, ['CODE', 77, 91]]);
  });

  it('shows what the guest holds though the offers cannot be read', async () => {
    await readProfile(balance(0, [], [{ reward_id: 77 }]));
    // The catch turns the rejection into null, so the caller learns of the failure while the state
    // still shows the held reward.
    const wallet = service.getWalletRewards().catch(() => null);
    await answer('/punchh/rewards', []);
    await answer('/offers', null);
    expect(await wallet).toBeNull();
    expect(state().walletRewards?.map((reward) => reward.getId())).toEqual([77]);
  });

  // The columns are the end of the test's name, the codes in the balance afterwards and the id
  // that the purchase gives.
  it.each([
    ['was made', ['older', 'bought'], 'bought'],
    ['was not made', ['older'], undefined],
  ])('tells by the balance that a purchase without an answer %s', async (_, codes, found) => {
    const held = (...redemptions: string[]) =>
      redemptions.map((redemption_tracking_code) => ({ redemption_tracking_code, redeemable_id: 55 }));
    // The older redemption is of the same redeemable 55, so finding that one proves nothing; only
    // a code that wasn't there before shows that the purchase was made.
    await readProfile(balance(500, held('older')));
    // A purchase that wasn't made rejects, which becomes undefined here.
    const purchase = service.purchaseReward(new PunchhCatalogRedeemable({ redeemable_id: 55 })).catch(() => undefined);
    await answer('/punchh/reward', null);
    await answer('/users/balance', balance(400, held(...codes)));
    await answer('/punchh/rewards', []);
    await answer('/offers', { rewards: [] });
    expect((await purchase)?.getId()).toBe(found);
  });

  it('lists redemptions, rewards and offers once each, with their pictures', async () => {
    // "old" and "late" share redeemable 56, and the later one is expected to stand for both.
    // "other" has no entry in the catalogue, so its picture has to come from the offer that names
    // its code.
    const redemptions = [
      { redemption_tracking_code: 'old', redeemable_id: 56 },
      { redemption_tracking_code: 'late', redeemable_id: 56 },
      { redemption_tracking_code: 'other', redeemable_id: 90 },
    ];
    await readProfile(balance(0, redemptions, [{ reward_id: 77 }]));
    const rewards = service.getLoyaltyRewards();
    await answer('/punchh/rewards', [{ redeemable_id: 56, redeemable_image_url: '/soda.webp' }]);
    await answer('/offers', {
      rewards: [
        { reward_id: 77 },
        {
          reward_id: 91,
          reward_image_url: '/lemonade.webp',
          redemption_details: { redemption_tracking_code: 'other' },
        },
      ],
    });
    const wallet = await rewards;
    // The redemptions come first, the last one leading, then the held reward and the offer. 77 is
    // in both the balance and the offers but is listed once.
    expect(wallet.map((reward) => reward.getId())).toEqual(['other', 'late', 77, 91]);
    expect(wallet.slice(0, 2).map((reward) => reward.getImageUri())).toEqual(['/lemonade.webp', '/soda.webp']);
  });

  it('names what is spent by its kind', async () => {
    // The ids are given in the opposite type to the one sent, so the conversion is tested too.
    const bodies: [PurchasableReward, object][] = [
      [new PunchhCatalogRedeemable({ redeemable_id: '12' }), { redeemable_id: 12 }],
      [new PunchhRedeemable({ redeemable_id: 12 }), { reward_id: '12' }],
    ];
    for (const [reward, body] of bodies) {
      // Each purchase is refused below, and without the catch its rejection would go unhandled.
      service.purchaseReward(reward).catch(() => undefined);
      const request = await vi.waitFor(() => http.expectOne('/api/punchh/reward'));
      expect(request.request.body).toEqual(body);
      request.flush(['You do not have enough points.'], { status: 400, statusText: 'Refused' });
    }
  });
});
