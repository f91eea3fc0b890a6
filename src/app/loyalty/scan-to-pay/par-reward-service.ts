import { Injectable, type OnDestroy, inject } from '@angular/core';
import { BehaviorSubject, Subscription, withLatestFrom } from 'rxjs';
import { PunchhRedemption } from '../../core/models/punchh-redemption';
import type { PunchhUser } from '../../core/models/punchh-user';
import type { PurchasableReward } from '../../core/models/purchasable-reward';
import type { UnifiedReward } from '../../core/models/unified-reward';
import type { WalletReward } from '../../core/models/wallet-reward';
import { UnifiedRewardsConverter } from '../../core/services/unified-rewards-converter';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SessionIdentity } from '../../core/state/session-identity';
import { LoggerService } from '../../core/util/logger-service';
import { offeredRewards } from './offered-rewards';

/** The rewards and offers that a guest can add to a scan code. */
@Injectable({ providedIn: 'root' })
export class ParRewardService implements OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly unifiedRewardsConverter = inject(UnifiedRewardsConverter);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly loggerService = inject(LoggerService).for('ParRewardService');

  /** Keeps its last list between visits of the same guest. */
  readonly validRewards$ = new BehaviorSubject<UnifiedReward[]>([]);
  private rewardSubscription = Subscription.EMPTY;
  private session = this.sessionIdentity.current;
  private visit = 0;

  /** Reads the guest's rewards anew and follows them until `cleanup`. Never fails: without an answer the list is empty. */
  async loadRewards(): Promise<void> {
    this.cleanup();
    const visit = this.visit;
    if (this.session !== this.sessionIdentity.current) this.validRewards$.next([]); // the last guest's
    this.session = this.sessionIdentity.current;
    try {
      // Without the guest's balance the wallet counts as empty; after a reload it may still be on its way.
      if (!this.appStateSelectors.snapshot.punchhUser?.balance) await this.appStateActions.getPunchhUser();
      await this.appStateActions.getWalletRewards();
    } catch (failure) {
      if (visit !== this.visit) return;
      this.loggerService.error('Error loading rewards:', failure);
      this.validRewards$.next([]);
      return;
    }
    if (visit !== this.visit) return; // the page was left, or asked again
    const { walletRewards, purchasableRewards, punchhUser } = this.appStateSelectors;
    this.rewardSubscription = walletRewards
      .pipe(withLatestFrom(purchasableRewards, punchhUser))
      .subscribe(([held, forSale, guest]) => this.validRewards$.next(this.offered(held ?? [], forSale ?? [], guest)));
  }

  cleanup(): void {
    this.visit++;
    this.rewardSubscription.unsubscribe();
  }

  ngOnDestroy(): void {
    this.cleanup();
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
