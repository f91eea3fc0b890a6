import { Injectable, type OnDestroy, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BehaviorSubject, Subscription, withLatestFrom } from 'rxjs';
import { PunchhRedemption } from '../../../core/models/loyalty/punchh-redemption';
import type { PunchhUser } from '../../../core/models/providers/punchh-user';
import type { PurchasableReward } from '../../../core/models/loyalty/purchasable-reward';
import type { UnifiedReward } from '../../../core/models/loyalty/unified-reward';
import type { WalletReward } from '../../../core/models/loyalty/wallet-reward';
import { UnifiedRewardsConverter } from '../../../core/services/unified-rewards-converter';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { LoggerService } from '../../../core/util/logger-service';
import { offeredRewards } from './offered-rewards';

/** The rewards and offers that a guest can add to a scan code. */
@Injectable({ providedIn: 'root' })
export class ParRewardService implements OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly unifiedRewardsConverter = inject(UnifiedRewardsConverter);
  private readonly loggerService = inject(LoggerService).for('ParRewardService');

  /** Keeps its last list between visits of the same guest. */
  readonly validRewards$ = new BehaviorSubject<UnifiedReward[]>([]);
  private rewardSubscription = Subscription.EMPTY;
  private visit = 0;
  private spentAtChoice = 0;

  constructor() {
    this.appStateSelectors.guestChanged.pipe(takeUntilDestroyed()).subscribe(() => this.validRewards$.next([]));
  }

  /** Reads the guest's rewards anew and follows them until `cleanup`. Never fails; tells whether the list is fresh. */
  async loadRewards(): Promise<boolean> {
    const visit = this.visit;
    const isFresh = await this.appStateActions.refreshWallet().catch(() => false);
    if (visit !== this.visit) return false; // the page was left
    this.rewardSubscription.unsubscribe();
    const { walletRewards, purchasableRewards, punchhUser } = this.appStateSelectors;
    this.rewardSubscription = walletRewards
      .pipe(withLatestFrom(purchasableRewards, punchhUser))
      .subscribe(([held, forSale, guest]) => this.validRewards$.next(this.offered(held ?? [], forSale ?? [], guest)));
    return isFresh;
  }

  /** From now on the reward may be taken at the till. */
  noteChoice(): void {
    this.spentAtChoice = this.pointsSpent();
  }

  /** The till tells nobody: a held reward has left the wallet, and one for points shows only in the balance. */
  isUsedUp({ id, type, points }: UnifiedReward): boolean {
    if (!this.validRewards$.value.some((offered) => offered.id === id && offered.type === type)) return true;
    return !!points && this.pointsSpent() - this.spentAtChoice >= points;
  }

  cleanup(): void {
    this.visit++;
    this.rewardSubscription.unsubscribe();
  }

  ngOnDestroy(): void {
    this.cleanup();
  }

  /** Unlike the balance, it doesn't change by the points that the same visit earns. */
  private pointsSpent(): number {
    const points = this.appStateSelectors.snapshot.punchhUser?.balance?.account_balance;
    return (points?.lifetime_points ?? 0) - (points?.redeemable_points ?? 0);
  }

  private offered(held: WalletReward[], forSale: PurchasableReward[], guest?: PunchhUser | null): UnifiedReward[] {
    try {
      const rewards = [
        ...held.filter(isUnused).map((reward) => this.unifiedRewardsConverter.convertWalletReward(reward)),
        ...forSale.map((reward) => this.unifiedRewardsConverter.convertPurchasbleReward(reward)),
      ];
      return offeredRewards(rewards, guest?.balance?.account_balance?.redeemable_points ?? 0);
    } catch (failure) {
      this.loggerService.error('Error processing rewards:', failure);
      return [];
    }
  }
}

/** What is redeemed already has a code of its own. */
const isUnused = (reward: WalletReward) => !(reward instanceof PunchhRedemption) && !('redemption_id' in reward);
