/*
 * Shows the question's buttons and reports the pressed one as an outcome; it keeps no state and
 * decides nothing. The prompt around it listens and chooses the next slide or closes.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { AppReviewOutcome } from './review-answers';

/** The two answers to how a guest likes the app, and the way never to be asked again. */
@Component({
  selector: 'app-review-question',
  imports: [SvgIconComponent, TranslatePipe],
  template: `
    <div class="answers">
      <button type="button" (click)="answered.emit(outcomes.BAD)">
        <span><svg [type]="badIcon"></svg></span>{{ 'App_Review.initial.response_bad' | translate }}
      </button>
      <button type="button" (click)="answered.emit(outcomes.GOOD)">
        <span><svg [type]="goodIcon"></svg></span>{{ 'App_Review.initial.response_good' | translate }}
      </button>
    </div>
    <button type="button" class="btn--text-link" (click)="answered.emit(outcomes.DO_NOT_ASK_AGAIN)">
      {{ 'App_Review.initial.do_not_ask_again' | translate }}
    </button>
  `,
  styleUrl: './review-question-component.scss',
})
export class ReviewQuestionComponent {
  @Input({ required: true }) badIcon = '';
  @Input({ required: true }) goodIcon = '';
  /**
   * Emits good, bad or do not ask again. Dismiss never comes from here, as no button stands for
   * it.
   */
  @Output() readonly answered = new EventEmitter<AppReviewOutcome>();

  /**
   * Templates see only members of the class, so the enum has to be one.
   */
  protected readonly outcomes = AppReviewOutcome;
}
