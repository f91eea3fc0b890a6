import { Directive } from '@angular/core';
import { distinctUntilChanged, map } from 'rxjs';
import type { LoyaltyPointsSummary } from '../../core/models/loyalty-points-summary';
import type { PurchasableReward } from '../../core/models/purchasable-reward';
import type { WalletReward } from '../../core/models/wallet-reward';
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

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { loyaltyPoints, punchhUser, purchasableRewards, walletRewards } = this.appStateSelectors;
    // The wallet is made from the guest's balance, which is still on its way when their visit begins on this page.
    const hasBalance = punchhUser.pipe(
      map((guest) => Boolean(guest?.balance)),
      distinctUntilChanged(),
    );
    this.subscriptions.add(
      hasBalance.subscribe(() => {
        this.appStateActions.getWalletRewards().catch(() => null); // logged with the request; the wallet stays as it was
      }),
    );
    this.subscriptions.add(loyaltyPoints.subscribe((points) => this.showPoints(points)));
    this.subscriptions.add(
      purchasableRewards.subscribe((rewards) => {
        if (rewards) this.purchasableRewards = this.sortRewards(rewards, true);
      }),
    );
    this.subscriptions.add(
      walletRewards.subscribe((rewards) => {
        if (rewards) this.walletRewards = this.sortRewards(rewards, false);
      }),
    );
  }

  /** `byPrice` is for the points store. */
  sortRewards<T extends WalletReward | PurchasableReward>(rewards: T[], byPrice: boolean): T[] {
    return this.dashboardService.sortRewards(rewards as any[], byPrice);
  }

  /** None left is news, too: a balance that can't be read never arrives here as 0 while one is known. */
  private showPoints(summary: LoyaltyPointsSummary | null | undefined): void {
    const points = /^\d+$/.test(String(summary?.currentPoints)) ? Number(summary!.currentPoints) : null;
    if (points == null) return;
    this.loyaltyPoints = points;
    this.loyaltyPointsDisplay = String(points).replace(/\B(?=(\d{3})+$)/g, ',');
  }
}
