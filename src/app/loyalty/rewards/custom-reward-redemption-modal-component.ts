/*
 * Shows a newly bought reward and takes the guest to its code for the till. `applyReward` goes
 * through `TillSlides`, which gets `redeemReward` as a callback to fetch the code. The reward is
 * then replaced by the redemption that carries the barcode.
 */
import { Component, Input, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import type { SlidesController } from '../../ui/carousel/slides-controller';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { PunchhService } from '../punchh/punchh-service';
import { QrCodeComponent } from '../scan-to-pay/code/qr-code-component';
import { RewardCodeService } from './reward-code-service';
import { TillSlides } from './till-slides';

/** A reward that the guest has just bought with points. */
@Component({
  selector: 'custom-earn-point-modal',
  imports: [CarouselComponent, DialogHeadComponent, QrCodeComponent],
  templateUrl: './custom-reward-redemption-modal-component.html',
  styleUrl: './reward-dialog.scss',
})
export class CustomRewardRedemptionModalComponent {
  private readonly punchhService = inject(PunchhService);
  private readonly rewardCodeService = inject(RewardCodeService);
  private readonly router = inject(Router);

  @Input() reward?: WalletReward | null;

  readonly till = new TillSlides();
  readonly slideOpts = this.till.options;

  /**
   * A setter, so that the slides hear of the carousel when Angular has found it in the view, and
   * of `undefined` when it is gone.
   */
  @ViewChild(CarouselComponent) protected set slides(carousel: CarouselComponent | undefined) {
    this.till.follow(carousel);
  }

  get carousel(): SlidesController | undefined {
    return this.till.carousel;
  }

  gotoOrder(): void {
    void this.router.navigateByUrl('/menu');
  }

  /**
   * To the till, always with the reward's own code: the scan page doesn't know what is bought already, and would spend the
   * points for it once more.
   */
  applyReward(): Promise<void> {
    return this.till.apply(() => this.slideNext());
  }

  async redeemReward(): Promise<void> {
    // A reward with a barcode is redeemed already and is left as it is. When the service gives
    // null, the old reward stays, still without a barcode, so a later call tries again.
    if (!this.reward || this.reward.getBarcode()) return;
    this.reward = (await this.rewardCodeService.redeem(this.reward)) ?? this.reward;
  }

  async slideNext(): Promise<void> {
    // The result isn't needed here: this dialog doesn't touch the screen's brightness.
    await this.till.showCode(() => this.redeemReward());
  }

  getRewardImg(): string {
    return this.punchhService.getRewardImage(this.reward!);
  }

  dismissModal(): Promise<void> {
    return this.till.dismiss();
  }
}
