/*
 * Drives two password forms: one asks for an e-mailed link, the other sets a new password. The
 * first is sent through the base class, and its email field stays locked from sending until a
 * failure or a reset; the second belongs to the opener but is checked and sent here, by token or
 * by current password. Before either is judged, text the browser filled in is taken over, as the
 * controls may not know of it. After a success in the base class a timer closes the dialog, and
 * ngOnDestroy stops that timer and empties the opener's form.
 */
import { Component, ElementRef, Input, type OnDestroy, inject } from '@angular/core';
import { type FormControl, type FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { PasswordChange } from '../../core/models/guests/password-change';
import { emailValidator } from '../../core/util/forms/form-validators';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { AccountField } from '../fields/account-field';
import { AccountFieldComponent } from '../fields/account-field-component';
import { adoptFilledValue, focusFirstInvalid } from '../fields/form-elements';
import { ForgotPasswordBase } from './forgot-password-base';
import { linkFailure, passwordFailure } from './password-failure';
import { PASSWORD_HINT, passwordFields } from './password-rules';

/** How long guests can read the answer before the dialog closes. */
const CLOSE_DELAY = 5000;

/** Asks for a link for a new password ("forgot"), or changes the password ("reset"). A dialog, or part of a page. */
@Component({
  selector: 'app-custom-forgot-password',
  imports: [
    AccountFieldComponent,
    BusyDirective,
    DialogHeadComponent,
    ReactiveFormsModule,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-forgot-password-component.html',
  styleUrl: './custom-forgot-password-component.scss',
})
export class CustomForgotPasswordComponent extends ForgotPasswordBase implements OnDestroy {
  private readonly translateService = inject(TranslateService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @Input() currentMode?: 'forgot' | 'reset';
  /** The opener's: `newpassword`, `newpasswordconfirm` and, for signed-in guests, `currentpassword`. */
  @Input() resetPasswordForm?: FormGroup | null;
  /** From the link in the guest's e-mail; takes the place of the current password. */
  @Input() verificationToken?: string | null;

  /** Absent while no change is under way. */
  resetPasswordBusy?: Promise<void>;
  resetPasswordSuccess = false;
  resetPasswordError: string | null = null;

  /**
   * Follows the control's own disabled state; lockEmail sets both together.
   */
  isEmailFieldDisabled = false;
  showCurrentPassword = false;
  showNewPassword = false;
  showConfirmNewPassword = false;

  protected readonly fields = passwordFields;
  protected readonly passwordHint = PASSWORD_HINT;
  protected readonly emailField: AccountField = {
    id: 'emailaddress',
    label: 'Placeholders.email',
    required: true,
    type: 'email',
    autocomplete: 'username',
    errorsId: 'emailaddress-errors',
    errors: [
      ['required', 'Email is required.'],
      ['email', 'Enter a valid email.'],
      ['maxlength', 'Email must be no more than 60 characters.'],
    ],
  };
  /**
   * Set while the dialog waits to close after a success; cleared on dismissal and on destruction.
   */
  private closing?: ReturnType<typeof setTimeout>;

  override createForgotPasswordForm() {
    return this.formBuilder.nonNullable.group({
      emailaddress: ['', [Validators.required, emailValidator(), Validators.maxLength(60)]],
    });
  }

  /** However the dialog was closed: its opener keeps the form, but not what was typed. */
  ngOnDestroy(): void {
    clearTimeout(this.closing);
    this.resetPasswordForm?.reset();
  }

  override submit(event?: Event): void {
    adoptFilledValue(this.host, 'emailaddress', this.forgotPasswordForm);
    // Judged before super.submit, while the control is still enabled. A second submit finds it
    // disabled, which makes the form neither valid nor invalid, so nothing is locked again and the
    // focus stays.
    const isSent = !this.forgotBusy && this.forgotPasswordForm.valid;
    super.submit(event);
    // Locking waits for super.submit, because disabling the form's one control turns its `valid`
    // to false.
    if (isSent) this.lockEmail(true);
    else focusFirstInvalid(this.host, this.forgotPasswordForm);
  }

  override onPasswordSuccess(): void {
    super.onPasswordSuccess();
    // An answer may come after the dialog is gone; a timer started then would outlive ngOnDestroy,
    // which has already run.
    if (!this.destroyRef.destroyed) this.closing = setTimeout(() => this.dismissModal(), CLOSE_DELAY);
  }

  /** The guest can correct the address and try again. */
  override onPasswordError(failure: unknown): void {
    super.onPasswordError(failure);
    this.lockEmail(false);
    // A disabled input takes no focus, so this waits a turn for the view to follow the unlocking.
    setTimeout(() => this.host.querySelector<HTMLElement>('#emailaddress')?.focus());
  }

  resetCurrentPassword(event?: Event): void {
    event?.preventDefault();
    const form = this.resetPasswordForm;
    // A change under way blocks a second one; changePassword clears the mark when it ends, well or
    // not.
    if (!form || this.resetPasswordBusy) return;
    // Control names double as the ids of the inputs, which is how each filled-in value finds its
    // control.
    for (const name of Object.keys(form.controls)) adoptFilledValue(this.host, name, form);
    // An account field shows its message only when dirty and touched; focusFirstInvalid adds just
    // the touched half.
    this.formService.dirtyForm(form);
    if (form.invalid) return focusFirstInvalid(this.host, form);
    this.resetPasswordError = null;
    this.resetPasswordSuccess = false;
    this.resetPasswordBusy = this.changePassword(form);
  }

  toggleCurrentPasswordVisibility(): void {
    this.adoptPassword('currentpassword');
    this.showCurrentPassword = !this.showCurrentPassword;
  }

  toggleNewPasswordVisibility(): void {
    this.adoptPassword('newpassword');
    this.showNewPassword = !this.showNewPassword;
  }

  toggleConfirmNewPasswordVisibility(): void {
    this.adoptPassword('newpasswordconfirm');
    this.showConfirmNewPassword = !this.showConfirmNewPassword;
  }

  /** On a page there is no dialog to close, and only the forms are emptied. */
  dismissModal(): void {
    clearTimeout(this.closing);
    const dialog = this.host.closest('ion-modal');
    // In a dialog, emptying the opener's form is left to ngOnDestroy; the steps below serve a
    // page.
    if (dialog) return void dialog.dismiss();
    this.resetPasswordForm?.reset();
    this.forgotPasswordForm.reset();
    this.resetPasswordError = null;
    this.resetPasswordSuccess = false;
    this.showCurrentPassword = this.showNewPassword = this.showConfirmNewPassword = false;
    // reset() empties the control but leaves it disabled, so it is unlocked separately.
    this.lockEmail(false);
  }

  protected controlOf(name: string): FormControl | null {
    return (this.resetPasswordForm?.get(name) as FormControl | null) ?? null;
  }

  private async changePassword(form: FormGroup): Promise<void> {
    // Kept for the whole call, so that a failure is explained by the way taken, even if the input
    // changes meanwhile.
    const { verificationToken } = this;
    try {
      if (verificationToken) {
        const { newpassword: newPassword } = form.value;
        await this.appStateActions.confirmForgotPassword({ verificationToken, newPassword });
      } else {
        await this.appStateActions.updatePassword(new PasswordChange(form.value));
      }
      this.resetPasswordSuccess = true;
      // Emptied on success only; after a failure the guest can correct what was typed.
      form.reset();
    } catch (failure) {
      const reason = verificationToken ? linkFailure(failure) : passwordFailure(failure);
      this.resetPasswordError = this.translateService.instant(reason);
    } finally {
      this.resetPasswordBusy = undefined;
    }
  }

  /**
   * Called just before a password is shown or hidden, so that the form holds what the browser
   * filled in.
   */
  private adoptPassword(name: string): void {
    if (this.resetPasswordForm) adoptFilledValue(this.host, name, this.resetPasswordForm);
  }

  private lockEmail(locked: boolean): void {
    this.isEmailFieldDisabled = locked;
    const { emailaddress } = this.forgotPasswordForm.controls;
    if (locked) emailaddress.disable();
    else emailaddress.enable();
  }
}
