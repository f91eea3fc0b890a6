/*
 * Runs a sign-up from the filled form to the page that follows it. A submit first passes the busy,
 * captcha and validity checks, then takes one of three routes: Facebook, Apple, or an account by
 * e-mail. Success usually leads to a profile update with what the creation call left out, and then
 * to navigation; a refusal goes back to the fields and an alert. The routes share one busy
 * promise, which both blocks a second submit and must be ended on every outcome. Subclasses adjust
 * the flow through the protected members and the overridable success and failure handlers.
 */
import { DestroyRef, Directive, ElementRef, ViewChild, inject } from '@angular/core';
import { type AbstractControl, FormBuilder, type ValidatorFn, Validators } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { SiwaService } from '../../api/identity/siwa-service';
import type { AccountProfile } from '../../core/models/guests/account-profile';
import type { AppleSignIn } from '../../core/models/providers/apple-sign-in';
import { CognitoPendingUser } from '../../core/models/providers/cognito-pending-user';
import { ContactDetails } from '../../core/models/guests/contact-details';
import { SsoProviderType } from '../../core/models/enumerations';
import { PendingConfirmation } from '../../core/models/guests/pending-confirmation';
import type { PunchhSignUp } from '../../core/models/providers/punchh-sign-up';
import { SocialLogin } from '../../core/models/providers/social-login';
import type { UserProfile } from '../../core/models/guests/user-profile';
import { PhoneFormatterService } from '../../core/services/phone-formatter-service';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { FormService } from '../../core/util/forms/form-service';
import { forbiddenCharactersValidator, matchFieldValidator } from '../../core/util/forms/form-validators';
import { LoggerService } from '../../core/util/logger-service';
import { valueAt } from '../../core/util/outside-data';
import { isoDay } from '../../core/util/time/typed-day';
import { type Deferred, UtilService } from '../../core/util/util-service';
import { PunchhService } from '../../loyalty/punchh/punchh-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import type { AppleAnswer } from '../fields/apple-choice-component';
import { showDiagnosis } from '../fields/diagnosis';
import { type FacebookAnswer, type FacebookGuest, facebookGuest } from '../fields/facebook-answer';
import { adoptFilledValue, focusFirstInvalid } from '../fields/form-elements';
import { refusals } from '../fields/refusals';
import { newPasswordRules } from '../passwords/password-rules';
import type { CaptchaWidget } from '../sign-in/sign-in-form-base';
import { wayBack } from '../sign-in/way-back';
import { accountRecord, digitsOf, signUpRecord, updateRecord } from './sign-up-records';

/** Keeps the form valid while Apple or Facebook vouch for the guest. Never sent. */
const FILLER_PASSWORD = 'Sandwich1!';
/** Stands in the form when they give no address. Never sent as the guest's own. */
const PLACEHOLDER_EMAIL = 'no-address@example.com';
/**
 * Fills both names when a provider gives none, because the name controls reject blanks.
 * `submitUpdateUser` recognises it in the first name and sends null for both names.
 */
const NO_NAME = 'Blank';

/** What every sign-up form does: by e-mail, or finished by the guest after Facebook or Apple. */
@Directive()
export abstract class SignUpFormBase {
  /**
   * These `inject` calls run as field initialisers, so an instance can only be made inside an
   * injection context. They also have to stay above `signUpForm`, whose initialiser already uses
   * `formBuilder`.
   */
  protected readonly formBuilder = inject(FormBuilder);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly router = inject(Router);
  protected readonly route = inject(ActivatedRoute);
  protected readonly phoneFormatterService = inject(PhoneFormatterService);
  protected readonly translateService = inject(TranslateService);
  protected readonly utilService = inject(UtilService);
  protected readonly formService = inject(FormService);
  protected readonly dialogOpener = inject(DialogOpener);
  protected readonly siwaService = inject(SiwaService);
  protected readonly punchhService = inject(PunchhService);
  protected readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly destroyRef = inject(DestroyRef);
  protected readonly loggerService = inject(LoggerService).for('SignUpFormBase');

  readonly environment = environment;
  /**
   * Built while the base class is still being constructed. An override of
   * `getCustomEmailValidator` is therefore called before the subclass's own fields exist; it may
   * read them inside the validator it returns only if it copes with them being undefined on the
   * first check.
   */
  signUpForm = this.buildForm();
  /**
   * At most one of `socialUser` and `appleUser` is set, since each login handler clears the other.
   * `submitSignUp` tests this one first, so a leftover Facebook guest would win over a newer Apple
   * choice.
   */
  socialUser: FacebookGuest | null = null;
  appleUser: AppleSignIn | null = null;
  /** Absent while nothing is under way. */
  registerBusy?: Promise<unknown>;
  /** What the server found wrong, by field. */
  apiErrors: unknown = null;
  captchaValue: string | null = null;
  hidePassword = true;
  hideConfirmPassword = true;
  /** Absent until the device has been asked. */
  siwaSupported?: boolean;

  /** Where a new guest goes who came from nowhere. */
  protected readonly nextPage: string = '/location';

  /**
   * Undefined until Angular has created the view, and on screens without the widget. `usesCaptcha`
   * tests for it, which is what justifies the `captcha!` uses behind that getter.
   */
  @ViewChild('captchaRef') captcha?: CaptchaWidget;

  constructor() {
    void this.siwaService.initSIWA().then((supported) => (this.siwaSupported = supported));
  }

  /**
   * Replaces the whole group instead of resetting it, so controls or subscriptions taken from the
   * former group no longer follow the form.
   */
  constructForm(): void {
    this.socialUser = null;
    this.appleUser = null;
    this.signUpForm = this.buildForm();
  }

  submitSignUp(event?: Event): void {
    event?.preventDefault();
    if (!this.mayCreate()) return;
    const signUp = this.getPunchhSignUp();
    // Marks the form busy before any asynchronous work starts; a second Enter or click is then
    // turned away by `mayCreate`.
    this.beginRequest();
    if (this.socialUser) void this.createSocialAccount();
    else if (this.appleUser) void this.createAccountWithApple();
    else void this.createAccount(signUp);
  }

  getPunchhSignUp(): PunchhSignUp | AccountProfile {
    // `getRawValue` includes disabled controls, which `value` leaves out.
    const signUp = signUpRecord(this.signUpForm.getRawValue());
    return settingsStore.supportsAPIv5 ? accountRecord(signUp) : signUp;
  }

  async createAccountWithApple(): Promise<void> {
    try {
      await this.appStateActions.getOrCreateFromSocial(this.appleUser!, digitsOf(this.signUpForm.value.phone ?? ''));
    } catch (failure) {
      // Ending the request comes first, so the form is usable again by the time the alert opens.
      // The return keeps a failed sign-in from reaching `socialSuccess`.
      this.endRequest();
      this.alertUser(this.utilService.extractErrorMessage(failure), true);
      return;
    }
    this.socialSuccess();
  }

  async createSocialAccount(): Promise<void> {
    const { provider, authToken, id } = this.socialUser!;
    // `value` is typed as partial because disabled controls are missing from it, hence the
    // fallback. "(555) 123-4567" becomes "5551234567", and a number without digits becomes null.
    const contactnumber = digitsOf(this.signUpForm.value.phone ?? '');
    try {
      await this.appStateActions.getOrCreateFromSocial(
        new SocialLogin({ provider, providertoken: authToken, provideruserid: id, contactnumber }),
      );
    } catch (failure) {
      this.endRequest();
      showDiagnosis('This is the exact error: ', failure, ' THIS MESSAGE WILL NOT BE SHOWN IN PRODUCTION');
      this.alertUser(this.utilService.extractErrorMessage(failure), true);
      return;
    }
    this.socialSuccess();
  }

  socialSuccess(): void {
    this.endRequest();
    // Only with Punchh as provider are the form's details sent on in a separate update, which then
    // does the navigating. Otherwise the guest moves on at once.
    if (settingsStore.ssoProvider === SsoProviderType.PUNCHH) void this.submitUpdateUser();
    else this.goOn();
  }

  async createAccount(signUp: PunchhSignUp | AccountProfile): Promise<void> {
    // Both outcomes become a boolean, so a rejected migration is no error here: it is the ordinary
    // way on to creating an account. A successful one ends the request without calling
    // `createUser`.
    const hasMoved = await this.appStateActions.migrateUser().then(
      () => true,
      () => false,
    );
    if (hasMoved) return this.endRequest();
    let answer: unknown;
    try {
      answer = await this.appStateActions.createUser(signUp, this.usesCaptcha ? this.captchaValue : null);
    } catch (failure) {
      this.endRequest();
      if (this.usesCaptcha) {
        // A reCAPTCHA answer is good for one verification only. Forgetting it makes the next
        // submit run the widget again instead of resending a spent answer.
        this.captchaValue = null;
        this.captcha!.reset();
      }
      this.processCreateAccountError(failure);
      return;
    }
    this.endRequest();
    // These two answers mean that the account still awaits confirmation, so no profile update is
    // attempted. Any other answer goes on to the update, which sets its own busy promise.
    if (answer instanceof PendingConfirmation || answer instanceof CognitoPendingUser) this.awaitConfirmation();
    else await this.submitUpdateUser();
  }

  processCreateAccountError(failure: unknown): void {
    showDiagnosis('This is the exact response from punchh: ', failure, ' This message will not be shown in production');
    const { PUNCHH, QUORVA } = SsoProviderType;
    // For these two providers the field errors are looked for under `error.errors` of the failure.
    // For others null is passed, and `tellRefusal` searches the failure itself.
    const nests = [PUNCHH, QUORVA].some((provider) => provider === settingsStore.ssoProvider);
    this.tellRefusal(failure, nests ? valueAt(failure, 'error', 'errors') : null);
  }

  /** Gives the new account what its creation didn't take. The guest goes on even when that fails. */
  async submitUpdateUser(): Promise<void> {
    const { email, first_name } = this.signUpForm.getRawValue();
    const update = this.getUpdatedUser();
    // An empty address leaves the property out of the update altogether, while the placeholder
    // becomes an explicit null. A Facebook guest without an address thus never has the placeholder
    // saved as their own.
    if (!email) delete update.emailaddress;
    else if (email === PLACEHOLDER_EMAIL) Object.assign(update, { emailaddress: null });
    if (first_name === NO_NAME) Object.assign(update, { firstname: null, lastname: null });
    await this.sendUpdate(update, 'failed to update user ');
  }

  getUpdatedUser(): UserProfile {
    return updateRecord(this.signUpForm.getRawValue());
  }

  updateSuccess(): void {
    this.goOn();
  }

  /**
   * Delegates to `updateSuccess`, so a subclass overriding that method changes the failure path as
   * well, unless it overrides this one too.
   */
  updateFailure(_failure?: unknown): void {
    this.updateSuccess();
  }

  alertUser(message: string, isError: boolean): void {
    const text = (key: string): string => this.translateService.instant(key);
    this.appStateActions.openAlertModalWith(
      text(isError ? 'Error.something_wrong' : 'Common.Labels.Success'),
      message,
      text('Common.Labels.Ok'),
    );
  }

  onPhoneChange(typed: string): void {
    const phone = this.phoneFormatterService.format(typed) ?? '';
    // Written back only when formatting changed something, so a number already in shape causes no
    // further value change.
    if (phone !== typed) this.signUpForm.controls.phone.setValue(phone);
  }

  togglePasswordView(field?: string): void {
    // Any argument other than "confirm", including none, switches the main password field.
    if (field === 'confirm') this.hideConfirmPassword = !this.hideConfirmPassword;
    else this.hidePassword = !this.hidePassword;
  }

  updateCaptcha(answer: string | null): void {
    this.captchaValue = answer;
    // Completes the submit that `mayCreate` broke off to run the captcha. The second pass finds
    // the answer stored above and goes on to check the form.
    if (answer) this.submitSignUp(); // an expired answer comes as null, and asks for nothing
  }

  facebookLogin(answer: FacebookAnswer): void {
    this.appleUser = null;
    this.socialUser = facebookGuest(answer);
    this.fillFor(this.socialUser.email, this.socialUser.firstName, this.socialUser.lastName);
  }

  formFocus(): void {
    focusFirstInvalid(this.host, this.signUpForm);
  }

  /** Favourite stores are chosen after signing up. */
  async openLocationFinder(): Promise<string> {
    return 'openLocationFinder is deprecated';
  }

  appleSignInClick(answer: AppleAnswer): void {
    this.socialUser = null;
    this.appleUser = this.punchhService.getPunchhAppleConnect(answer);
    // The two answer shapes name their parts differently: `firstName` and `lastName` beside an
    // `authorization`, `givenName` and `familyName` without one. Apple may omit `user`, in which
    // case the empty object lets `fillFor` use its defaults.
    if ('authorization' in answer) {
      const { email, name } = answer.user ?? {};
      this.fillFor(email, name?.firstName, name?.lastName);
    } else {
      const { email, fullName } = answer;
      this.fillFor(email, fullName?.givenName, fullName?.familyName);
    }
  }

  /** A check of the brand's own for the address. */
  getCustomEmailValidator(): ValidatorFn {
    return () => null;
  }

  /** A captcha is in use when the site has a key and the screen shows one. */
  protected get usesCaptcha(): boolean {
    return !!settingsStore.recaptchaKey && !!this.captcha;
  }

  /** Whether the form may be sent now. Else the captcha has been started, or the form shows what is wrong. */
  protected mayCreate(checksForm = true): boolean {
    // Tested first, so that a repeated submit neither starts the captcha nor touches the fields
    // while a request runs.
    if (this.registerBusy) return false; // the busy overlay stops no keyboard
    if (this.usesCaptcha && !this.captchaValue) {
      this.captcha!.execute();
      return false;
    }
    if (!checksForm) return true;
    // Must precede validation, or a password that only the browser filled in would be judged as
    // missing. The second call also names the control, because its element id differs from the
    // control name.
    adoptFilledValue(this.host, 'password', this.signUpForm);
    adoptFilledValue(this.host, 'confirm-password', this.signUpForm, 'password_confirmation');
    this.formService.dirtyForm(this.signUpForm); // also takes back what the server refused last time
    this.formFocus();
    return this.signUpForm.valid;
  }

  protected beginRequest(): void {
    this.apiErrors = null;
    // A promise with nothing behind it: it settles only when `endRequest` resolves it, so every
    // path that begins a request has to end it.
    this.registerBusy = this.utilService.fakePromise();
  }

  protected endRequest(): void {
    // `registerBusy` can also hold the plain promise from `sendUpdate`, which has no `resolve`;
    // the optional call passes over that one.
    (this.registerBusy as Deferred | undefined)?.resolve?.();
    this.registerBusy = undefined;
  }

  /** Tells in an alert what the server refused, and at the fields that it named. */
  protected tellRefusal(failure: unknown, nested: unknown): void {
    // The first non-empty source wins: the nested errors, then `errors`, then `user` of the
    // failure.
    this.apiErrors = nested || valueAt(failure, 'errors') || valueAt(failure, 'user') || null;
    const refused = refusals(this.apiErrors);
    for (const [name, text] of Object.entries(refused)) {
      const control = this.signUpForm.get(name);
      // Sets the errors by hand and makes the form invalid until validators run again. A refused
      // name without a control here is skipped, but its text still appears in the alert.
      control?.setErrors({ refused: text });
      control?.markAsTouched();
    }
    this.formFocus(); // where the alert leaves the guest
    // The joined field texts come first, then the message drawn from the failure. If both are
    // empty, the translated general text is used.
    const message = Object.values(refused).join('') || this.utilService.extractErrorMessage(failure);
    this.alertUser(message || this.translateService.instant('Error.signup_failed'), true);
  }

  /** Sends a change of the profile; `updateSuccess` or `updateFailure` follows. */
  protected async sendUpdate(update: UserProfile, complaint: string): Promise<void> {
    const sending = this.updateProfile(update);
    // The update's own promise serves as the busy mark, so the form stays blocked until the
    // contact details are through too.
    this.registerBusy = sending;
    try {
      await sending;
    } catch (failure) {
      this.loggerService.error(complaint, failure);
      this.endRequest();
      this.updateFailure(failure);
      return;
    }
    this.endRequest();
    this.updateSuccess();
  }

  private async updateProfile(update: UserProfile): Promise<void> {
    await this.appStateActions.updateUser(update);
    const contactdetails = update.contactnumber;
    // Sent only after the profile has been accepted, and skipped without a number. A failure here
    // counts as a failed update even though the profile itself was already saved.
    if (contactdetails) await this.appStateActions.updateContactDetails(new ContactDetails({ contactdetails }));
  }

  /** Nobody is signed in before the address is confirmed. */
  private awaitConfirmation(): void {
    if (this.destroyRef.destroyed) return;
    this.alertUser(this.translateService.instant('Order.email_confirmation_message'), false);
    void this.router.navigateByUrl('/account/login');
  }

  /** A guest who has left the page meanwhile stays where they are. */
  private goOn(): void {
    if (this.destroyRef.destroyed) return;
    // Read before `setRedirect(null)` below clears it. A required profile page takes precedence
    // over the redirect; `nextPage` serves only when `wayBack` yields null or undefined.
    const { redirect } = this.appStateSelectors.snapshot;
    const asksMore = settingsStore.requireCompleteProfile;
    void this.router.navigateByUrl(asksMore ? '/account/complete-profile' : (wayBack(redirect) ?? this.nextPage));
    this.appStateActions.setRedirect(null);
  }

  /**
   * The defaults replace undefined only; null or an empty string is passed on as given. Both
   * passwords get the same filler so that the match check holds.
   */
  private fillFor(email = PLACEHOLDER_EMAIL, first_name = NO_NAME, last_name = NO_NAME): void {
    const [password, password_confirmation] = [FILLER_PASSWORD, FILLER_PASSWORD];
    this.signUpForm.patchValue({ email, first_name, last_name, password, password_confirmation });
  }

  private buildForm() {
    const { required, minLength, maxLength, email, requiredTrue } = Validators;
    const noMarkup = forbiddenCharactersValidator();
    const name = [isNamed, maxLength(30), noMarkup];
    // Angular's length validators pass an empty value, so a blank birthday or zip is accepted,
    // while a zip of four characters is not.
    const exactly = (length: number) => [minLength(length), maxLength(length)];
    return this.formBuilder.nonNullable.group({
      first_name: ['' as string | null, name],
      last_name: ['' as string | null, name],
      email: ['', [required, email, maxLength(60), noMarkup, this.getCustomEmailValidator()]],
      phone: ['', exactly(14)],
      password: ['', newPasswordRules],
      password_confirmation: ['', [required, matchFieldValidator('password')]],
      terms_and_conditions: [false, requiredTrue],
      birthday: ['', [...exactly(10), isDay]],
      favLocation: [''],
      zip: ['', exactly(5)],
      email_promo: [!!settingsStore.defaultEmailOptIn],
      push_notifications: [false],
      recaptchaReactive: [''],
      anniversary: [''],
      send_compliance_sms: [false],
      invite_code: [''],
    });
  }
}

/**
 * "   " trims to nothing and gives the same `required` key as Angular's own validator, so the
 * field's usual message applies.
 */
function isNamed({ value }: AbstractControl<string | null>) {
  return value?.trim() ? null : { required: true };
}

/**
 * `exactly(10)` checks the length only; this asks whether `isoDay` can read the text as a day.
 * Empty passes, which keeps the birthday optional.
 */
function isDay({ value }: AbstractControl<string>) {
  return !value || isoDay(value) ? null : { dateInvalid: true };
}
