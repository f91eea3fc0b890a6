import { Component, ElementRef, type OnInit, type Type, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, firstValueFrom, race, timer } from 'rxjs';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { TabItem } from '../../core/models/screens/tab-item';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { announce } from '../../core/services/page/announce';
import { CustomFavoriteOrderCardComponent } from '../../orders/history/custom-favorite-order-card-component';
import { CustomRecentOrderCardComponent } from '../../orders/history/custom-recent-order-card-component';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CustomPurchasableRewardCardComponent } from '../rewards/custom-purchasable-reward-card-component';
import { CustomRewardCardComponent } from '../rewards/custom-reward-card-component';
import { ScanPageService } from '../scan-to-pay/scan-page-service';
import type { RewardTooltipWish } from './custom-reward-tooltip-modal-component';
import { LoyaltyRecentsPageBase } from './loyalty-recents-page-base';

/** Where the scale of the points ends. */
const FULL = 1000;
/** In milliseconds; then the profile can't be had. */
const PROFILE_WAIT = 4000;
const STEPS: Record<string, -1 | 1> = { ArrowLeft: -1, ArrowRight: 1 };

/** The signed-in guest's home: their points, what these buy, and their orders. */
@Component({
  selector: 'app-custom-recent',
  imports: [
    CarouselComponent,
    CustomFavoriteOrderCardComponent,
    CustomFooterComponent,
    CustomPurchasableRewardCardComponent,
    CustomRecentOrderCardComponent,
    CustomRewardCardComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    RouterLink,
    ShowFooterDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-recent-component.html',
  styleUrl: './custom-recent-component.scss',
})
export class CustomRecentComponent extends LoyaltyRecentsPageBase implements OnInit {
  private readonly dialogOpener = inject(DialogOpener);
  private readonly customUtilService = inject(CustomUtilService);
  private readonly scanPageService = inject(ScanPageService);
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  override tabs = [
    new TabItem('my-rewards', this.translateService.instant('Common.Labels.Rewards'), !!this.environment.isMobileApp),
    new TabItem('recents', this.translateService.instant('Common.Labels.Recent'), !this.environment.isMobileApp),
    new TabItem('favorites', this.translateService.instant('Common.Labels.Favorites'), false),
  ];
  /** The last selected tab names the page's element. */
  idPlaceHolder = 'recent';
  isCateringPage = false;
  /** The order, or the favourite, that the guest wants to see: the quick-order panel says which. */
  targetOloId = '';
  targetFavName = '';
  protected isReadingAgain = false;

  constructor() {
    super();
    // Not every address of this page ends with a tab.
    if (!this.tabs.some(({ id }) => id === this.startingTab)) {
      this.startingTab = this.tabs.find(({ selected }) => selected)!.id;
    }
  }

  override ngOnInit(): void {
    super.ngOnInit();
    this.isCateringPage = this.customUtilService.isCateringPage();
  }

  /** The page may still stand from an earlier visit, when another order was wanted. */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { oloid, favname } = (history.state ?? {}) as { oloid?: unknown; favname?: unknown };
    this.targetOloId = String(oloid ?? '');
    this.targetFavName = String(favname ?? '');
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.scanPageService.cleanup();
  }

  override onTabChange(id: string): void {
    super.onTabChange(id);
    this.idPlaceHolder = id;
  }

  tabAccessibilitySupport(event: KeyboardEvent): void {
    this.moveByKey(event, Array.from(this.page.querySelectorAll<HTMLElement>('[role="tab"]')), STEPS);
  }

  get favoriteOrdersLatestFirst(): FavoriteOrder[] {
    return [...this.favoriteOrders].reverse();
  }

  /** The rest is money for the restaurant, which the bag and the till know how to take. */
  protected get heldRewards(): WalletReward[] {
    return (this.walletRewards ?? []).filter((reward) => !reward.getRedeemedValue());
  }

  protected get arePointsUnread(): boolean {
    return this.isReadingAgain || (!this.loyaltyPointsDisplay && !this.rewardsAwaited);
  }

  /** In percent. */
  protected get progress(): number {
    return Math.min(this.loyaltyPoints / FULL, 1) * 100;
  }

  protected nameWithStore(name: string, store: Restaurant | null): string {
    return store?.name ? `${name} at ${store.name}` : name;
  }

  async showRewardTooltipModal(): Promise<void> {
    const script = await dialogScript(import('./custom-reward-tooltip-modal-component'));
    if (!script) return;
    const wish = await this.openModal<RewardTooltipWish>(script.CustomRewardTooltipModalComponent, 'reward-tooltip');
    if (wish?.showScanPointModal) await this.showScanPointModal();
    if (wish?.showEarnPointModal) await this.showEarnPointModal();
  }

  /** To the page with the code to scan at the till; guests who don't have that one yet see the receipt scanner. */
  async showScanPointModal(): Promise<void> {
    // Their loyalty profile tells, and may still be on its way.
    const profile = this.appStateSelectors.punchhUser.pipe(filter(Boolean));
    await firstValueFrom(race(profile, timer(PROFILE_WAIT)));
    if ((await this.scanPageService.showNewScanPage()) && !this.isCateringPage) {
      await this.router.navigate(['/account', 'scan-receipt']);
      return;
    }
    const script = await dialogScript(import('../receipts/custom-scan-receipt-component'));
    if (!script) return;
    await this.openModal(script.CustomScanReceiptComponent, 'scan-receipt-modal', { inModalView: true });
  }

  async showEarnPointModal(): Promise<void> {
    const script = await dialogScript(import('../receipts/custom-earn-point-modal-component'));
    if (!script) return;
    await this.openModal(script.CustomEarnPointModalComponent, 'earn-point-modal');
  }

  async readAgain(button: HTMLElement): Promise<void> {
    if (this.isReadingAgain) return;
    this.isReadingAgain = true;
    await this.appStateActions.refreshWallet();
    this.isReadingAgain = false;
    if (this.subscriptions.closed) return; // the guest has gone on
    if (!this.loyaltyPointsDisplay) return announce(this.translateService.instant('Loyalty_Info.points_unread'));
    if (document.activeElement !== button) return;
    setTimeout(() => this.page.querySelector<HTMLElement>('.c-hub__points b')?.focus()); // they take its place
  }

  /** After a reward was redeemed. */
  async updateWalletRewards(): Promise<void> {
    await this.appStateActions.refreshWallet();
  }

  /** `name` begins the ids of the dialog's title and description. Gives what the dialog closes with. */
  private async openModal<T>(component: Type<unknown>, name: string, componentProps?: object): Promise<T | undefined> {
    const { data, gone } = await this.dialogOpener.open<T>({
      component,
      componentProps: { ...componentProps },
      cssClass: 'sheet',
      canDismiss: true,
      htmlAttributes: { 'aria-labelledby': `${name}-title`, 'aria-describedby': `${name}-desc` },
    });
    await gone;
    return data;
  }
}
