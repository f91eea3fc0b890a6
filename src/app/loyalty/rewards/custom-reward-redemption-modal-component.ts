import { Component, ElementRef, Input, type OnDestroy, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { WalletReward } from '../../core/models/wallet-reward';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { SlidesController } from '../../ui/carousel/slides-controller';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { PunchhService } from '../punchh/punchh-service';
import { QrCodeComponent } from '../scan-to-pay/qr-code-component';
import { RewardCodeService } from './reward-code-service';

/** The second slide is drawn anew before it moves in. */
const DRAW_TIME = 15;

/** A reward that the guest has just bought with points. */
@Component({
  selector: 'custom-earn-point-modal',
  imports: [CarouselComponent, DialogHeadComponent, QrCodeComponent],
  templateUrl: './custom-reward-redemption-modal-component.html',
  styleUrl: './reward-dialog.scss',
})
export class CustomRewardRedemptionModalComponent implements OnDestroy {
  private readonly punchhService = inject(PunchhService);
  private readonly rewardCodeService = inject(RewardCodeService);
  private readonly router = inject(Router);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @Input() reward?: WalletReward | null;

  @ViewChild('till') private readonly till?: ElementRef<HTMLElement>;

  readonly slideOpts = { allowTouchMove: false, autoHeight: true };
  carousel?: SlidesController;

  protected isApplying = false;
  private isClosed = false;

  @ViewChild(CarouselComponent) protected set slides(carousel: CarouselComponent | undefined) {
    this.carousel = carousel && new SlidesController(carousel);
  }

  ngOnDestroy(): void {
    this.isClosed = true;
  }

  gotoOrder(): void {
    void this.router.navigateByUrl('/menu');
  }

  /**
   * To the till, always with the reward's own code: the scan page doesn't know what is bought already, and would spend the
   * points for it once more.
   */
  async applyReward(): Promise<void> {
    if (this.isApplying) return;
    this.isApplying = true;
    try {
      await this.slideNext();
    } finally {
      this.isApplying = false;
    }
  }

  async redeemReward(): Promise<void> {
    if (!this.reward || this.reward.getBarcode()) return;
    this.reward = (await this.rewardCodeService.redeem(this.reward)) ?? this.reward;
  }

  async slideNext(): Promise<void> {
    if (!this.carousel) return;
    await this.redeemReward();
    await new Promise((resolve) => setTimeout(resolve, DRAW_TIME));
    if (this.isClosed) return;
    await this.carousel.slideNext();
    this.till?.nativeElement.focus({ preventScroll: true }); // the button that had it is out of reach
  }

  getRewardImg(): string {
    return this.punchhService.getRewardImage(this.reward!);
  }

  async dismissModal(): Promise<void> {
    await this.host
      .closest('ion-modal')
      ?.dismiss()
      .catch(() => false); // it is closed already
  }
}
