import { DestroyRef, Directive, ElementRef, type OnInit, ViewChild, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormBuilder, type ValidatorFn, Validators } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { SiwaService } from '../../api/identity/siwa-service';
import { HandleRememberMeService } from '../../core/flows/handle-remember-me-service';
import type { SocialCredentials } from '../../core/models/guests/credentials';
import { Login } from '../../core/models/guests/login';
import { SocialLogin } from '../../core/models/providers/social-login';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureKind, failureMessage, failureStatus } from '../../core/util/failures';
import { FormService } from '../../core/util/forms/form-service';
import { valueAt } from '../../core/util/outside-data';
import { type Deferred, UtilService } from '../../core/util/util-service';
import { PunchhService } from '../../loyalty/punchh/punchh-service';
import type { AppleAnswer } from '../fields/apple-choice-component';
import { showDiagnosis } from '../fields/diagnosis';
import { type FacebookAnswer, facebookGuest } from '../fields/facebook-answer';
import { adoptFilledValue, focusFirstInvalid } from '../fields/form-elements';
import { encodeEntities } from './html-entities';

/** A captcha in a screen's template; its answer goes to `updateCaptcha`. */
export interface CaptchaWidget {
  execute(): void;
  reset(): void;
}

const NOT_FOR_PRODUCTION = ' THIS MESSAGE WILL NOT BE SHOWN IN PRODUCTION';

/** What every sign-in form does, whatever it looks like. */
@Directive()
export abstract class SignInFormBase implements OnInit {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly handleRememberMeService = inject(HandleRememberMeService);
  protected readonly siwaService = inject(SiwaService);
  protected readonly punchhService = inject(PunchhService);
  protected readonly utilService = inject(UtilService);
  protected readonly formService = inject(FormService);
  protected readonly translateService = inject(TranslateService);
  protected readonly formBuilder = inject(FormBuilder);
  protected readonly router = inject(Router);
  protected readonly route = inject(ActivatedRoute);
  protected readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);

  readonly environment = environment;
  readonly signInForm = this.createForm();
  captchaValue: string | null = null;
  /** From the address; null without it. */
  suppressCaptcha: string | null = null;
  /** Absent until the device has been asked. */
  siwaSupported?: boolean;
  /** Absent while no sign-in is under way. */
  loginBusy?: Deferred;
  /** Why the last attempt failed: a text, or the record that the server sent. */
  error: unknown = '';
  /** Whether the server turned the guest down; else it wasn't reached, or failed itself. */
  isRefused = false;
  /** The same for screens that put it into markup: texts arrive encoded. */
  readonly dynamicError$ = new BehaviorSubject<unknown>('');

  @ViewChild('captchaRef') captcha?: CaptchaWidget;

  constructor() {
    if (!settingsStore.recaptchaKey) return;
    this.route.queryParamMap
      .pipe(takeUntilDestroyed())
      .subscribe((params) => (this.suppressCaptcha = params.get('suppresscaptcha')));
  }

  async ngOnInit(): Promise<void> {
    this.siwaSupported = await this.siwaService.initSIWA();
  }

  createForm() {
    return this.formBuilder.nonNullable.group({
      email: [
        this.handleRememberMeService.getRememberMeEmailDecrypted() ?? '',
        [Validators.required, Validators.email, this.getCustomEmailValidator()],
      ],
      password: ['', Validators.required],
      rememberMe: [false],
      recaptchaReactive: [''],
    });
  }

  async submitLogin(event?: Event): Promise<void> {
    event?.preventDefault();
    if (this.loginBusy) return; // the busy overlay stops no keyboard
    const form = this.signInForm;
    for (const name of ['email', 'password']) adoptFilledValue(this.host, name, form);
    const asksCaptcha = settingsStore.recaptchaKey && !this.captchaValue && this.suppressCaptcha === null;
    if (asksCaptcha && this.captcha) {
      this.captcha.execute();
      return;
    }
    if (form.invalid) {
      this.formService.dirtyForm(form);
      this.formFocus();
      return;
    }
    const { email, password } = form.getRawValue();
    this.beginAttempt();
    if (await this.mustMoveAccount(email)) {
      this.endAttempt();
      await this.router.navigate(['/account/forgot-password'], { queryParams: { migrate: '1', email } });
      return;
    }
    try {
      const answer = settingsStore.recaptchaKey ? this.captchaValue : null;
      await this.appStateActions.authenticate(new Login({ login: email, password }), answer);
    } catch (failure) {
      this.endAttempt();
      this.showFailure(failure);
      return;
    }
    this.endAttempt();
    this.leaveSignedIn();
  }

  updateCaptcha(answer: string | null): void {
    this.captchaValue = answer;
    if (answer) void this.submitLogin(); // an expired answer comes as null, and asks for nothing
  }

  facebookLogin(answer: FacebookAnswer): Promise<void> {
    const { provider, authToken, id } = facebookGuest(answer);
    return this.handleSocialSubmit(new SocialLogin({ provider, providertoken: authToken, provideruserid: id }));
  }

  appleSignInClick(answer: AppleAnswer): Promise<void> {
    return this.handleSocialSubmit(this.punchhService.getPunchhAppleConnect(answer));
  }

  /** Settles once the sign-in has; a failure is shown. */
  async handleSocialSubmit(login: SocialCredentials): Promise<void> {
    if (this.loginBusy) return;
    this.beginAttempt();
    try {
      await this.appStateActions.getOrCreateFromSocial(login);
    } catch (failure) {
      this.endAttempt();
      showDiagnosis('Error: ', failure, NOT_FOR_PRODUCTION);
      this.isRefused = isRefusal(failure);
      this.processErr(failure);
      return;
    }
    this.endAttempt();
    this.leaveSignedIn();
  }

  /** Leads the guest on after any sign-in. */
  hanleSuccess(): void {
    this.handleRememberMeService.rememberAndEncryptEmail(this.signInForm);
    void this.router.navigateByUrl(this.appStateSelectors.snapshot.redirect || '/order');
    this.appStateActions.setRedirect(null);
  }

  formFocus(): void {
    focusFirstInvalid(this.host, this.signInForm);
  }

  processErr(failure: unknown): void {
    this.error = this.utilService.extractErrorMessage(failure);
  }

  /** The edge refuses too many attempts in a way that the browser doesn't let us read. */
  processProgressEventError(_failure: unknown): void {
    this.showRateLimitingError();
  }

  updateDynamicError(value: unknown): void {
    this.checkRateLimiting(value);
    if (typeof this.error === 'string') this.error = encodeEntities(this.error);
    this.dynamicError$.next(this.error);
  }

  checkRateLimiting(value: unknown): void {
    if (typeof value === 'string' && value.includes('1015') && value.includes('Cloudflare')) {
      this.showRateLimitingError();
    }
  }

  showRateLimitingError(): void {
    const key = 'Error.rate_limiting';
    const text: string = this.translateService.instant(key);
    this.error = text && text !== key ? text : "Sorry, you've reached the limit on login attempts. Try again later.";
  }

  /** A check of the brand's own for the address. */
  getCustomEmailValidator(): ValidatorFn {
    return () => null;
  }

  private beginAttempt(): void {
    this.error = '';
    this.loginBusy = this.utilService.fakePromise();
  }

  private endAttempt(): void {
    this.loginBusy?.resolve();
    this.loginBusy = undefined;
  }

  /** A guest who has left the page while signing in stays where they are. */
  private leaveSignedIn(): void {
    if (!this.destroyRef.destroyed) this.hanleSuccess();
  }

  /** Accounts of an earlier system get a new password first. */
  private mustMoveAccount(email: string): Promise<boolean> {
    return this.appStateActions.migrateUser(email).then(
      () => true,
      () => false,
    );
  }

  private showFailure(failure: unknown): void {
    this.captchaValue = null;
    this.captcha?.reset();
    showDiagnosis('Error: ', failure, NOT_FOR_PRODUCTION);
    this.isRefused = isRefusal(failure);
    const nested = valueAt(failure, 'error');
    const listed = valueAt(failure, 'errors', 'base', 0);
    if ([failure, nested].some((level) => level instanceof ProgressEvent)) {
      this.processProgressEventError(failure);
    } else if (nested) {
      this.error = failureMessage(failure);
      this.checkRateLimiting(nested); // the edge's own page
    } else if (listed) {
      this.error = String(listed).replace(/\d/g, '');
    } else {
      this.processErr(failure);
    }
    this.updateDynamicError(this.error);
  }
}

/** Only the server's own no blames what the guest has typed. */
function isRefusal(failure: unknown): boolean {
  return failureStatus(failure) !== null && failureKind(failure) === 'refusal';
}
