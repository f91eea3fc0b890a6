/*
 * Changes the tip, the coupon and the rewards of the bag. The changes hand `change` a `send` that
 * calls the ordering service and an `arrived` that tests a bag for the wanted result; adding a
 * coupon or rewards also brings an `undo`, since it may first take away a discount that cannot be
 * combined. Reward changes end in a check of the bag. A tip choice enters the state before its
 * request and is put back if that fails. Listing rewards changes no bag, and stops when the
 * session is no longer the same.
 */
import { inject } from '@angular/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import type { Basket } from '../../../models/basket/basket';
import type { LoyaltyReward } from '../../../models/loyalty/loyalty-reward';
import type { WalletReward } from '../../../models/loyalty/wallet-reward';
import { settingsStore } from '../../../settings/settings-store';
import { failureKind } from '../../../util/failures';
import { SessionIdentity } from '../../session-identity';
import type { TipChoice } from '../../store/app-state';
import type { StateAction } from '../state-action';
import { DiagnosticCoupons } from './diagnostic-coupons';
import { OperationGroup } from '../operation-group';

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

  /** The last choice that the bag has followed; noted while others are under way. */
  private standingTip?: TipChoice;
  /**
   * Calls of `applyTip` that have not ended. Say choice 1 stands, and 2 and 3 are picked in quick
   * succession: if 2 fails, the count is still 2 and nothing is restored, as 3 is now chosen; if 3
   * then fails too, the count is 1 and choice 1 comes back.
   */
  private tipsUnderWay = 0;

  async applyTip(index?: number | null, amount?: number | null, isDefault?: boolean): Promise<void> {
    // Only the first of overlapping calls takes the snapshot, before any dispatch; a later one
    // would record a choice still unconfirmed.
    if (!this.tipsUnderWay++) this.standingTip = tipChoiceOf(this.state);
    if (isDefault != null) this.facade.dispatch(isDefault ? 'SET_DEFAULT_TIP' : 'SET_USER_TIP', true);
    this.facade.dispatch('SET_TIP_INDEX', index ?? null);
    const choice = tipChoiceOf(this.state);
    const tip = amount ?? 0;
    const holds = (basket: Basket) => (basket.tip ?? 0) === tip;
    try {
      // An index without an amount only marks the choice and sends nothing. Without a bag, a tip
      // of 0 is not sent either.
      if ((amount != null || index == null) && (tip || this.state.basket)) {
        await this.change({
          send: (basket) => (holds(basket) ? basket : this.oloOrderingService.applyTip(basket, tip)),
          arrived: holds,
        });
      }
      this.standingTip = choice;
    } catch (failure) {
      // Else the choice that failed would be applied with the next change of the bag, or after a reload.
      if (this.tipsUnderWay === 1) this.facade.dispatch('RESTORE_TIP_CHOICE', this.standingTip);
      throw failure;
    } finally {
      this.tipsUnderWay--;
    }
  }

  async applyCoupon(code: string): Promise<void> {
    const diagnostic = this.diagnosticCoupons.find(code);
    if (diagnostic) {
      await this.diagnosticCoupons.copy(diagnostic);
      this.facade.clearCouponCode$.next();
      // Ends the call before any change of the bag; the trace word, for instance, gives the error
      // `qv_trace_id_shown`.
      throw { error: `${diagnostic.key}_shown` };
    }
    await this.change({
      send: async (basket) => {
        const [applied] = basket.appliedrewards ?? [];
        if (applied && !settingsStore.canCombineCouponsWithRewards) {
          await this.oloOrderingService.removeReward(basket, applied.getId());
        }
        return this.oloOrderingService.applyCoupon(basket, code);
      },
      // Ignores case and outer spaces, so " Save5 " typed by the guest matches "SAVE5" on the bag.
      arrived: (now) => now.coupon?.couponcode?.toLowerCase() === code.trim().toLowerCase(),
      undo: (now, before) => this.restoreDiscounts(now, before),
    });
  }

  async removeCoupon(): Promise<void> {
    await this.change({
      send: (basket) => this.oloOrderingService.removeCoupon(basket),
      arrived: (now) => !now.coupon,
    });
  }

  async applyRewards(entries: RewardEntry[]): Promise<Change> {
    await this.change({
      send: async (basket) => {
        if (basket.coupon && !settingsStore.canCombineCouponsWithRewards)
          await this.oloOrderingService.removeCoupon(basket);
        // Rewards that are asked for again are taken off first, then sent with the quantity in
        // `entries`; other applied rewards are left alone here.
        for (const applied of basket.appliedrewards ?? []) {
          if (entries.some(({ reward }) => isSame(reward, applied))) {
            await this.oloOrderingService.removeReward(basket, applied.getId());
          }
        }
        return this.oloOrderingService.applyRewards(basket, entries);
      },
      arrived: (now) => entries.every(({ reward }) => isApplied(reward, now)),
      undo: (now, before) => this.restoreDiscounts(now, before),
    });
    return this.checkAfterReward();
  }

  async removeReward(reward: LoyaltyReward): Promise<Change> {
    await this.change({
      send: (basket) => this.oloOrderingService.removeReward(basket, reward.getId()),
      arrived: (now) => !isApplied(reward, now),
    });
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
      // Not awaited: `getRewards` resolves once the qualifying rewards are read, while the list
      // reaches the state later. Hence this catch of its own, as the outer one cannot see a late
      // rejection.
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
    const scheme = await this.oloOrderingService.loyaltySchemes(this.state.authentication, basket).catch(() => null);
    // Checked after each wait, or the rewards of one session would be listed in the next.
    if (session !== this.sessionIdentity.current) return;
    if (scheme) this.facade.dispatch('LOYALTY_SCHEME', scheme);

    const read = await this.facade.getLoyaltyRewards(qualifying, ttl).catch(() => this.state.walletRewards);
    if (session !== this.sessionIdentity.current) return;
    const held: WalletReward[] = read ?? [];
    const byReference = new Map<unknown, LoyaltyReward>();
    for (const reward of qualifying) {
      // The first reward with a reference wins and keeps its place: references 7, 7, 9 give two
      // entries.
      if (byReference.has(reward.reference)) continue;
      const picture = held.find((candidate) => candidate.getReference() === reward.reference)?.getImageUri();
      if (picture) reward.loyaltyProviderImageUrl = picture;
      byReference.set(reward.reference, reward);
    }
    this.facade.dispatch('LIST_REWARDS', [...byReference.values()]);
  }

  /** A discount that had to give way to one that failed is put back. */
  private async restoreDiscounts(basket: Basket, before: Basket): Promise<void> {
    const code = !basket.coupon && before.coupon?.couponcode;
    // Worked out before the coupon goes back, from the bag as it was handed in.
    const rewards = lostRewards(before, basket);
    try {
      if (code) this.changes.show(await this.oloOrderingService.applyCoupon(basket, code));
      if (rewards.length) this.changes.show(await this.oloOrderingService.applyRewards(basket, rewards));
    } catch {
      // the discount is gone for good, and the basket as last read says so
    }
  }

  /** The reward is changed whether or not the check gets through; only what the store objects to is the guest's to hear. */
  private async checkAfterReward(): Promise<Change> {
    if (settingsStore.disableValidationOnDiscounts) return this.facade.getBasket();
    // A failure other than a refusal resolves to undefined, which is why `Change` allows void.
    return this.facade.validateBasket().catch((failure: unknown) => {
      if (failureKind(failure) === 'refusal') throw failure;
    });
  }
}

/**
 * Copies the three fields into a new object, so that the snapshot does not follow later changes of
 * the state.
 */
function tipChoiceOf({ tipIndex, userTip, defaultTip }: TipChoice): TipChoice {
  return { tipIndex, userTip, defaultTip };
}

function isApplied(reward: LoyaltyReward, basket: Basket): boolean {
  return !!basket.appliedrewards?.some((applied) => isSame(reward, applied));
}

function isSame(one: LoyaltyReward, other: LoyaltyReward): boolean {
  return one.getId() === other.getId() || one.getReference() === other.getReference();
}

/**
 * With rewards A and B before and only B now, this gives A, with quantity 1 because the applied
 * reward is not asked for its own.
 */
function lostRewards(before: Basket, now: Basket): RewardEntry[] {
  const applied = now.appliedrewards ?? [];
  return (before.appliedrewards ?? [])
    .filter((reward) => !applied.some((present) => present.getReference() === reward.getReference()))
    .map((reward) => ({ reward, quantity: 1 }));
}
