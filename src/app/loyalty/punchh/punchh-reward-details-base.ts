import { Directive, Input, type OnInit, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { AppStateSelectors } from '../../core/state/app-state-selectors';

const TURN_TIME = 300;

/** A reward with its small print, to be redeemed here or scanned in the restaurant. Closes with true when it is redeemed. */
@Directive()
export abstract class PunchhRewardDetailsBase implements OnInit {
  protected readonly modalController = inject(ModalController);
  protected readonly appStateSelectors = inject(AppStateSelectors);

  @Input() data?: { reward: WalletReward | PurchasableReward; isUnblocked: boolean; scanReward: boolean };
  @Input() scanRewardAppTab = false;

  reward?: WalletReward | PurchasableReward;
  isUnlocked = false;
  scanReward = false;
  readonly loyaltyData = this.appStateSelectors.snapshot.loyaltyPoints;
  readonly finePrintTabs = [
    { id: 'offer-details', label: 'Offer Details', selected: true },
    { id: 'terms', label: 'Terms & Conditions', selected: false },
  ];
  selectedFinePrintTab = 'offer-details';
  flipCard = false;
  /** Follows `flipCard` when the card has finished turning. */
  wasFlipped = false;

  ngOnInit(): void {
    if (!this.data) return;
    this.reward = this.data.reward;
    this.isUnlocked = this.data.isUnblocked;
    this.scanReward = this.data.scanReward;
  }

  redeemReward(): Promise<void> {
    return this.dismissModal(true);
  }

  async dismissModal(result?: unknown): Promise<void> {
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }

  switchTab(id: string): void {
    this.selectedFinePrintTab = id;
    for (const tab of this.finePrintTabs) tab.selected = tab.id === id;
  }

  flipTheCard(): void {
    this.flipCard = !this.flipCard;
    setTimeout(() => (this.wasFlipped = this.flipCard), TURN_TIME);
  }

  /** The points still missing; negative for a guest who has more than enough. */
  getPointsTil(reward: PurchasableReward): number {
    return (reward.getPrice() ?? 0) - (this.loyaltyData?.currentPoints ?? 0);
  }

  /** For the brand's screen. */
  getRewardImage(_reward?: WalletReward | PurchasableReward): string | undefined {
    return undefined;
  }
}
