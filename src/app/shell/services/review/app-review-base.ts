/*
 * Holds the state and steps that review prompts share, while subclasses decide where an answer
 * leads. Moving on always means one slide forward, so the order of the slides in a subclass's
 * template decides what the guest sees, and the mode only records it. The feedback path runs from
 * the picker and the form through validation to a sending function handed in by the opener, and
 * ends on the thanks or on a failure text. Closing the dialog passes the outcome back to whoever
 * opened it.
 */
import {
  type AfterViewInit,
  Directive,
  ElementRef,
  Injector,
  Input,
  type QueryList,
  ViewChild,
  ViewChildren,
  inject,
} from '@angular/core';
import { FormBuilder, Validators } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { failureMessage } from '../../../core/util/failures';
import { FormService } from '../../../core/util/forms/form-service';
import { UtilService } from '../../../core/util/util-service';
import { CarouselComponent, type CarouselOptions } from '../../../ui/carousel/carousel-component';
import { SlidesController } from '../../../ui/carousel/slides-controller';
import { DialogHeadComponent } from '../../../ui/dialog/dialog-head-component';
import { AppReviewMode, AppReviewOutcome, type ReviewFeedback } from './review-answers';

/**
 * These texts are both shown and sent as they are, without translation.
 */
const ISSUE_CATEGORIES = ['App Usability Issue', 'Food Quality', 'Bad Experience with Team Member'];

/** What every review prompt does: its slides follow one another by buttons only, and one of them may take feedback. */
@Directive()
export abstract class AppReviewBase implements AfterViewInit {
  /**
   * Must stay above feedBackForm: fields are set in order, and createFeedbackForm already uses the
   * builder while the instance is being built.
   */
  protected readonly formBuilder = inject(FormBuilder);
  protected readonly formService = inject(FormService);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly translateService = inject(TranslateService);
  protected readonly modalController = inject(ModalController);
  protected readonly utilService = inject(UtilService);
  private readonly injector = inject(Injector);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @Input() currentMode = AppReviewMode.INIT;
  /** In place of the usual ones. */
  @Input() issueCategories?: string[];
  /** Rejects when the feedback did not arrive. */
  @Input() sendFeedback!: (feedback: ReviewFeedback) => Promise<void>;

  @ViewChild(CarouselComponent) private carousel!: CarouselComponent;
  /**
   * One heading for each slide, in slide order, since focusHeading picks by the carousel's active
   * index.
   */
  @ViewChildren(DialogHeadComponent) private heads!: QueryList<DialogHeadComponent>;

  readonly slideOpts: CarouselOptions = { allowTouchMove: false, autoHeight: true };
  /**
   * Read once, when the prompt is created; a later login does not change the greeting.
   */
  readonly userFirstName = this.appStateSelectors.snapshot.authentication?.firstname ?? null;
  readonly feedbackResponseTypes = AppReviewOutcome;
  readonly feedBackForm = this.createFeedbackForm();
  /**
   * Unset until the view exists, so handleNextSlide can't be called before ngAfterViewInit.
   */
  protected swiper!: SlidesController;
  protected sending = false;
  protected failure = '';

  /** The guest has said how they like the app. */
  abstract handleInitialResponse(outcome: AppReviewOutcome): Promise<void>;
  /** An unhappy guest wants to tell more. */
  abstract handleNegativeResponse(): Promise<void>;

  ngAfterViewInit(): void {
    this.swiper = new SlidesController(this.carousel);
  }

  /** The pressed button is out of reach now, and with it the focus. */
  protected focusHeading(): void {
    const focused = document.activeElement;
    // Lost means outside this dialog, or still on a slide that has become inert. Focus that sits
    // on the visible slide is left where it is.
    const isLost = !this.host.contains(focused) || focused?.closest('[inert]');
    if (isLost) this.heads.get(this.carousel.activeIndex)?.focus();
  }

  getAppReviewHeader(): string {
    return this.userFirstName
      ? `Hi ${this.userFirstName}!`
      : this.translateService.instant('App_Review.initial.heading');
  }

  /**
   * Moves by one slide whatever the mode says; callers must pass the mode of the slide that really
   * comes next.
   */
  async handleNextSlide(mode: AppReviewMode): Promise<void> {
    this.currentMode = mode;
    await this.swiper.slideNext();
  }

  createFeedbackForm() {
    return this.formBuilder.group({
      issueCategory: [null as string | null, Validators.required],
      details: [null as string | null, Validators.required],
    });
  }

  getIssueTypes(): string[] {
    // Only a missing list falls back to the usual one; an empty list stays empty.
    return this.issueCategories ?? ISSUE_CATEGORIES;
  }

  getColumnOptions(texts: string[]): { text: string; value: string }[] {
    return texts.map((text) => ({ text, value: text }));
  }

  get selectedIssueCategory(): string | null {
    return this.feedBackForm.controls.issueCategory.value;
  }

  async openPicker(): Promise<void> {
    const { AlertController } = await import('@ionic/angular/alert-controller');
    // Fetched through the injector because inject() no longer works after an await.
    const picker = await this.injector.get(AlertController).create({
      header: this.translateService.instant('App_Review.feedback.field_1_label'),
      inputs: this.getColumnOptions(this.getIssueTypes()).map(({ text, value }) => ({
        type: 'radio',
        label: text,
        value,
        checked: value === this.selectedIssueCategory,
      })),
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Done', role: 'done' },
      ],
    });
    await picker.present();
    // With radio inputs the values are the one chosen text, not a list. Cancel, a tap beside the
    // dialog or Done without a choice leave the form as it was.
    const { data, role } = await picker.onDidDismiss<{ values?: string }>();
    if (role === 'done' && data?.values) this.feedBackForm.controls.issueCategory.setValue(data.values);
  }

  /** Thanks only for feedback that has arrived. */
  async handleNegativeFeedback(event?: Event): Promise<void> {
    event?.preventDefault();
    // A second press while the first is under way would send the feedback twice.
    if (this.sending) return;
    // Marks the fields first, so that an incomplete form shows its messages instead of just doing
    // nothing.
    this.formService.dirtyForm(this.feedBackForm);
    if (this.feedBackForm.invalid) return;
    this.sending = true;
    this.failure = '';
    try {
      // A rejection skips the thanks: the guest stays on the form with the text intact, reads the
      // failure and can send again, since the flag is reset either way.
      await this.sendFeedback(await this.buildFeedback());
      await this.handleNextSlide(AppReviewMode.THANK_YOU);
    } catch (failure) {
      this.failure = failureMessage(failure);
    } finally {
      this.sending = false;
    }
  }

  async dismissModal(answer?: { outcome: AppReviewOutcome }): Promise<void> {
    // A dismissal that rejects is swallowed, so callers can go on as if the dialog were closed.
    await this.modalController.dismiss(answer).catch(() => false);
  }

  private async buildFeedback(): Promise<ReviewFeedback> {
    // The name is joined from the parts that exist: "Ida" and "Moss" give "Ida Moss", "Ida" alone
    // gives "Ida" without a trailing space, and nobody logged in gives null.
    const { issueCategory, details } = this.feedBackForm.getRawValue();
    const { authentication: guest, lastSessionOrder } = this.appStateSelectors.snapshot;
    return {
      outcome: AppReviewOutcome.BAD,
      issue_category: issueCategory,
      description: details,
      customer_name: guest ? [guest.firstname, guest.lastname].filter(Boolean).join(' ') : null,
      customer_email: guest?.emailaddress ?? null,
      date: new Date().toISOString(),
      platform: this.utilService.getPlatform(),
      app_version: await appVersion(),
      orderId: lastSessionOrder?.orderResponse?.oloid ?? null,
    };
  }
}

/** Null in a browser. */
async function appVersion(): Promise<string | null> {
  const { App } = await import('@capacitor/app');
  return App.getInfo().then(
    ({ version }) => version,
    () => null,
  );
}
