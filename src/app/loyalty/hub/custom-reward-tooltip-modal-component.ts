/*
 * Offers ways to earn points but opens none of them itself. The three public methods end in
 * closeWith, which dismisses the surrounding ion-modal with a wish, or with nothing; the opener
 * reads the wish and shows the next dialog.
 */
import { type AfterViewInit, Component, ElementRef, ViewChild, inject } from '@angular/core';
import { LoggerService } from '../../core/util/logger-service';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { focusWhenPresented } from '../../ui/dialog/focus-when-presented';

/** The dialog that the guest wants to see next. */
export interface RewardTooltipWish {
  showEarnPointModal?: true;
  showScanPointModal?: true;
}

/** How guests earn points. Closes with the way that they want to try, if any. */
@Component({
  selector: 'custom-earn-point-modal',
  imports: [DialogHeadComponent],
  templateUrl: './custom-reward-tooltip-modal-component.html',
  styleUrl: './custom-reward-tooltip-modal-component.scss',
})
export class CustomRewardTooltipModalComponent implements AfterViewInit {
  private readonly loggerService = inject(LoggerService).for('CustomRewardTooltipModalComponent');
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @ViewChild('title') private readonly title?: ElementRef<HTMLElement>;

  ngAfterViewInit(): void {
    // Angular has set the view child by this hook; the function reads it only when it is called.
    focusWhenPresented(this.host, () => this.title?.nativeElement);
  }

  dismissModal(): Promise<void> {
    return this.closeWith();
  }

  showEarnPointModal(): Promise<void> {
    return this.closeWith({ showEarnPointModal: true });
  }

  scanPointAtCheckout(): Promise<void> {
    return this.closeWith({ showScanPointModal: true });
  }

  /**
   * With no ion-modal around the host nothing happens, and a rejected dismissal is logged instead
   * of reaching the caller.
   */
  private async closeWith(wish?: RewardTooltipWish): Promise<void> {
    try {
      await this.host.closest('ion-modal')?.dismiss(wish);
    } catch (failure) {
      this.loggerService.error('The dialog did not close', failure);
    }
  }
}
