import { HttpClient } from '@angular/common/http';
import { Injectable, type Type, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { MobileAppSettings } from '../../../core/models/screens/mobile-app-settings';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { LoggerService } from '../../../core/util/logger-service';
import { DialogOpener } from '../../../ui/dialog/dialog-opener';
import { dialogScript } from '../../../ui/dialog/dialog-script';
import type { AppReviewBase } from './app-review-base';
import { AppReviewProvider } from './app-review-plugin';
import { AppReviewMode, AppReviewOutcome, type ReviewFeedback } from './review-answers';
import { isReviewDue } from './review-due';

/** Asks guests of the phone app now and then how they like it, and leads the happy ones to the system's review sheet. */
@Injectable({ providedIn: 'root' })
export class ReviewService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly appReviewProvider = inject(AppReviewProvider);
  private readonly translateService = inject(TranslateService);
  private readonly httpClient = inject(HttpClient);
  private readonly loggerService = inject(LoggerService).for('ReviewService');

  /** Opens the prompt when it is due; resolves when the guest's answer has been dealt with. */
  async initReviewProcess(component?: Type<AppReviewBase>): Promise<void> {
    const { mobileAppSettings } = this.appStateSelectors.snapshot;
    if (!settingsStore.isMobileApp || !mobileAppSettings || !isReviewDue(mobileAppSettings, new Date())) return;
    await this.createReviewModal(component);
  }

  async createReviewModal(component?: Type<AppReviewBase>): Promise<void> {
    component ??= (await dialogScript(import('./app-review-component')))?.AppReviewComponent;
    if (!component) return;
    const { data } = await this.dialogOpener.open<
      ReviewFeedback | { outcome?: Exclude<AppReviewOutcome, AppReviewOutcome.BAD> }
    >({
      component,
      componentProps: {
        currentMode: AppReviewMode.INIT,
        sendFeedback: (feedback: ReviewFeedback) => this.sendEmail(feedback),
      },
      cssClass: 'app-review auto-height',
      htmlAttributes: { 'aria-label': this.translateService.instant('App_Review.initial.heading') },
      backdropDismiss: true,
    });
    if (data?.outcome === AppReviewOutcome.GOOD) await this.initAppReviewProcess();
    if (data?.outcome === AppReviewOutcome.DO_NOT_ASK_AGAIN) this.setDoNotAskAgain();
    if (data?.outcome === AppReviewOutcome.BAD) this.processNegativeFeedback(data);
  }

  /** Only a request that the system took counts as a review; else the guest sees the app's store page. */
  async initAppReviewProcess(): Promise<void> {
    try {
      await this.appReviewProvider.requestReview();
      this.remember({ lastAppReview: new Date().toISOString() });
    } catch {
      await this.appReviewProvider
        .openStoreScreen()
        .catch((failure: unknown) => this.loggerService.error('no store page', failure));
    }
  }

  setDoNotAskAgain(): void {
    this.remember({ saidDoNotAskAboutReview: true });
  }

  /** For prompts that close with the feedback instead of sending it while they are open. */
  processNegativeFeedback(feedback: ReviewFeedback): void {
    this.sendEmail(feedback).catch((failure: unknown) => this.loggerService.error('feedback not sent', failure));
  }

  /** Hands the guest's feedback to the brand's team. */
  async sendEmail(feedback: ReviewFeedback): Promise<void> {
    const { apiBaseUrl, apiClientId } = settingsStore;
    await firstValueFrom(this.httpClient.post(`${apiBaseUrl}/reviews/notify?clientid=${apiClientId}`, feedback));
  }

  private remember(change: Partial<MobileAppSettings>): void {
    const settings = this.appStateSelectors.snapshot.mobileAppSettings;
    this.appStateActions.setMobileAppSettings(new MobileAppSettings({ ...settings, ...change }));
  }
}
