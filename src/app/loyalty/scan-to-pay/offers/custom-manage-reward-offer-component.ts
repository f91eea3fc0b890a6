import { Component, ElementRef, Input, type OnDestroy, ViewChild, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { UnifiedReward } from '../../../core/models/loyalty/unified-reward';
import { ShortDayPipe } from '../../../core/util/time/short-day-pipe';
import { DialogHeadComponent } from '../../../ui/dialog/dialog-head-component';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { ParRewardModalView } from '../modal-views';

/** The list has slid back into place by then. */
const SLIDE_TIME = 350;

/** The guest picks the one reward or offer that goes with the next scan code. Closes with it, or with nothing. */
@Component({
  selector: 'app-custom-manage-reward-offer',
  imports: [DialogHeadComponent, ShortDayPipe, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-manage-reward-offer-component.html',
  styleUrls: ['../dialog-views.scss', './custom-manage-reward-offer-component.scss'],
})
export class CustomManageRewardOfferComponent implements OnDestroy {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @Input() validRewards: UnifiedReward[] = [];
  @Input() selectedReward?: UnifiedReward | null;

  currentView = ParRewardModalView.ALL_REWARDS;
  /** Shown in detail. */
  selectedRewardForDetail?: UnifiedReward;
  lastClickedRewardId?: UnifiedReward['id'];

  protected readonly views = ParRewardModalView;
  /** Whether the guest came back from a reward: then the list slides in from the left. */
  protected wentBack = false;
  @ViewChild(DialogHeadComponent) private readonly head?: DialogHeadComponent;
  private timers: ReturnType<typeof setTimeout>[] = [];

  ngOnDestroy(): void {
    this.timers.forEach(clearTimeout);
  }

  applyReward(reward: UnifiedReward): void {
    this.selectedReward = reward;
  }

  removeReward(): void {
    this.selectedReward = null;
  }

  openRewardDetail(reward: UnifiedReward): void {
    this.lastClickedRewardId = reward.id;
    this.selectedRewardForDetail = reward;
    this.currentView = ParRewardModalView.REWARD_INFO;
    this.later(0, () => this.head?.focus());
  }

  navigateToAllRewards(): void {
    this.currentView = ParRewardModalView.ALL_REWARDS;
    this.selectedRewardForDetail = undefined;
    this.wentBack = true;
    // Back to where the guest was, for the eye and for the keyboard.
    this.later(0, () => this.lastCard()?.querySelector('button')?.focus({ preventScroll: true }));
    this.later(SLIDE_TIME, () => this.lastCard()?.scrollIntoView({ behavior: 'smooth', block: 'center' }));
  }

  isRewardSelected(reward: UnifiedReward): boolean {
    return !!this.selectedReward && this.selectedReward.id === reward.id;
  }

  dismissModal(result?: UnifiedReward | null): void {
    void this.host.closest('ion-modal')?.dismiss(result);
  }

  private lastCard(): HTMLElement | null {
    return this.host.querySelector(`[id="${CSS.escape(`reward-${this.lastClickedRewardId}`)}"]`);
  }

  private later(delay: number, work: () => void): void {
    this.timers.push(setTimeout(work, delay));
  }
}
