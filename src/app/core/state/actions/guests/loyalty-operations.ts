/*
 * Reads a guest's profile, points and rewards and passes what arrives to the state through the
 * facade. A refused loyalty read doesn't reach the caller: it is swallowed in getCognitoUser and
 * becomes a plain false in refreshWallet.
 */
import { inject } from '@angular/core';
import { ANEW } from '../../../contracts/loyalty-provider';
import { QuorvaLoyaltyProvider, QuorvaSSOProvider } from '../../../contracts/tokens';
import type { ProviderProfile } from '../../../models/providers/provider-profile';
import type { WalletReward } from '../../../models/loyalty/wallet-reward';
import type { StateAction } from '../state-action';
import { GuestOperationGroup } from './guest-operation-group';

export class LoyaltyOperations extends GuestOperationGroup {
  readonly provider = inject(QuorvaLoyaltyProvider);
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);

  async getCognitoUser(): Promise<ProviderProfile> {
    const user = await this.quorvaSSOProvider.getUser();
    this.facade.dispatch('COGNITO_USER', user);
    const loyaltyUser = user.loyalty?.user;
    if (loyaltyUser) {
      this.provider.getLoyaltyProfile(loyaltyUser).catch(() => {
        // logged by the request core; the guest is known without their points
      });
    }
    return user;
  }

  /**
   * True needs both reads to succeed and a balance that differs from the one noted before the
   * first request.
   */
  async refreshWallet(): Promise<boolean> {
    const known = this.state.punchhUser?.balance;
    const profile = await this.provider.getLoyaltyProfile(null, ANEW).catch(() => null);
    const wallet = await this.getWalletRewards(ANEW).catch(() => null); // both are logged with their requests
    return !!wallet && !!profile?.balance && profile.balance !== known; // the known one stands in for a failed read
  }

  async getWalletRewards(ttl?: string): Promise<StateAction<WalletReward[] | null> | undefined> {
    // The session is noted before the request. If another has begun when the rewards arrive, they
    // are dropped and undefined comes back, which refreshWallet counts as a failed read.
    const session = this.sessionIdentity.current;
    const rewards = await this.facade.getLoyaltyRewards(undefined, ttl);
    return this.sessionIdentity.current === session
      ? this.facade.dispatch('WALLET_REWARDS', rewards ?? null)
      : undefined;
  }
}
