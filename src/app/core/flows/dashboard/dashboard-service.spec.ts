/*
 * Covers the account helpers: signing out, greeting, ranking rewards, favourites, addresses and
 * expiry dates. Each test builds a new service over a mutable snapshot, and the settings select
 * the branch that ranks rewards by points. Questions to the guest and navigation are mocks shared
 * by the tests, which is why they are reset before each one.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Address } from '../../models/places/address';
import { Restaurant } from '../../models/stores/restaurant';
import { settingsStore } from '../../settings/settings-store';
import { AppStateActions } from '../../state/actions/app-state-actions';
import { AppStateSelectors } from '../../state/app-state-selectors';
import { AzureGuardService } from './azure-guard-service';
import { DashboardService } from './dashboard-service';

describe('DashboardService', () => {
  const before = { ...settingsStore };
  const ask = vi.fn();
  const userLoggedOut = vi.fn();
  const navigateByUrl = vi.fn();
  let snapshot: Record<string, unknown>;
  let service: DashboardService;

  beforeEach(() => {
    vi.resetAllMocks();
    // With `sessionm` off and `punchh` on, rewards are sorted by the points they cost, and those
    // without a price are dropped.
    Object.assign(settingsStore, { loggerLevels: [], azure: false, sessionm: false, punchh: true });
    snapshot = {};
    TestBed.configureTestingModule({
      providers: [
        { provide: AppStateActions, useValue: { ask, userLoggedOut } },
        {
          provide: AppStateSelectors,
          useValue: {
            // Read afresh on each access, so a test can sign a guest in or change the balance
            // after the service exists.
            get snapshot() {
              return snapshot;
            },
          },
        },
        { provide: AzureGuardService, useValue: {} },
        { provide: Router, useValue: { navigateByUrl } },
        { provide: TranslateService, useValue: { instant: (key: string) => key } },
      ],
    });
    service = TestBed.inject(DashboardService);
  });
  afterEach(() => {
    vi.useRealTimers();
    Object.assign(settingsStore, before);
  });

  it('signs out only after a yes, and leads to the start', async () => {
    // The first question gets a no, later ones a yes.
    ask.mockResolvedValueOnce(false).mockResolvedValue(true);
    await service.handleOnLogout();
    expect(userLoggedOut).not.toHaveBeenCalled();
    await service.handleOnLogout();
    expect(navigateByUrl).toHaveBeenLastCalledWith('/');
    userLoggedOut.mockRejectedValue(new Error());
    await service.handleOnLogout();
    // Still the one call from the second attempt: a failed sign-out leaves the guest where they
    // are.
    expect(navigateByUrl).toHaveBeenCalledOnce();
  });

  it.each([
    ['00:30', 'morning'],
    ['11:59', 'morning'],
    ['12:00', 'afternoon'],
    ['19:59', 'afternoon'],
    ['20:00', 'evening'],
  ])('greets at %s', (time, greeting) => {
    // A date and time without a zone is read as local time, which is what the greeting goes by, so
    // the cases hold in any time zone.
    vi.useFakeTimers({ now: new Date(`2025-03-04T${time}`) });
    expect(service.getGreeting()).toBe(`Common.Greeting.${greeting}`);
  });

  it('finds the next reward that the points do not pay for yet', () => {
    const reward = (cost: number, price = cost) => ({ points_required_to_redeem: cost, getPrice: () => price });
    // Sorted by cost this leaves 30, 50 and 100, as the reward for 45 has a price of 0. A balance
    // of 40 therefore leads to 50, not 45. A balance of 0 gives null without a search, and 100
    // gives null because no cost exceeds it.
    const rewards = [reward(100), reward(30), reward(50), reward(45, 0)];
    for (const [userBalance, nextLevel] of [
      [40, 50],
      [0, null],
      [100, null],
    ]) {
      snapshot['loyaltyPoints'] = { currentPoints: userBalance };
      expect(service.punchhPointBalanceInfo(rewards)).toEqual({ userBalance, nextLevel });
    }
    // Without `byPrice` this branch hands back the very same array, not a copy.
    expect(service.sortRewards(rewards)).toBe(rewards);
  });

  it('knows the favourites of a signed-in guest, and addresses that say the same', () => {
    const [mine, theirs] = [new Restaurant({ id: 1 }), new Restaurant({ id: 1, externalFavorite: true })];
    // Nobody is signed in yet, so even a store on the list doesn't count as a favourite.
    expect(service.setHeartForFavoriteLocation(mine, [mine])).toBe(false);
    snapshot['authentication'] = {};
    expect(service.setHeartForFavoriteLocation(mine, [mine])).toBe(true);
    expect(service.canEditFavoriteLocation(mine, [theirs])).toBe(false);
    expect(service.canEditFavoriteLocation(mine, null)).toBe(true);
    // Only the ids differ, so the first of the two is kept, while the building makes `flat` a
    // place of its own.
    const [home, again] = ['1', '2'].map((id) => new Address({ id, streetaddress: '12 Juniper Lane' }));
    const flat = new Address({ streetaddress: '12 Juniper Lane', building: '4' });
    expect(service.filterDuplicateAddresses([home, again, flat])).toEqual([home, flat]);
    expect(service.formatExpiration('2027-04')).toBe('04/27');
  });
});
