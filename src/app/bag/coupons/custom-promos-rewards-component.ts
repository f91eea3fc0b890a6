import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { DiscountAddedEvent } from '../../core/models/events/discount-added-event';
import { CustomAnalyticsService } from '../../shell/services/analytics/custom-analytics-service';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CouponsRewardsBase } from './coupons-rewards-base';

const FIELD = 'promo-code-input';

/** The field for a promo code, in the bag. */
@Component({
  selector: 'app-custom-promos-rewards',
  imports: [FormsModule, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-promos-rewards-component.html',
  styles: `
    .error {
      color: var(--color-error-text);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomPromosRewardsComponent extends CouponsRewardsBase {
  private readonly customAnalyticsService = inject(CustomAnalyticsService);
  private focusTimer?: ReturnType<typeof setTimeout>;

  override ngOnDestroy(): void {
    clearTimeout(this.focusTimer);
    super.ngOnDestroy();
  }

  /** After an error the guest goes on in the field, once it has been read to them. */
  override async handleCoupon(event?: Event): Promise<void> {
    await super.handleCoupon(event);
    clearTimeout(this.focusTimer);
    if (!this.promoError || this.subscriptions.closed) return;
    this.focusTimer = setTimeout(() => document.getElementById(FIELD)?.focus(), 500);
  }

  override async removeCoupon(): Promise<boolean> {
    const { discountlabel, discount, coupon } = this.basket ?? {};
    if (!(await super.removeCoupon())) return false;
    this.customAnalyticsService.discountRemoved(
      new DiscountAddedEvent({
        discount_event: 'coupon',
        discount_name: discountlabel,
        discount_amount: discount,
        discount_id: coupon?.couponcode,
      }),
    );
    return true;
  }
}
