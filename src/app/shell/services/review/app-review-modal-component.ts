/*
 * Fills in the base class's decisions for a prompt that has no form and sends unhappy guests to a
 * web page. A happy guest sees a slide of thanks before the dialog closes, and only the closing
 * reports the good outcome to the opener.
 */
import { ChangeDetectorRef, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BrowserLauncherService } from '../../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../../core/settings/settings-store';
import { CarouselComponent } from '../../../ui/carousel/carousel-component';
import { DialogHeadComponent } from '../../../ui/dialog/dialog-head-component';
import { AppReviewBase } from './app-review-base';
import { AppReviewMode, AppReviewOutcome } from './review-answers';
import { ReviewQuestionComponent } from './review-question-component';

/** The survey of the development system, for deployments that name none. */
const TRIAL_SURVEY = 'https://survey.tarvos.test/app';

/** The brand's review prompt: unhappy guests are led to its survey. */
@Component({
  selector: 'app-app-review-modal',
  imports: [CarouselComponent, DialogHeadComponent, ReviewQuestionComponent, TranslatePipe],
  templateUrl: './app-review-modal-component.html',
  styleUrl: './app-review.scss',
  host: { class: 'dialog' },
})
export class AppReviewModalComponent extends AppReviewBase {
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly changeDetectorRef = inject(ChangeDetectorRef);

  isHideNegative = false;

  override async handleInitialResponse(outcome: AppReviewOutcome): Promise<void> {
    if (outcome === AppReviewOutcome.DO_NOT_ASK_AGAIN) return this.dismissModal({ outcome });
    if (outcome === AppReviewOutcome.BAD) return this.handleNextSlide(AppReviewMode.NEGATIVE);
    // The base class can only step to the next slide, so the negative one has to leave the
    // template first. Without the immediate change detection the carousel would still hold it and
    // step onto it.
    this.isHideNegative = true;
    this.changeDetectorRef.detectChanges(); // so that the thanks come next
    return this.handleNextSlide(AppReviewMode.THANK_YOU);
  }

  override async handleNegativeResponse(): Promise<void> {
    // An empty address falls back as well, not just a missing one. The dialog stays open behind
    // the survey.
    await this.browserLauncherService.launchBrowser(settingsStore.reviewFeedbackURL || TRIAL_SURVEY, true);
  }

  /**
   * Reports the outcome that handleInitialResponse held back; ReviewService asks for the system's
   * review sheet only after this.
   */
  done(): Promise<void> {
    return this.dismissModal({ outcome: AppReviewOutcome.GOOD });
  }
}
