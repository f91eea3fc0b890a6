// Signing in and up, and the profile.
export { CustomAccountModule } from '../../../account/custom-account-module';
export { CustomDashboardModule } from '../../../account/dashboard/custom-dashboard-module';
export { LogoutModule } from '../../../account/logout/logout-module';
export { CustomForgotPasswordComponent } from '../../../account/passwords/custom-forgot-password-component';
export { CustomForgotPasswordPageComponent } from '../../../account/passwords/custom-forgot-password-page-component';
export { CustomCompleteProfileComponent } from '../../../account/profile/custom-complete-profile-component';
export { CustomSettingsModule } from '../../../account/settings/custom-settings-module';
export { CustomSigninModule } from '../../../account/sign-in/custom-signin-module';
export { CustomSignupModule } from '../../../account/sign-up/custom-signup-module';
