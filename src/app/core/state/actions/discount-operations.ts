import { inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import type { Basket } from '../../models/basket';
import type { LoyaltyReward } from '../../models/loyalty-reward';
import type { WalletReward } from '../../models/wallet-reward';
import { settingsStore } from '../../settings/settings-store';
import { SessionIdentity } from '../session-identity';
import type { StateAction } from './state-action';
import { DiagnosticCoupons } from './diagnostic-coupons';
import { OperationGroup } from './operation-group';

export interface RewardEntry {
  reward: LoyaltyReward;
  quantity: number;
}

type Change = StateAction<Basket> | void;

/** Tip, coupon and rewards of the basket. */
export class DiscountOperations extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly diagnosticCoupons = new DiagnosticCoupons();

  async applyTip(index?: number | null, amount?: number | null, isDefault?: boolean): Promise<void> {
    if (isDefault != null) this.facade.dispatch(isDefault ? 'SET_DEFAULT_TIP' : 'SET_USER_TIP', true);
    this.facade.dispatch('SET_TIP_INDEX', index ?? null);
    const tip = amount ?? 0;
    const wanted = amount != null || index == null;
    if (!wanted || tip === (this.state.basket?.tip ?? 0)) return;
    await this.change((basket) => this.oloOrderingService.applyTip(basket, tip));
  }

  async applyCoupon(code: string): Promise<void> {
    const diagnostic = this.diagnosticCoupons.find(code);
    if (diagnostic) {
      await this.diagnosticCoupons.copy(diagnostic);
      this.facade.clearCouponCode$.next();
      throw { error: `${diagnostic.key}_shown` };
    }
    await this.change(async (basket) => {
      const [applied] = basket.appliedrewards ?? [];
      if (applied && !settingsStore.canCombineCouponsWithRewards) {
        await this.oloOrderingService.removeReward(basket, applied.getId());
      }
      return this.oloOrderingService.applyCoupon(basket, code);
    });
  }

  async removeCoupon(): Promise<void> {
    await this.change((basket) => this.oloOrderingService.removeCoupon(basket));
  }

  async applyRewards(entries: RewardEntry[]): Promise<Change> {
    await this.change(async (basket) => {
      if (basket.coupon && !settingsStore.canCombineCouponsWithRewards)
        await this.oloOrderingService.removeCoupon(basket);
      for (const applied of basket.appliedrewards ?? []) {
        if (entries.some(({ reward }) => isSame(reward, applied))) {
          await this.oloOrderingService.removeReward(basket, applied.getId());
        }
      }
      return this.oloOrderingService.applyRewards(basket, entries);
    });
    return this.checkAfterReward();
  }

  async removeReward(reward: LoyaltyReward): Promise<Change> {
    await this.change((basket) => this.oloOrderingService.removeReward(basket, reward.getId()));
    return this.checkAfterReward();
  }

  async getRewards(ttl?: string): Promise<void> {
    const basket = this.state.basket;
    if (!basket) return;
    try {
      const rewards = await this.oloOrderingService.qualifyingRewards(
        this.state.authentication,
        Number(basket.vendorid),
      );
      this.listRewards(basket, rewards, ttl).catch(() => {
        // the scheme and the list shown before stay
      });
    } catch (failure) {
      throw this.report(failure);
    }
  }

  /** The pages show the pictures of the loyalty programme; the ordering service has none of its own. */
  private async listRewards(basket: Basket, qualifying: LoyaltyReward[], ttl?: string): Promise<void> {
    const session = this.sessionIdentity.current;
    const scheme = await this.oloOrderingService.loyaltySchemes(this.state.authentication, basket);
    if (session !== this.sessionIdentity.current) return;
    this.facade.dispatch('LOYALTY_SCHEME', scheme);

    const held: WalletReward[] = (await this.facade.getLoyaltyRewards(qualifying, ttl)) ?? [];
    if (session !== this.sessionIdentity.current) return;
    const byReference = new Map<unknown, LoyaltyReward>();
    for (const reward of qualifying) {
      if (byReference.has(reward.reference)) continue;
      const picture = held.find((candidate) => candidate.getReference() === reward.reference)?.getImageUri();
      if (picture) reward.loyaltyProviderImageUrl = picture;
      byReference.set(reward.reference, reward);
    }
    this.facade.dispatch('LIST_REWARDS', [...byReference.values()]);
  }

  /**
   * Shows what the server made of a change. After a failure the basket is read anew, and a discount that had to give way
   * is put back: the total that the guest sees is always the one they will pay.
   */
  private async change(send: (basket: Basket) => Promise<Basket>): Promise<void> {
    const before = this.state.basket;
    try {
      this.facade.dispatch('SET_BASKET', await send(this.basket));
    } catch (failure) {
      if (before) await this.restoreDiscounts(before);
      throw this.report(failure);
    }
  }

  private async restoreDiscounts(before: Basket): Promise<void> {
    const basket = (await this.facade.getBasket(true))?.payload;
    if (!basket) return;
    const code = !basket.coupon && before.coupon?.couponcode;
    const rewards = lostRewards(before, basket);
    try {
      if (code) this.facade.dispatch('SET_BASKET', await this.oloOrderingService.applyCoupon(basket, code));
      if (rewards.length) {
        this.facade.dispatch('SET_BASKET', await this.oloOrderingService.applyRewards(basket, rewards));
      }
    } catch {
      // the discount is gone for good, and the basket as last read says so
    }
  }

  private async checkAfterReward(): Promise<Change> {
    return settingsStore.disableValidationOnDiscounts ? this.facade.getBasket() : this.facade.validateBasket();
  }
}

function isSame(one: LoyaltyReward, other: LoyaltyReward): boolean {
  return one.getId() === other.getId() || one.getReference() === other.getReference();
}

function lostRewards(before: Basket, now: Basket): RewardEntry[] {
  const applied = now.appliedrewards ?? [];
  return (before.appliedrewards ?? [])
    .filter((reward) => !applied.some((present) => present.getReference() === reward.getReference()))
    .map((reward) => ({ reward, quantity: 1 }));
}
