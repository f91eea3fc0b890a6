/*
 * Holds the state and the flow of a request for a password link, for components that extend it.
 * submit() checks the form and starts the request, whose promise marks the component as busy until
 * it settles; the outcome ends up in a success flag or an error text. The form is also replaced
 * when the signed-in guest signs out.
 */
import { DestroyRef, Directive, type OnInit, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormBuilder, Validators } from '@angular/forms';
import type { User } from '../../core/models/guests/user';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { FormService } from '../../core/util/forms/form-service';
import { LoggerService } from '../../core/util/logger-service';

/** Sends guests who have forgotten their password a link for a new one. */
@Directive()
export abstract class ForgotPasswordBase implements OnInit {
  protected readonly formBuilder = inject(FormBuilder);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly formService = inject(FormService);
  protected readonly destroyRef = inject(DestroyRef);
  private readonly loggerService = inject(LoggerService).for('ForgotPasswordBase');

  authentication: User | null = null;
  forgotPasswordForm = this.createForgotPasswordForm();
  /** Absent while no request is under way. */
  forgotBusy?: Promise<void>;
  forgotPasswordSuccess = false;
  forgotPasswordError: string | null = null;

  ngOnInit(): void {
    this.appStateSelectors.authentication.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((user) => {
      // Compares with the user seen before, so a first emission of null doesn't count as leaving.
      // After a real sign-out the new form drops the address that was typed.
      const hasLeft = !!this.authentication && !user;
      this.authentication = user ?? null;
      if (hasLeft) this.forgotPasswordForm = this.createForgotPasswordForm();
    });
  }

  createForgotPasswordForm() {
    return this.formBuilder.nonNullable.group({
      emailaddress: ['', [Validators.required, Validators.email, Validators.maxLength(60)]],
    });
  }

  submit(event?: Event): void {
    event?.preventDefault();
    const form = this.forgotPasswordForm;
    if (this.forgotBusy) return; // the busy overlay stops no keyboard
    if (form.invalid) {
      this.formService.dirtyForm(form);
      return;
    }
    this.forgotPasswordError = null;
    this.forgotPasswordSuccess = false;
    // getRawValue also reads disabled controls, which value would leave out.
    this.forgotBusy = this.requestLink(form.getRawValue().emailaddress);
  }

  onPasswordSuccess(): void {
    this.forgotPasswordSuccess = true;
  }

  onPasswordError(failure: unknown): void {
    this.forgotPasswordError = failureMessage(failure);
  }

  private async requestLink(email: string): Promise<void> {
    try {
      await this.appStateActions.forgotPassword(email);
      // Called inside the try, so a subclass's override that throws is logged and shown as a
      // failure, too.
      this.onPasswordSuccess();
    } catch (failure) {
      this.loggerService.error('e', failure);
      this.onPasswordError(failure);
    } finally {
      // Runs after success and failure alike; while this stays set, submit() ignores further
      // attempts.
      this.forgotBusy = undefined;
    }
  }
}
