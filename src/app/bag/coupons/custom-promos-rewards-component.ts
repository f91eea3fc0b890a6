/*
 * Tells the guest and the analytics what became of a promo code in the bag. handleCoupon compares
 * the basket's code from before and after the inherited work, then either returns the focus to the
 * field or announces the change. removeCoupon adds an analytics event once the inherited removal
 * has reported success. Both focus moves share one timer, which a later attempt or the end of the
 * component clears.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { DiscountAddedEvent } from '../../core/models/events/discount-added-event';
import { announce } from '../../core/services/page/announce';
import { focusText } from '../../core/services/page/page-heading';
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
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private focusTimer?: ReturnType<typeof setTimeout>;

  override ngOnDestroy(): void {
    clearTimeout(this.focusTimer);
    super.ngOnDestroy();
  }

  /** After an error the guest goes on in the field, once it has been read to them; else at the heading above. */
  override async handleCoupon(event?: Event): Promise<void> {
    const former = this.appliedCode;
    await super.handleCoupon(event);
    clearTimeout(this.focusTimer);
    // The wait may outlast the component; with its subscriptions closed, nothing is announced and
    // no new timer starts.
    if (this.subscriptions.closed) return;
    const code = this.appliedCode;
    if (this.promoError) {
      this.focusTimer = setTimeout(() => document.getElementById(FIELD)?.focus(), 500);
    } else if (code !== former) {
      // From no code to SAVE5 the key ends in "applied"; from SAVE5 to none it ends in "removed",
      // and the former code fills the text.
      const message = `Common.Labels.promo_code_${code ? 'applied' : 'removed'}`;
      announce(this.translateService.instant(message, { code: code ?? former }));
      this.focusTimer = setTimeout(() => {
        const heading = this.host.closest('section')?.querySelector('h3');
        // Focus moves only if it has fallen back to the body, so a guest already on another
        // control stays there.
        if (heading && document.activeElement === document.body) focusText(heading);
      });
    }
  }

  private get appliedCode(): string | undefined {
    return this.appStateSelectors.snapshot.basket?.coupon?.couponcode;
  }

  override async removeCoupon(): Promise<boolean> {
    // Read before the removal, because the basket may no longer carry the coupon when the event is
    // built.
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
