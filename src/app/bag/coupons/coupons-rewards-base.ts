/*
 * Applies and removes a coupon code or a reward, and keeps the view in step with the basket.
 * Changes go out through the state actions, and their outcome comes back through the basket
 * subscription rather than from the calls themselves. A coupon and a reward exclude each other
 * here: while a coupon is applied, choosing a reward does nothing. A refused code is told beside
 * the field or in an alert, as the settings say, and a coupon that can't be removed is told by the
 * bag service.
 */
import { ChangeDetectorRef, Directive, Input, type OnDestroy, type OnInit, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { TranslateService } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import type { Basket } from '../../core/models/basket/basket';
import { DiscountAddedEvent } from '../../core/models/events/discount-added-event';
import type { LoyaltyReward } from '../../core/models/loyalty/loyalty-reward';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { failureMessage } from '../../core/util/failures';
import { textAt } from '../../core/util/outside-data';
import { BagService } from '../bag-page/bag-service';

/** One coupon or one reward for the basket. */
@Directive()
export abstract class CouponsRewardsBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly bagService = inject(BagService);
  protected readonly translateService = inject(TranslateService);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);

  /** For hosts that list rewards here. */
  @Input() rewards: LoyaltyReward[] | null = null;
  /** The host's form, whose "reward" is the chosen one. */
  @Input() rewardForm?: FormGroup;

  basket: Basket | null = null;
  couponCodeInput = '';
  promoError: string | null = null;
  /** A code is being applied or removed. */
  saving = false;

  /**
   * Holds all that the component listens to. Its closed state also tells followBasket that the
   * component is gone.
   */
  protected readonly subscriptions = new Subscription();

  ngOnInit(): void {
    // Gives the first rendering a basket to show; followBasket takes over once the basket has been
    // fetched, which isn't waited for here.
    this.basket = this.appStateSelectors.snapshot.basket ?? null;
    this.subscriptions.add(
      this.appStateActions.clearCouponCode$.subscribe(() => {
        this.couponCodeInput = '';
        this.clearPromoError();
      }),
    );
    void this.followBasket();
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** Applies the code, or removes the one applied. A second press while that runs does nothing. */
  async handleCoupon(event?: Event): Promise<void> {
    event?.preventDefault();
    if (this.saving) return;
    this.saving = true;
    try {
      // The basket decides, not the typed text. The await matters: without it the finally block
      // would release the lock while the request is still running.
      await (this.basket?.coupon ? this.removeCoupon() : this.applyPromoCode(event));
    } finally {
      this.saving = false;
      this.changeDetectorRef.markForCheck();
    }
  }

  async applyPromoCode(_event?: Event): Promise<void> {
    this.clearPromoError();
    // Spaces alone count as no code, and " save5 " is sent as "save5".
    const code = this.couponCodeInput.trim();
    if (!code) return this.tellCodeIsMissing();
    try {
      await this.appStateActions.applyCoupon(code);
      this.couponCodeInput = ''; // the bag shows the code as long as it counts
      this.promoAppliedEvent();
    } catch (failure) {
      // Failures that were already shown elsewhere aren't told a second time.
      if (!isHandled(failure)) this.showPromoError(failureMessage(failure));
    }
  }

  /** Whether it is gone. A coupon that can't be removed stays on the basket, and the box goes on saying so. */
  async removeCoupon(): Promise<boolean> {
    try {
      await this.appStateActions.removeCoupon();
      this.couponCodeInput = '';
      return true;
    } catch (failure) {
      this.bagService.showError(failureMessage(failure));
      return false;
    }
  }

  promoAppliedEvent(): void {
    // Read from the stored basket, so this must run after applyCoupon has finished; before that
    // there is no new coupon or discount to report.
    const { coupon, discount } = this.appStateSelectors.snapshot.basket ?? {};
    this.eventStateActions.discountAdded(
      new DiscountAddedEvent({
        discount_event: 'promo_applied',
        discount_name: coupon?.couponcode,
        discount_amount: discount,
        loyalty_value: coupon?.description,
      }),
    );
  }

  clearPromoError(): void {
    this.promoError = null;
    this.changeDetectorRef.markForCheck();
  }

  /** Chosen again, the applied reward is removed; another one takes its place. */
  async handleRewardSelection(reward: LoyaltyReward): Promise<void> {
    if (this.basket?.coupon) return;
    const [applied] = this.basket?.appliedrewards ?? [];
    // Worked out before anything is removed. Asked afterwards, a reward just taken off would count
    // as not applied and be added straight back. With A applied, choosing A only removes it, while
    // choosing B removes A and then adds B.
    const isRemoval = this.rewardIsApplied(reward);
    if (applied) await this.removeReward(applied);
    if (!isRemoval) await this.addReward(reward);
  }

  async addReward(reward: LoyaltyReward): Promise<void> {
    try {
      await this.appStateActions.applyReward(reward);
    } catch (failure) {
      const message = failureMessage(failure);
      if (!/reward|one product/i.test(message)) return;
      this.bagService.showError(message);
      // After such a refusal, a reward that is still on the basket is taken off as well, which
      // also clears the choice in the form.
      const [applied] = this.appStateSelectors.snapshot.basket?.appliedrewards ?? [];
      if (applied) await this.removeReward(applied);
    }
  }

  async removeReward(reward: LoyaltyReward): Promise<void> {
    // A failure is swallowed, so callers go on: the form is cleared either way, and
    // handleRewardSelection still tries to add the new reward.
    await this.appStateActions.removeReward(reward).catch(() => {
      // the basket still shows the reward as applied
    });
    this.rewardForm?.patchValue({ reward: null });
  }

  findReward({ reference }: LoyaltyReward): LoyaltyReward | undefined {
    // Compared by reference, since the listed reward and the one on the basket needn't be the same
    // object.
    return this.basket?.appliedrewards?.find((applied) => applied.reference === reference);
  }

  rewardIsApplied(reward: LoyaltyReward): boolean {
    return !!this.findReward(reward);
  }

  trackReward(_index: number, reward: LoyaltyReward): unknown {
    return reward.getId();
  }

  private async followBasket(): Promise<void> {
    await this.appStateActions.getBasket();
    // The component may have been destroyed while the basket was being fetched; then there is no
    // view left to keep up to date.
    if (this.subscriptions.closed) return;
    this.subscriptions.add(
      this.appStateSelectors.basket.subscribe((basket) => {
        this.basket = basket ?? null;
        this.changeDetectorRef.markForCheck();
      }),
    );
  }

  private tellCodeIsMissing(): void {
    const text = (key: string) => this.translateService.instant(key);
    if (!settingsStore.alertCouponError) this.promoError = text('Error.please_enter_coupon_code');
    else
      this.appStateActions.openAlertModalWith(
        text('Common.Labels.Error'),
        text('Error.enter_coupon_code'),
        text('Common.Labels.Ok'),
      );
  }

  private showPromoError(message: string): void {
    if (!settingsStore.alertCouponError) this.promoError = message;
    else this.appStateActions.openAlertModalWith(this.translateService.instant('Common.Labels.Error'), message, '');
  }
}

/** The facade has answered one of its diagnostic words by itself. */
function isHandled(failure: unknown): boolean {
  // Only a text under "error" that ends in "_shown" counts. A failure without such a text is taken
  // as not yet told, so the guest gets its message.
  return !!textAt(failure, 'error')?.endsWith('_shown');
}
