/*
 * Fills in what the shared sign-in form leaves to its subclasses: the two fields, the email
 * validator, the wording of failures, and where a guest goes after signing in. SignInFormBase
 * holds the form and its submission, and the overrides here extend its steps. The redirect kept in
 * the app state decides the next page, unless the address of this page has query parameters.
 * Resetting a forgotten password happens in a dialog whose code is loaded on demand.
 */
import { Component, inject } from '@angular/core';
import { ReactiveFormsModule, type ValidatorFn } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { PushNotifications } from '@capacitor/push-notifications';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { AppleNamesService } from '../../core/flows/apple-names-service';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import { emailValidator } from '../../core/util/forms/form-validators';
import { LoggerService } from '../../core/util/logger-service';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { AccountField } from '../fields/account-field';
import { AccountFieldComponent } from '../fields/account-field-component';
import { type AppleAnswer, AppleChoiceComponent } from '../fields/apple-choice-component';
import { adoptFilledValue } from '../fields/form-elements';
import { SignInFormBase } from './sign-in-form-base';
import { wayBack } from './way-back';

@Component({
  selector: 'app-custom-sign-in',
  imports: [
    AccountFieldComponent,
    AppleChoiceComponent,
    BusyDirective,
    ReactiveFormsModule,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-sign-in-component.html',
  styleUrl: './custom-sign-in-component.scss',
})
export class CustomSignInComponent extends SignInFormBase {
  private readonly dialogOpener = inject(DialogOpener);
  private readonly customUtilService = inject(CustomUtilService);
  private readonly appleNamesService = inject(AppleNamesService);
  private readonly loggerService = inject(LoggerService).for('CustomSignInComponent');

  readonly isAndroid = inject(Platform).is('android');
  showPassword = false;

  protected readonly emailField: AccountField = {
    id: 'email',
    label: 'Placeholders.email',
    type: 'email',
    autocomplete: 'username',
    errorsId: 'sign-in-email-errors',
    errors: [
      ['required', 'Email is required.'],
      ['email', 'Enter a valid email.'],
    ],
  };
  protected readonly passwordField: AccountField = {
    id: 'password',
    label: 'Placeholders.password',
    autocomplete: 'current-password',
    errorsId: 'sign-in-password-errors',
    errors: [['required', 'Password is required.']],
    secret: 'password',
  };

  /** Apple tells the guest's name only once; this device keeps it. */
  override async appleSignInClick(answer: AppleAnswer): Promise<void> {
    // Awaited first, so the names are kept only after the base class has dealt with the answer; if
    // it rejects, keepNames isn't reached.
    await super.appleSignInClick(answer);
    this.appleNamesService.keepNames();
  }

  /** Guests who came by a campaign's link go to their rewards, others back to the page they left: their bag, or the checkout. */
  override hanleSuccess(): void {
    // Not awaited: the guest moves on while the registration runs. The second handler takes a
    // rejection, which would otherwise go unhandled, and a failure is merely logged.
    PushNotifications.register().then(
      () => this.loggerService.log('registered for push notifications'),
      (failure: unknown) => this.loggerService.log('not registered for push notifications', failure),
    );
    // Any query parameter counts, whatever its name: ?utm_source=sms leads to /my-rewards. This
    // branch returns early, so the email isn't remembered and the stored redirect stays as it is.
    if (this.route.snapshot.queryParamMap.keys.length) {
      void this.router.navigateByUrl('/my-rewards');
      return;
    }
    this.handleRememberMeService.rememberAndEncryptEmail(this.signInForm);
    // The redirect must be read before the next line clears it. With /order/my-bag stored the
    // guest returns there; when wayBack gives null or undefined, the way leads to /menu.
    void this.router.navigateByUrl(wayBack(this.appStateSelectors.snapshot.redirect) ?? '/menu');
    this.appStateActions.setRedirect(null);
  }

  override processErr(failure: unknown): void {
    super.processErr(failure);
    // Runs after the base class has set its own error, which stays when the extracted message is
    // empty.
    this.error = this.customUtilService.extractErrorMessage(failure) || this.error;
  }

  override getCustomEmailValidator(): ValidatorFn {
    return emailValidator();
  }

  async handleForgotPassword(): Promise<void> {
    const script = await dialogScript(import('../passwords/custom-forgot-password-component'));
    // Without a loaded script there is no component to show, so the click ends here.
    if (!script) return;
    await this.dialogOpener.open({
      component: script.CustomForgotPasswordComponent,
      componentProps: { currentMode: 'forgot' },
      cssClass: 'forgot-password',
      htmlAttributes: { 'aria-labelledby': 'forgot-password-title' },
    });
  }

  togglePasswordVisibility(): void {
    // A value the browser filled in may not have reached the form yet, so it is taken over before
    // the field changes between hidden and readable.
    adoptFilledValue(this.host, 'password', this.signInForm);
    this.showPassword = !this.showPassword;
  }
}
