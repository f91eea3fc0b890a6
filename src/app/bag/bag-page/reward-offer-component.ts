import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { LoyaltyReward } from '../../core/models/loyalty/loyalty-reward';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/** A reward that the guest can use for this order: something free, or the reward dollars that they have saved. */
@Component({
  selector: 'app-reward-offer',
  imports: [SvgIconComponent, TranslatePipe],
  templateUrl: './reward-offer-component.html',
  styleUrl: './reward-offer-component.scss',
  host: { '[class.applied]': 'applied', '[class.disabled]': 'locked' },
})
export class RewardOfferComponent {
  protected readonly storeCurrencyService = inject(StoreCurrencyService);

  @Input({ required: true }) reward!: LoyaltyReward;
  @Input() applied = false;
  @Input() anotherApplied = false;
  @Input() hasCoupon = false;
  @Output() readonly choose = new EventEmitter<void>();

  get isBanked(): boolean {
    return !!this.reward.reference?.includes('bank');
  }

  /** Reward dollars may take the place of another reward. */
  get locked(): boolean {
    return this.hasCoupon || (this.anotherApplied && !this.isBanked);
  }

  /** A locked reward is not a question of points: another one or a coupon stands in its way. */
  get action(): string {
    return this.applied ? 'Common.Labels.Remove' : 'Common.Labels.Redeem';
  }
}
