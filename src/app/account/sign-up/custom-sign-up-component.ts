/*
 * Runs a sign-up form that makes an account by e-mail, through a social provider or through Apple.
 * submitSignUp picks the way from appleUser and socialUser, while Apple's answer makes the account
 * at once and the phone number is asked for afterwards if the account has none. appleUser and
 * appleNeedsPhone carry that state between calls: with both set, an account exists and waits for
 * its phone. updateSuccess then opens the dialog for the rest of the profile. A failed Apple
 * attempt clears appleUser, so the next submit takes another way.
 */
import { Component, type OnInit, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule, type ValidatorFn, Validators } from '@angular/forms';
import { PushNotifications } from '@capacitor/push-notifications';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import { AccountProfile } from '../../core/models/guests/account-profile';
import type { PunchhSignUp } from '../../core/models/providers/punchh-sign-up';
import { UserProfile } from '../../core/models/guests/user-profile';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { emailValidator } from '../../core/util/forms/form-validators';
import { valueAt } from '../../core/util/outside-data';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { AccountFieldComponent } from '../fields/account-field-component';
import { type AppleAnswer, AppleChoiceComponent } from '../fields/apple-choice-component';
import { showDiagnosis } from '../fields/diagnosis';
import { adoptFilledValue } from '../fields/form-elements';
import { refusalText } from '../fields/refusals';
import { PASSWORD_HINT } from '../passwords/password-rules';
import { signUpFields } from './sign-up-fields';
import { SignUpFormBase } from './sign-up-form-base';
import { digitsOf } from './sign-up-records';

@Component({
  selector: 'app-custom-sign-up',
  imports: [
    AccountFieldComponent,
    AppleChoiceComponent,
    BusyDirective,
    ReactiveFormsModule,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-sign-up-component.html',
  styleUrl: './custom-sign-up-component.scss',
})
export class CustomSignUpComponent extends SignUpFormBase implements OnInit {
  private readonly customUtilService = inject(CustomUtilService);
  private readonly browserLauncherService = inject(BrowserLauncherService);

  readonly isAndroid = inject(Platform).is('android');
  showPassword = false;
  showConfirmPassword = false;
  appleAuthInProgress = false;
  /** The account that Apple vouched for has no phone number yet. */
  appleNeedsPhone = false;
  /**
   * The last phone number that was both filled in and valid, kept for restorePhoneIfCleared; empty
   * until there has been one.
   */
  _savedPhone = '';

  protected readonly fields = signUpFields;
  protected readonly passwordHint = PASSWORD_HINT;
  protected readonly links = this.environment.URLs;
  protected override readonly nextPage = '/menu';
  /**
   * takeUntilDestroyed without an argument needs an injection context, which a field initializer
   * has and ngOnInit doesn't.
   */
  private readonly destroyed = takeUntilDestroyed<string>();

  ngOnInit(): void {
    const { phone } = this.signUpForm.controls;
    phone.addValidators(Validators.required);
    // addValidators doesn't validate by itself, so without this call an empty phone would keep its
    // earlier status.
    phone.updateValueAndValidity();
    this.defaultCheckboxes();
    phone.valueChanges.pipe(this.destroyed).subscribe((value) => {
      // Angular works out the validity before it emits the value, so phone.valid already speaks of
      // this value. Emptying the field leaves the saved number alone.
      if (value && phone.valid) this._savedPhone = value;
    });
  }

  defaultCheckboxes(): void {
    this.signUpForm.patchValue({ terms_and_conditions: true, push_notifications: true });
  }

  override getCustomEmailValidator(): ValidatorFn {
    return emailValidator();
  }

  override submitSignUp(event?: Event): void {
    event?.preventDefault();
    // This comes first because Apple's account is made without a submit: going on would ask for a
    // second one.
    if (this.appleUser) return this.submitApplePhoneUpdate();
    if (!this.mayCreate(!this.socialUser)) return;
    const signUp = this.getPunchhSignUp();
    this.beginRequest();
    if (this.socialUser) void this.createSocialAccount();
    else void this.createAccount(signUp);
  }

  override getPunchhSignUp(): PunchhSignUp | AccountProfile {
    const signUp = super.getPunchhSignUp();
    // The other kind of record passes through as the base class built it.
    if (signUp instanceof AccountProfile) delete signUp.favouriteLocationIds; // the loyalty service keeps the favourite store, and refuses it here
    return signUp;
  }

  override processCreateAccountError(failure: unknown): void {
    showDiagnosis('Punchh response (dev only): ', failure);
    // The reasons sit two levels down, by field: { error: { errors: { email: ['is taken'] } } }
    // hands over { email: ['is taken'] }.
    this.tellRefusal(failure, valueAt(failure, 'error', 'errors'));
  }

  /** Apple vouches for the guest, so the account is made at once. */
  override appleSignInClick(answer: AppleAnswer): void {
    // A second answer during a request would start another account and overwrite the names.
    if (this.registerBusy) return;
    super.appleSignInClick(answer);
    const names =
      'authorization' in answer
        ? [answer.user?.name?.firstName, answer.user?.name?.lastName]
        : [answer.fullName?.givenName, answer.fullName?.familyName];
    // Both shapes of Apple's answer may lack the names; null then empties the fields, so no name
    // from an earlier entry stays behind.
    this.signUpForm.patchValue({ first_name: names[0] ?? null, last_name: names[1] ?? null });
    void this.createAccountWithApple();
  }

  override async createAccountWithApple(): Promise<void> {
    if (!this.appleUser) return;
    this.appleAuthInProgress = true;
    // Lowered until the answer is in, so that a submit in the meantime sends no phone number.
    this.appleNeedsPhone = false;
    this.beginRequest();
    let answer: unknown;
    try {
      answer = await this.appStateActions.getOrCreateFromSocial(this.appleUser);
    } catch (failure) {
      this.appleAuthInProgress = false;
      this.endRequest();
      // This clears appleUser before the alert goes up, so the next submit no longer ends in
      // submitApplePhoneUpdate.
      this.returnToEmail();
      this.alertUser(refusalText(failure) || this.customUtilService.extractErrorMessage(failure), true);
      return;
    }
    this.appleAuthInProgress = false;
    this.endRequest();
    // A known phone number leaves nothing to ask, so the guest skips the phone step and the
    // profile dialog.
    if (hasPhone(answer)) return this.socialSuccess();
    this.appleNeedsPhone = true;
    // The timeout gives the view its turn to show the new state before the field is looked up.
    setTimeout(() => this.host.querySelector<HTMLElement>('#phone')?.focus()); // the one thing left to do
  }

  submitApplePhoneUpdate(): void {
    const { phone, terms_and_conditions: terms } = this.signUpForm.controls;
    // While Apple's request is still running, appleUser is set but appleNeedsPhone isn't, so a
    // submit ends here without an alert.
    if (this.registerBusy || !this.appleNeedsPhone) return;
    phone.markAsTouched();
    phone.markAsDirty();
    terms.markAsDirty();
    if (phone.invalid) this.alertUser(this.translateService.instant('Error.phone_invalid'), true);
    else if (terms.valid) void this.submitUpdateUser();
  }

  /** An account made by e-mail has all that the form holds. */
  override async submitUpdateUser(): Promise<void> {
    // The order matters: appleUser is still set while the phone is missing, so the wider check
    // below would send this guest to the base class's update.
    if (this.appleUser && this.appleNeedsPhone) return this.updateAppleUserWithPhone();
    if (this.appleUser || this.socialUser) return super.submitUpdateUser();
    this.updateSuccess();
  }

  updateAppleUserWithPhone(): Promise<void> {
    const { phone, first_name, last_name, email_promo } = this.signUpForm.getRawValue();
    // Blank names are left out of the update: '  ' trims to '', which is falsy, so the spread
    // below adds no field for it.
    const [firstname, lastname] = [first_name?.trim(), last_name?.trim()];
    return this.updateAppleUserDetails(
      new UserProfile({
        contactnumber: digitsOf(phone),
        marketing_email_subscription: email_promo, // the box stands beside the phone, and Apple's sign-up didn't send it
        ...(firstname && { firstname }),
        ...(lastname && { lastname }),
      }),
    );
  }

  updateAppleUserDetails(profile: UserProfile): Promise<void> {
    return this.sendUpdate(profile, 'failed to update user for SUWA new user adding phone');
  }

  /** The account exists: the guest may now tell the rest. */
  override updateSuccess(): void {
    // Not awaited: the profile dialog doesn't wait for the device's answer, and a failed
    // registration doesn't hold the guest up.
    PushNotifications.register().then(
      () => this.loggerService.log('Push notification registration OK'),
      (failure: unknown) => this.pushFailed(failure),
    );
    // The update may finish after the guest has left the form, and the dialog would then open over
    // another page.
    if (!this.destroyRef.destroyed) void this.openCompleteProfile();
  }

  /** The phone number is what the guest has just been asked for: they stay until it is saved. */
  override updateFailure(failure?: unknown): void {
    // appleNeedsPhone stays set, so the next submit sends the phone number again instead of making
    // an account.
    if (this.appleNeedsPhone) this.tellRefusal(failure, valueAt(failure, 'error', 'errors'));
    else super.updateFailure(failure);
  }

  async openCompleteProfile(): Promise<void> {
    const script = await dialogScript(import('../profile/custom-complete-profile-component'));
    // Without the dialog's code nothing opens, and the guest stays on the form.
    if (!script) return;
    await this.dialogOpener.open({
      component: script.CustomCompleteProfileComponent,
      backdropDismiss: false,
      cssClass: 'fav-location',
      htmlAttributes: { 'aria-label': this.translateService.instant('Account.complete_your_profile') },
    });
  }

  launchBrowser(event: Event, address = ''): void {
    // Keeps the link from also being followed by the page itself.
    event.preventDefault();
    void this.browserLauncherService.launchBrowser(address);
  }

  /** Some password managers empty the phone field when they fill in a new password. */
  restorePhoneIfCleared(): void {
    const { phone } = this.signUpForm.controls;
    if (!this._savedPhone || phone.value) return;
    // The field is checked again in a later task, so a number that has arrived by then isn't
    // overwritten.
    setTimeout(() => {
      if (!phone.value) phone.setValue(this._savedPhone, { emitEvent: false });
    });
  }

  togglePasswordVisibility(): void {
    adoptFilledValue(this.host, 'password', this.signUpForm);
    this.showPassword = !this.showPassword;
  }

  toggleConfirmPasswordVisibility(): void {
    // The control's name differs from the field's here, so both are passed; for the password one
    // name serves.
    adoptFilledValue(this.host, 'confirm-password', this.signUpForm, 'password_confirmation');
    this.showConfirmPassword = !this.showConfirmPassword;
  }

  /** Without Apple's word the guest needs a password, and one of their own. */
  private returnToEmail(): void {
    const { phone, terms_and_conditions, email_promo } = this.signUpForm.getRawValue();
    this.appleUser = null;
    // Only what the guest may have set for themselves is carried over. Fields that aren't named,
    // the passwords among them, fall back to their defaults.
    this.signUpForm.reset({ phone, terms_and_conditions, email_promo, push_notifications: true });
  }

  private pushFailed(failure: unknown): void {
    // Guests in production hear nothing of this, and outside the mobile app a failure isn't
    // reported either.
    if (settingsStore.production || !settingsStore.isMobileApp) return;
    const error = JSON.stringify(failure);
    this.alertUser(this.translateService.instant('Error.push_notification_registration_failed', { error }), true);
  }
}

function hasPhone(answer: unknown): boolean {
  // The number may lie in four places: in the answer or its loyaltyProfile, and there directly or
  // under profile. { phone: '6145550147' } counts at the first look, {} fails all four, and an
  // empty string counts as no phone.
  const records = [answer, valueAt(answer, 'loyaltyProfile')];
  return records.some((record) => valueAt(record, 'phone') || valueAt(record, 'profile', 'phone'));
}
