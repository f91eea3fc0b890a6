/*
 * Stands in for the real loyalty service and passes calls on to it. The asynchronous methods first
 * wait for `service`, then hand over their arguments and return its answer or its failure.
 */
import { Injectable, Injector, inject } from '@angular/core';
import type { LoyaltyProvider } from '../../core/contracts/loyalty-provider';
import { QuorvaSSOProvider } from '../../core/contracts/tokens';
import type { ProviderProfile } from '../../core/models/providers/provider-profile';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import { fetched } from '../../core/util/fetched';

/** Loads `PunchhLoyaltyService` with the first question about points: nobody has any before they sign in. */
@Injectable({ providedIn: 'root' })
export class LazyPunchhLoyalty implements LoyaltyProvider {
  private readonly injector = inject(Injector);
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);

  async getLoyaltyProfile(user?: ProviderProfile | null, ttl?: string) {
    return (await this.service()).getLoyaltyProfile(user, ttl);
  }

  async getLoyaltyRewards(ttl?: string) {
    return (await this.service()).getLoyaltyRewards(ttl);
  }

  async getPurchasableRewards(ttl?: string) {
    return (await this.service()).getPurchasableRewards(ttl);
  }

  async getWalletRewards(ttl?: string) {
    return (await this.service()).getWalletRewards(ttl);
  }

  /**
   * Has to answer without waiting, so it can't load the service and asks the sign-in provider
   * instead.
   */
  checkProfileInstance(profile: unknown): boolean {
    return this.quorvaSSOProvider.checkProfileInstance(profile);
  }

  async purchaseReward(reward: PurchasableReward) {
    return (await this.service()).purchaseReward(reward);
  }

  async getLoyaltyHistory() {
    return (await this.service()).getLoyaltyHistory();
  }

  /**
   * The injector gives the same instance to later calls, so what the service remembers lasts
   * between them.
   */
  private async service() {
    // A static import of the class would put it into the code that is loaded at the start.
    const { PunchhLoyaltyService } = await fetched(() => import('./punchh-loyalty-service'));
    return this.injector.get(PunchhLoyaltyService);
  }
}
