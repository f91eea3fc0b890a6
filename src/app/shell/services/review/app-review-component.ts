/*
 * Fills in the two decisions that the base class leaves open, for a prompt with its own feedback
 * form. An unhappy guest goes on slide by slide from the question to the form, and the base class
 * then sends the form and shows the thanks. Any other answer closes the dialog at once and leaves
 * the rest to the opener.
 */
import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { CarouselComponent } from '../../../ui/carousel/carousel-component';
import { DialogHeadComponent } from '../../../ui/dialog/dialog-head-component';
import { CustomFormErrorComponent } from '../../../ui/form-error/custom-form-error-component';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { AppReviewBase } from './app-review-base';
import { AppReviewMode, AppReviewOutcome } from './review-answers';
import { ReviewQuestionComponent } from './review-question-component';

/** The review prompt of brands without a feedback page: unhappy guests write to the brand's team right here. */
@Component({
  selector: 'app-app-review',
  imports: [
    CarouselComponent,
    CustomFormErrorComponent,
    DialogHeadComponent,
    ReactiveFormsModule,
    ReviewQuestionComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './app-review-component.html',
  styleUrl: './app-review.scss',
  host: { class: 'dialog' },
})
export class AppReviewComponent extends AppReviewBase {
  /**
   * The outcome handed to dismissModal is what ReviewService acts on: good leads to the review
   * sheet, and do not ask again is remembered.
   */
  override async handleInitialResponse(outcome: AppReviewOutcome): Promise<void> {
    if (outcome === AppReviewOutcome.BAD) await this.handleNextSlide(AppReviewMode.NEGATIVE);
    else await this.dismissModal({ outcome });
  }

  override handleNegativeResponse(): Promise<void> {
    return this.handleNextSlide(AppReviewMode.FEEDBACK);
  }
}
