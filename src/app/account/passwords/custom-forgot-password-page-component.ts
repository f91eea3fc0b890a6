/*
 * Shows the forgot-password component in one of two modes, depending on whether the address
 * carries a verification token. Without one it stays in 'forgot' mode and has no reset form; a
 * token switches it to 'reset' and builds the form for the new password. The token then moves from
 * the address into this component's memory, where the child component receives it as an input.
 * Leaving the page drops token and form together, so the mode falls back to 'forgot'.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormBuilder, type FormGroup, Validators } from '@angular/forms';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { matchFieldValidator } from '../../core/util/forms/form-validators';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { CustomBreadcrumbsComponent } from '../../ui/layout/custom-breadcrumbs-component';
import { LayoutRightComponent } from '../../ui/layout/layout-right-component';
import { SeoPageBase } from '../../ui/seo-page-base';
import { CustomForgotPasswordComponent } from './custom-forgot-password-component';
import { newPasswordRules } from './password-rules';

/** For guests who can't sign in: asks for the link to a new password, and is where that link leads. */
@Component({
  selector: 'app-custom-forgot-password-page',
  imports: [
    CustomBreadcrumbsComponent,
    CustomFooterComponent,
    CustomForgotPasswordComponent,
    IonContent,
    LayoutRightComponent,
    ShowFooterDirective,
  ],
  template: `
    <ion-content [class.app-mode]="environment.isMobileApp">
      <div id="forgot-password-main" class="place">
        <app-layout-right>
          <app-custom-breadcrumbs />
          <app-custom-forgot-password
            [currentMode]="verificationToken ? 'reset' : 'forgot'"
            [resetPasswordForm]="resetPasswordForm"
            [verificationToken]="verificationToken"
          />
        </app-layout-right>
      </div>
      <app-custom-footer *appShowFooter="environment.showComponentFooter" />
    </ion-content>
  `,
  styleUrls: ['../sign-in/auth-page.scss', './custom-forgot-password-page-component.scss'],
})
export class CustomForgotPasswordPageComponent extends SeoPageBase {
  private readonly formBuilder = inject(FormBuilder);
  private readonly router = inject(Router);

  verificationToken: string | null = null;
  resetPasswordForm: FormGroup | null = null;

  constructor() {
    super();
    this.route.queryParamMap.pipe(takeUntilDestroyed()).subscribe((params) => {
      const token = params.get('verification_token');
      // Removing the token from the address makes this stream emit again without one. Returning
      // here keeps the token and the half-filled form through that second round.
      if (!token) return;
      this.verificationToken = token;
      this.resetPasswordForm = this.buildForm();
      queueMicrotask(() => this.takeTokenFromAddress()); // once the page has been opened
    });
  }

  ionViewDidLeave(): void {
    // Ionic can keep a left page alive in its outlet, so the token would otherwise outlast the
    // visit.
    this.verificationToken = this.resetPasswordForm = null;
  }

  /** Whoever has the token can set the password, and the address is read by the tag manager and kept in the history. */
  private takeTokenFromAddress(): void {
    const queryParams = { verification_token: null };
    // With 'merge', a null value removes that one parameter and leaves the others as they are.
    // replaceUrl overwrites the history entry, so going back doesn't bring the token up again.
    void this.router.navigate([], { queryParams, queryParamsHandling: 'merge', replaceUrl: true });
  }

  private buildForm(): FormGroup {
    return this.formBuilder.nonNullable.group({
      newpassword: ['', newPasswordRules],
      newpasswordconfirm: ['', [Validators.required, matchFieldValidator('newpassword')]],
    });
  }
}
