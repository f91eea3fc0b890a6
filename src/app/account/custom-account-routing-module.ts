/*
 * Maps the addresses of the account area to pages whose code is fetched when first needed. For a
 * matching path the router asks the guards in `canActivate`, runs any resolver, and shows the page
 * with the route's `data`, which carries the title and often metatags. Settings and reward history
 * sit behind AuthenticatedGuard, the forgotten password behind PunchhPortalGuard, and the other
 * routes name no guard. The vendor's name is read once, as the code loads, and goes into the
 * titles.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { AuthenticatedGuard } from '../core/flows/guards/authenticated-guard';
import { environment } from '../core/settings/environment';
import { PunchhPortalGuard } from '../loyalty/punchh/punchh-portal-guard';
import { SignInResolver } from './sign-in/sign-in-resolver';

const { vendorName } = environment;
/**
 * Spread into login and signup, the two pages here that ask search engines to index them; each
 * adds a description of its own.
 */
const toFind = { keywords: '', robots: 'index, follow' };

/** What stands below "/account"; its home is in account/home. */
const pages: Routes = [
  {
    path: 'settings',
    loadChildren: () => import('./settings/custom-settings-module').then((file) => file.CustomSettingsModule),
    canActivate: [AuthenticatedGuard],
    data: {
      title: `My Account  | ${vendorName}`,
      metatags: { robots: '', description: 'Check out your account settings and profile information' },
    },
  },
  {
    path: 'login',
    // The resolver finishes before the page opens; what it answers stands in the route's data as
    // `signInResolver`.
    loadChildren: () => import('./sign-in/custom-signin-module').then((file) => file.CustomSigninModule),
    resolve: { signInResolver: SignInResolver },
    data: {
      title: `Log In | ${vendorName}`,
      metatags: {
        ...toFind,
        description: `Log into your ${vendorName} account to place an online order, view past purchases, reorder your favorite items, and much more!`,
      },
    },
  },
  {
    path: 'signup',
    loadChildren: () => import('./sign-up/custom-signup-module').then((file) => file.CustomSignupModule),
    data: {
      isSignup: true,
      title: `Create Your Account | ${vendorName}`,
      metatags: {
        ...toFind,
        description: `Create your ${vendorName} account today and start ordering now! Save your favorite menu items to your account for more convenience on your next online order.`,
      },
    },
  },
  {
    path: 'logout',
    loadChildren: () => import('./logout/logout-module').then((file) => file.LogoutModule),
    data: { title: `Logout | ${vendorName}`, metatags: { robots: '' } },
  },
  {
    path: 'forgot-password',
    // A single component is loaded here, so no module with child routes is needed as for its
    // neighbours.
    loadComponent: () =>
      import('./passwords/custom-forgot-password-page-component').then(
        (file) => file.CustomForgotPasswordPageComponent,
      ),
    canActivate: [PunchhPortalGuard],
    data: { title: `Forgot Password | ${vendorName}`, metatags: { robots: '' } },
  },
  {
    path: 'reward-history',
    loadChildren: () => import('../loyalty/history/custom-history-module').then((file) => file.CustomHistoryModule),
    canActivate: [AuthenticatedGuard],
    data: {
      title: `Profile History | ${vendorName}`,
      metatags: { robots: '', description: 'View Account Transaction History.' },
    },
  },
  {
    path: 'dashboard',
    // This home is meant for guests without a session, so it carries no AuthenticatedGuard.
    loadChildren: () => import('./dashboard/custom-dashboard-module').then((file) => file.CustomDashboardModule),
    data: { title: `Dashboard | ${vendorName}` },
  },
  {
    path: 'scan-receipt',
    loadChildren: () =>
      import('../loyalty/receipts/custom-scan-receipt-module').then((file) => file.CustomScanReceiptModule),
    data: { title: `Scan Code | ${vendorName}` },
  },
];

@NgModule({ imports: [RouterModule.forChild(pages)] })
export class CustomAccountRoutingModule {}
