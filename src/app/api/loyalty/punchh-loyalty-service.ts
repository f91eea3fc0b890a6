import { Injectable, inject } from '@angular/core';
import type { LoyaltyProvider } from '../../core/contracts/loyalty-provider';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';
import { LoyaltyProviderType, SsoProviderType } from '../../core/models/enumerations';
import { LoyaltyChallenge } from '../../core/models/loyalty/loyalty-challenge';
import type { LoyaltyHistoryEvent } from '../../core/models/loyalty/loyalty-history-event';
import { LoyaltyPointsSummary } from '../../core/models/loyalty/loyalty-points-summary';
import type { ProviderProfile } from '../../core/models/providers/provider-profile';
import { PunchhBalance } from '../../core/models/loyalty/punchh-balance';
import { PunchhRedeemable } from '../../core/models/loyalty/punchh-redeemable';
import { PunchhRedemption } from '../../core/models/loyalty/punchh-redemption';
import { PunchhReward } from '../../core/models/loyalty/punchh-reward';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SessionIdentity } from '../../core/state/session-identity';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { failureKind } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { PunchhApiService } from './punchh-api-service';

/** The brand's loyalty programme. It keeps nothing itself: what it reads goes to the state. */
@Injectable({ providedIn: 'root' })
export class PunchhLoyaltyService implements LoyaltyProvider {
  readonly provider = LoyaltyProviderType.PUNCHH;
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);
  private readonly punchhApiService = inject(PunchhApiService);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly stateDispatcher = inject(StateDispatcher);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly loggerService = inject(LoggerService).for('PunchhLoyaltyService');

  /** Of purchases without an answer: what the guest had redeemed before each, by session and reward. */
  private readonly inDoubt = new Map<string, PunchhRedemption[]>();

  /** Counts reads as they leave and purchases as they are answered: what is older than the state never replaces it. */
  private moment = 0;
  private readonly newest = { balance: 0, offers: 0, purchase: 0 };

  /**
   * Also stores the profile and the points. A balance that cannot be read leaves the guest with the points known so far, or
   * with none in the state, which isn't 0.
   */
  async getLoyaltyProfile(user?: ProviderProfile | null, ttl?: string): Promise<PunchhUser> {
    const session = this.sessionIdentity.current;
    const profile = this.profileOf(user ?? (await this.quorvaSSOProvider.getUser()));
    profile.balance = await this.balanceOf(profile, ttl);
    if (session !== this.sessionIdentity.current) return profile; // the guest has left, and the points with them
    this.store(profile);
    return profile;
  }

  /**
   * Redemptions first, the latest leading, then rewards, then offers. Without a balance in the state the wallet is empty.
   * When catalogue or offers can't be read it rejects, and stores what is known without them.
   */
  async getLoyaltyRewards(ttl?: string): Promise<WalletReward[]> {
    if (!this.appStateSelectors.snapshot.punchhUser?.balance) return [];
    const session = this.sessionIdentity.current;
    try {
      await this.getPurchasableRewards(ttl);
      const asked = ++this.moment;
      const offers = await this.punchhApiService.getPunchhUserOffers(ttl);
      return this.walletWith(this.isNews('offers', asked) ? offers : this.knownOffers());
    } catch (failure) {
      if (session === this.sessionIdentity.current)
        this.dispatch('WALLET_REWARDS', this.walletWith(this.knownOffers()));
      throw failure;
    }
  }

  async getPurchasableRewards(ttl?: string): Promise<{ type: string; payload: PurchasableReward[] }> {
    return this.dispatch('PURCHASABLE_REWARDS', await this.punchhApiService.getPunchhRedeemables(ttl));
  }

  async getWalletRewards(ttl?: string): Promise<{ type: string; payload: WalletReward[] }> {
    const session = this.sessionIdentity.current;
    const payload = await this.getLoyaltyRewards(ttl);
    return session === this.sessionIdentity.current
      ? this.dispatch('WALLET_REWARDS', payload)
      : { type: 'WALLET_REWARDS', payload: [] };
  }

  checkProfileInstance(profile: unknown): boolean {
    return this.quorvaSSOProvider.checkProfileInstance(profile);
  }

  async purchaseReward(reward: PurchasableReward): Promise<PunchhRedemption> {
    const session = this.sessionIdentity.current;
    const purchase = `${session} ${reward.getPurchaseId()}`;
    const doubted = this.inDoubt.get(purchase);
    if (doubted) {
      // The guest tries again what seemed to fail: it must not be paid twice. As long as the balance can't be read, it isn't tried.
      const bought = await this.findPurchase(reward, doubted);
      this.inDoubt.delete(purchase);
      if (bought) return bought;
    }
    const before = this.redemptions();
    let redemption: PunchhRedemption;
    try {
      redemption = await this.punchhApiService.purchaseRedeemable(reward);
    } catch (failure) {
      if (failureKind(failure) === 'refusal') throw failure;
      const bought = await this.findPurchase(reward, before).catch(() => undefined);
      if (bought) return bought;
      this.inDoubt.set(purchase, before); // it may still arrive
      throw failure;
    }
    if (session === this.sessionIdentity.current) this.showPurchase(reward, redemption);
    await this.refreshPoints();
    this.getWalletRewards().catch((failure: unknown) =>
      this.loggerService.error('wallet not refreshed after a purchase', failure),
    );
    return redemption;
  }

  getLoyaltyHistory(): Promise<LoyaltyHistoryEvent[]> {
    return this.punchhApiService.getPunchhHistory();
  }

  /** Turns banked money into a reward; gives its entry in the wallet. */
  async createPunchhRedemptionFromBankedCurrency(amount: number): Promise<WalletReward> {
    const redemption = await this.punchhApiService.createRedemptionFromBankedCurrencyPunchh(amount);
    await this.refreshPoints();
    const wallet = await this.getLoyaltyRewards().catch(() => []); // the money is spent: the redemption itself will do
    return wallet.find((reward) => reward.getId() === redemption.getId()) ?? redemption;
  }

  async fetchPunchhChallenges(): Promise<LoyaltyChallenge[]> {
    const { challenges } = await this.punchhApiService.getPunchhChallenges(true);
    const detailed: LoyaltyChallenge[] = [];
    await Promise.all(
      challenges.map(async (challenge) => {
        const details = await this.punchhApiService.getPunchhChallengeById(challenge.id!, true);
        detailed.push(new LoyaltyChallenge({ ...challenge, ...details }));
      }),
    );
    return this.dispatch('SET_PUNCHH_CHALLENGES', detailed).payload;
  }

  fetchPunchhMembershipLevelQualificationPoints(): Promise<Record<string, unknown>> {
    return this.punchhApiService.getPunchhMembershipLevelQualificationPoints();
  }

  /** The account service's record becomes a loyalty profile, unless the loyalty service keeps the accounts itself. */
  private profileOf(user: ProviderProfile): PunchhUser {
    if (this.checkProfileInstance(user)) return user.loyaltyProfile ?? user;
    const profile = new PunchhUser(user);
    if (settingsStore.supportsAPIv5 || settingsStore.ssoProvider !== SsoProviderType.PUNCHH)
      user.loyaltyProfile = profile;
    return profile;
  }

  private async balanceOf(profile: PunchhUser, ttl?: string): Promise<PunchhBalance | undefined> {
    const asked = ++this.moment;
    try {
      const balance = await this.punchhApiService.getPunchhBalance(ttl);
      if (asked > this.newest.purchase && this.isNews('balance', asked)) return balance;
    } catch {
      this.loggerService.error('unable to retrieve user balance in punchh');
    }
    const known = this.appStateSelectors.snapshot.punchhUser;
    return known?.email === profile.email ? known?.balance : undefined;
  }

  private isNews(kind: 'balance' | 'offers', asked: number): boolean {
    if (asked < this.newest[kind]) return false;
    this.newest[kind] = asked;
    return true;
  }

  private store(profile: PunchhUser): void {
    const { balance } = profile;
    const points = balance?.account_balance;
    this.dispatch('PUNCHH_USER', profile);
    this.dispatch(
      'LOYALTY_POINTS',
      balance
        ? new LoyaltyPointsSummary({
            currentPoints: points?.redeemable_points ?? 0,
            lifetimePoints: points?.lifetime_points ?? 0,
          })
        : null,
    );
  }

  /** From the balance and the catalogue in the state. */
  private walletWith(offers: PunchhReward[]): WalletReward[] {
    const { punchhUser, purchasableRewards } = this.appStateSelectors.snapshot;
    const balance = punchhUser?.balance ?? new PunchhBalance();
    const redemptions = latestRedemptions(balance).map((held) => withPicture(held, purchasableRewards ?? [], offers));
    const wallet: WalletReward[] = [...redemptions, ...(balance.rewards ?? [])];
    for (const offer of offers) {
      if (!wallet.some((reward) => reward.getId() === offer.getId())) wallet.push(offer);
    }
    return wallet;
  }

  private knownOffers(): PunchhReward[] {
    return (this.appStateSelectors.snapshot.walletRewards ?? []).filter((held) => held instanceof PunchhReward);
  }

  /** By its answer alone, since nothing may be readable afterwards. */
  private showPurchase(reward: PurchasableReward, redemption: PunchhRedemption): void {
    this.newest.purchase = ++this.moment;
    const user = this.appStateSelectors.snapshot.punchhUser;
    if (!user?.balance || this.redemptions().some((held) => held.getId() === redemption.getId())) return;
    const { account_balance: points, rewards } = user.balance;
    const isHeld = reward instanceof PunchhRedeemable;
    const remains = (held: PunchhReward) => !isHeld || String(held.getId()) !== reward.getPurchaseId();
    const balance = new PunchhBalance({
      ...user.balance,
      account_balance: {
        ...points,
        redeemable_points: (points?.redeemable_points ?? 0) - (isHeld ? 0 : (reward.getPrice() ?? 0)),
      },
      active_redemptions: [...this.redemptions(), redemption],
      rewards: rewards?.filter(remains),
    });
    this.store(new PunchhUser({ ...user, balance }));
    this.dispatch('WALLET_REWARDS', this.walletWith(this.knownOffers().filter(remains)));
  }

  /** The answer was lost, and the points may be spent all the same: the balance tells. Rejects when that can't be read. */
  private async findPurchase(
    reward: PurchasableReward,
    before: PunchhRedemption[],
  ): Promise<PunchhRedemption | undefined> {
    if (!(await this.refreshPoints())) throw new Error('Nobody can tell whether the reward was bought');
    await this.getWalletRewards().catch(() => null); // logged with the request
    const bought = this.redemptions().find(
      (held) =>
        held.getReference() === String(reward.getPurchaseId()) && !before.some((old) => old.getId() === held.getId()),
    );
    return bought && new PunchhRedemption({ ...bought, redemption_image_url: reward.getImageUri() });
  }

  private redemptions(): PunchhRedemption[] {
    return this.appStateSelectors.snapshot.punchhUser?.balance?.active_redemptions ?? [];
  }

  /** After points were spent; whether they could be read. What was bought is the guest's by now, so nothing here may fail it. */
  private async refreshPoints(): Promise<boolean> {
    try {
      const user = await this.quorvaSSOProvider.getUser().catch(() => this.appStateSelectors.snapshot.authentication);
      const since = this.moment;
      await this.getLoyaltyProfile(user, '0');
      return this.newest.balance > since;
    } catch (failure) {
      this.loggerService.error('points not refreshed after a purchase', failure);
      return false;
    }
  }

  private dispatch<T>(type: string, payload: T): { type: string; payload: T } {
    this.stateDispatcher.dispatch(type, payload);
    return { type, payload };
  }
}

/** The balance lists redemptions oldest first; of several for one item only the latest counts. */
function latestRedemptions({ active_redemptions }: PunchhBalance): PunchhRedemption[] {
  const latestFirst = [...(active_redemptions ?? [])].reverse();
  return latestFirst.filter(
    ({ redeemable_id }, index) =>
      latestFirst.findIndex((redemption) => redemption.redeemable_id === redeemable_id) === index,
  );
}

/** A redemption comes without the picture of what was redeemed. */
function withPicture(
  redemption: PunchhRedemption,
  catalogue: PurchasableReward[],
  offers: PunchhReward[],
): PunchhRedemption {
  const source =
    catalogue.find((reward) => reward.getPurchaseId() === redemption.getReference()) ??
    offers.find((offer) => offer.redemption_details?.getId() === redemption.getId());
  return new PunchhRedemption({
    ...redemption,
    redemption_image_url: source?.getImageUri() ?? redemption.redemption_image_url,
  });
}
