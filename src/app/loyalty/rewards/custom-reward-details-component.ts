import {
  type AfterViewInit,
  Component,
  ElementRef,
  type EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  ViewChild,
  inject,
} from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { PunchhRedemption } from '../../core/models/loyalty/punchh-redemption';
import { PunchhReward } from '../../core/models/loyalty/punchh-reward';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import type { SlidesController } from '../../ui/carousel/slides-controller';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { focusWhenPresented } from '../../ui/dialog/focus-when-presented';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { PunchhService } from '../punchh/punchh-service';
import { QrCodeComponent } from '../scan-to-pay/code/qr-code-component';
import { QrScanBrightness } from '../scan-to-pay/code/qr-scan-brightness';
import { ScanPageService } from '../scan-to-pay/scan-page-service';
import { RewardCodeService } from './reward-code-service';
import { TillSlides } from './till-slides';

/** A reward that the guest holds, to be used at checkout or, by its code, at the till. */
@Component({
  selector: 'app-custom-reward-details',
  imports: [CarouselComponent, DialogHeadComponent, QrCodeComponent, RouterLink, SvgIconComponent],
  templateUrl: './custom-reward-details-component.html',
  styleUrl: './reward-dialog.scss',
})
export class CustomRewardDetailsComponent implements OnInit, AfterViewInit, OnDestroy {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly punchhService = inject(PunchhService);
  private readonly qrScanBrightness = inject(QrScanBrightness);
  private readonly rewardCodeService = inject(RewardCodeService);
  private readonly router = inject(Router);
  private readonly scanPageService = inject(ScanPageService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** `updateReward` tells the opener that the wallet has changed. */
  @Input() data?: { reward: WalletReward; updateReward?: EventEmitter<void>; scanReward?: boolean };
  @ViewChild('title') private readonly title?: ElementRef<HTMLElement>;

  /** Becomes the redemption, with its code, as soon as the guest has redeemed it. */
  reward?: WalletReward;
  rewardImage = '';
  readonly till = new TillSlides();
  readonly slideOpts = this.till.options;
  /** This dialog has made the screen brighter. */
  qrBrightnessValue = false;
  openingScanReceiptRoute = false;

  @ViewChild(CarouselComponent) protected set slides(carousel: CarouselComponent | undefined) {
    this.till.follow(carousel);
  }

  get carousel(): SlidesController | undefined {
    return this.till.carousel;
  }

  ngOnInit(): void {
    this.reward = this.data?.reward;
    if (this.reward) this.rewardImage = `url(${JSON.stringify(this.punchhService.getRewardImage(this.reward))})`;
  }

  ngAfterViewInit(): void {
    focusWhenPresented(this.host, () => this.title?.nativeElement);
  }

  ngOnDestroy(): void {
    if (this.openingScanReceiptRoute) this.qrBrightnessValue = false; // the scan page keeps the light on, and turns it down
    void this.restoreQrBrightnessIfExists();
    this.scanPageService.cleanup();
  }

  /** To the till: with the scan page's code for everything, or with the reward's own. */
  applyReward(): Promise<void> {
    return this.till.apply(async () => {
      const isForScanPage = this.isOnScanPage() && (await this.scanPageService.showNewScanPage());
      if (!isForScanPage) return this.slideNext();
      this.openingScanReceiptRoute = true;
      await this.router.navigate(['/account', 'scan-receipt'], { queryParams: this.wantedReward() });
    });
  }

  async redeemReward(): Promise<void> {
    if (!this.reward || this.reward.getBarcode()) return;
    const redemption = await this.rewardCodeService.redeem(this.reward);
    if (!redemption) return;
    this.reward = redemption;
    this.data?.updateReward?.emit();
  }

  async slideNext(): Promise<void> {
    if (!(await this.till.showCode(() => this.redeemReward()))) return;
    if (!(await this.qrScanBrightness.boost())) return;
    this.qrBrightnessValue = true;
    if (this.till.isClosed) await this.restoreQrBrightnessIfExists(); // the guest was quicker than the phone
  }

  async dismissModal(result?: unknown): Promise<void> {
    void this.restoreQrBrightnessIfExists();
    await this.till.dismiss(result);
  }

  async restoreQrBrightnessIfExists(): Promise<void> {
    if (!this.qrBrightnessValue) return;
    this.qrBrightnessValue = false;
    await this.qrScanBrightness.restore();
  }

  /** The scan page knows a redemption only by the reward that it came from. Others go by their own code. */
  private isOnScanPage(): boolean {
    const { reward } = this;
    if (!(reward instanceof PunchhRedemption) || !reward.getBarcode()) return true;
    const { redeemable_id } = reward;
    const wallet = this.appStateSelectors.snapshot.walletRewards ?? [];
    const isItsSource = (held: WalletReward) =>
      held instanceof PunchhReward && held.redemption_details?.redeemable_id === redeemable_id;
    return Boolean(redeemable_id) && wallet.some(isItsSource);
  }

  /** Tells the scan page which reward to choose. */
  private wantedReward(): Record<string, unknown> {
    const { reward } = this;
    if (reward instanceof PunchhRedemption) return { punchhRedeemableId: reward.redeemable_id || null };
    if (reward instanceof PunchhReward) return { punchhRewardId: reward.reward_id || null };
    return {};
  }
}
