import { Directive } from '@angular/core';
import type { RankedReward } from '../../core/flows/dashboard/reward-order';
import type { LoyaltyPointsSummary } from '../../core/models/loyalty/loyalty-points-summary';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { RecentsPageBase } from '../../orders/history/recents-page-base';

/** The guest's orders, with their points, the rewards they hold and those that points buy. */
@Directive()
export abstract class LoyaltyRecentsPageBase extends RecentsPageBase {
  loyaltyPoints = 0;
  /** With separators between the thousands; empty until points are known. */
  loyaltyPointsDisplay = '';
  /** What the guest holds. */
  walletRewards?: WalletReward[];
  /** The points store. */
  purchasableRewards?: PurchasableReward[];
  protected rewardsAwaited = false;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { loyaltyPoints, purchasableRewards, walletRewards } = this.appStateSelectors;
    this.rewardsAwaited = true;
    void this.appStateActions.refreshWallet().finally(() => (this.rewardsAwaited = false));
    this.subscriptions.add(loyaltyPoints.subscribe((points) => this.showPoints(points)));
    this.subscriptions.add(
      purchasableRewards.subscribe((rewards) => (this.purchasableRewards = this.sortRewards(rewards ?? [], true))),
    );
    this.subscriptions.add(
      walletRewards.subscribe((rewards) => (this.walletRewards = this.sortRewards(rewards ?? [], false))),
    );
  }

  override async doRefresh(): Promise<void> {
    await this.appStateActions.refreshWallet();
    await super.doRefresh();
  }

  /** `byPrice` is for the points store. */
  sortRewards<T extends (WalletReward | PurchasableReward) & RankedReward>(rewards: T[], byPrice: boolean): T[] {
    return this.dashboardService.sortRewards(rewards, byPrice);
  }

  /** None left is news, too: a balance that can't be read never arrives here as 0 while one is known. */
  private showPoints(summary: LoyaltyPointsSummary | null | undefined): void {
    const points = /^\d+$/.test(String(summary?.currentPoints)) ? Number(summary!.currentPoints) : null;
    if (summary && points == null) return;
    // They came after this page's own read had failed, which left the wallet empty.
    if (points != null && !this.loyaltyPointsDisplay && !this.rewardsAwaited) void this.appStateActions.refreshWallet();
    this.loyaltyPoints = points ?? 0;
    this.loyaltyPointsDisplay = String(points ?? '').replace(/\B(?=(\d{3})+$)/g, ',');
  }
}
