/*
 * Checks the review prompt from the date rule up to the form on the page. The date cases call the
 * rule directly. The service cases replace the dialog and the phone plugin by mocks but keep the
 * real store, so that a remembered answer can be read back from the state. The last group renders
 * the prompt with its own form and follows feedback through a failed and a successful request.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { MobileAppSettings } from '../../../core/models/screens/mobile-app-settings';
import { User } from '../../../core/models/guests/user';
import { settingsStore } from '../../../core/settings/settings-store';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { StateDispatcher } from '../../../core/state/state-dispatcher';
import { provideAppStore } from '../../../core/state/store/provide-app-store';
import { DialogOpener } from '../../../ui/dialog/dialog-opener';
import { AppReviewComponent } from './app-review-component';
import { AppReviewProvider } from './app-review-plugin';
import { AppReviewModalComponent } from './app-review-modal-component';
import { AppReviewOutcome } from './review-answers';
import { isReviewDue } from './review-due';
import { ReviewService } from './review-service';

// The month case goes through February 30, which rolls over to March 2 and is set back to February
// 28. The unreadable date compares as false with everything and therefore counts as due.
it.each([
  ['never asked before', null, '2025-03-04', true],
  ['a day too early', '2025-01-10T12:00:00.000Z', '2025-04-09', false],
  ['three months later', '2025-01-10T12:00:00.000Z', '2025-04-10', true],
  ['after a month without that day', '2024-11-30T12:00:00.000Z', '2025-02-28', true],
  ['an unreadable date', 'soon', '2025-03-04', true],
])('asks for a review: %s', (_case, lastAppReview, today, due) => {
  // Noon, the same hour as in the stored dates, so that the three month case in UTC lands exactly
  // on the due moment, which already counts.
  const now = new Date(`${today}T12:00:00.000Z`);
  expect(isReviewDue(new MobileAppSettings({ lastAppReview }), now)).toBe(due);
  // The refusal wins over every date, even in the cases that are due.
  expect(isReviewDue(new MobileAppSettings({ lastAppReview, saidDoNotAskAboutReview: true }), now)).toBe(false);
});

describe('the review prompt', () => {
  const plugin = { requestReview: vi.fn(), openStoreScreen: vi.fn() };
  const open = vi.fn();
  const dismiss = vi.fn();
  const dispatch = (type: string, payload: unknown) => TestBed.inject(StateDispatcher).dispatch(type, payload);
  // Reads the snapshot anew at each call, so it shows what the service has just stored.
  const kept = () => TestBed.inject(AppStateSelectors).snapshot.mobileAppSettings;

  beforeEach(() => {
    localStorage.clear();
    Object.assign(settingsStore, { isMobileApp: true, apiBaseUrl: '/api', apiClientId: 'tarvos', loggerLevels: [] });
    // Clears the calls and answers of the test before. Each mock must return a promise again,
    // because the service chains a catch onto openStoreScreen.
    for (const mock of [open, dismiss, ...Object.values(plugin)]) mock.mockReset().mockResolvedValue(undefined);
    TestBed.configureTestingModule({
      providers: [
        provideAppStore(),
        provideHttpClient(),
        provideHttpClientTesting(),
        provideTranslateService({ lang: 'en' }),
        { provide: ModalController, useValue: { dismiss } },
        { provide: DialogOpener, useValue: { open } },
        { provide: AppReviewProvider, useValue: plugin },
        {
          provide: AppStateActions,
          useValue: {
            // Passes the settings straight to the real store, which is where kept() finds them.
            setMobileAppSettings: (settings: MobileAppSettings) => dispatch('MOBILE_APP_SETTINGS', settings),
          },
        },
      ],
    });
    // Without settings in the state the service returns before it opens anything. The onboarding
    // flag is there to show that remembering an answer leaves the other settings alone.
    dispatch('MOBILE_APP_SETTINGS', new MobileAppSettings({ onboardingComplete: true }));
  });
  afterEach(() => {
    // The settings object is shared by the whole module, so whatever a test puts there has to go
    // again.
    for (const key of Object.keys(settingsStore)) Reflect.deleteProperty(settingsStore, key);
  });

  // Columns: the answer, whether the review sheet appears, the settings expected afterwards, and
  // how often the store page opens. A good answer without a sheet opens the store page once and
  // stores no date, so the guest stays due.
  it.each([
    [AppReviewOutcome.GOOD, true, { lastAppReview: expect.stringMatching(/Z$/), saidDoNotAskAboutReview: false }, 0],
    [AppReviewOutcome.GOOD, false, { lastAppReview: null, saidDoNotAskAboutReview: false }, 1],
    [AppReviewOutcome.DO_NOT_ASK_AGAIN, true, { lastAppReview: null, saidDoNotAskAboutReview: true }, 0],
    [undefined, true, { lastAppReview: null, saidDoNotAskAboutReview: false }, 0],
  ])('remembers the answer "%s" (review sheet there: %s)', async (outcome, hasSheet, settings, storePages) => {
    // Without an outcome the data is undefined, as when the guest closes the dialog without
    // answering.
    open.mockResolvedValue({ data: outcome && { outcome } });
    if (!hasSheet) plugin.requestReview.mockRejectedValue(new Error('no sheet'));
    await TestBed.inject(ReviewService).initReviewProcess(AppReviewModalComponent);
    expect(kept()).toMatchObject({ onboardingComplete: true, ...settings });
    expect(plugin.openStoreScreen).toHaveBeenCalledTimes(storePages);
  });

  it('sends the feedback that a prompt closes with', async () => {
    const feedback = { outcome: AppReviewOutcome.BAD, description: 'Cold fries' };
    open.mockResolvedValue({ data: feedback });
    // Resolves without waiting for the server, which is why the request is still open below.
    await TestBed.inject(ReviewService).initReviewProcess(AppReviewModalComponent);
    const request = TestBed.inject(HttpTestingController).expectOne('/api/reviews/notify?clientid=tarvos');
    expect(request.request.body).toEqual(feedback);
    request.flush(null, { status: 500, statusText: 'Error' }); // nobody is there to be told
  });

  it('opens in the phone app only', async () => {
    settingsStore.isMobileApp = false;
    // No component is passed and none is loaded, since the check for the phone app comes first.
    await TestBed.inject(ReviewService).initReviewProcess();
    expect(open).not.toHaveBeenCalled();
  });

  describe('with a form of its own', () => {
    let fixture: ComponentFixture<AppReviewComponent>;
    const page = () => fixture.nativeElement as HTMLElement;
    // The slide in view is the one section that is not inert; its label tells which one it is.
    const slide = () =>
      Array.from(page().querySelectorAll('section'))
        .find((section) => !section.inert)
        ?.getAttribute('aria-labelledby');
    const submit = async () => {
      page().querySelector('form')!.dispatchEvent(new Event('submit'));
      // Renders what the handler has changed so far. The request may come later, so the tests wait
      // for it themselves.
      await vi.waitFor(() => fixture.detectChanges());
    };

    beforeEach(async () => {
      // Must come before the component is created, which reads the first name while it is built.
      dispatch('AUTHENTICATE', new User({ firstname: 'Ida', lastname: 'Moss', emailaddress: 'ida@example.com' }));
      fixture = TestBed.createComponent(AppReviewComponent);
      // Stands in for ReviewService, which otherwise hands this function over when it opens the
      // dialog.
      fixture.componentInstance.sendFeedback = (feedback) => TestBed.inject(ReviewService).sendEmail(feedback);
      // Creates the view and with it the slides controller that the next two calls need to reach
      // the form.
      fixture.detectChanges();
      await fixture.componentInstance.handleInitialResponse(AppReviewOutcome.BAD);
      await fixture.componentInstance.handleNegativeResponse();
    });

    it('thanks for feedback that has arrived, and keeps the text when it has not', async () => {
      const http = TestBed.inject(HttpTestingController);
      await submit();
      // One message for each of the two required fields. Nothing is sent, or expectOne below would
      // find two requests.
      expect(page().querySelectorAll('.invalid-feedback')).toHaveLength(2);

      fixture.componentInstance.feedBackForm.setValue({ issueCategory: 'Food Quality', details: 'Cold fries' });
      await submit();
      // The feedback is put together asynchronously, with a lazy import for the app version, so
      // the request is not there right after the submit.
      const request = await vi.waitFor(() => http.expectOne('/api/reviews/notify?clientid=tarvos'));
      const expected = { outcome: 'bad', issue_category: 'Food Quality', description: 'Cold fries' };
      expect(request.request.body).toMatchObject({ ...expected, customer_name: 'Ida Moss', orderId: null });
      // The message in the body is what the guest gets to read in the alert.
      request.flush({ message: 'Please try later' }, { status: 500, statusText: 'Error' });
      await vi.waitFor(() => {
        fixture.detectChanges();
        expect(page().querySelector('[role=alert]')?.textContent).toContain('Please try later');
      });
      expect(slide()).toBe('modal_feedback');
      expect(page().querySelector('textarea')?.value).toBe('Cold fries');

      // The second try goes out with the kept text and works only because the first failure ended
      // the sending state.
      await submit();
      (await vi.waitFor(() => http.expectOne('/api/reviews/notify?clientid=tarvos'))).flush(null);
      await vi.waitFor(() => expect(slide()).toBe('modal_thank-you'));
    });
  });
});
