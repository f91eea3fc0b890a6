/*
 * Maps the order addresses to pages that load on demand, and attaches the titles, metatags and
 * guards that go with them. Rows that differ only in path or title are generated from short lists
 * and spread into the table. What no page claims, up to two segments long, falls through to the
 * finder.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { AuthenticatedGuard } from '../../core/flows/guards/authenticated-guard';
import { MobileAppGuard } from '../../core/flows/guards/mobile-app-guard';
import { environment } from '../../core/settings/environment';
import { CompleteProfileGuard } from './guards/complete-profile-guard';

/**
 * Shared by the finder rows; a repeated import of the same module is answered from the first load.
 */
const finder = () =>
  import('../../location/custom-location-finder-module').then((file) => file.CustomLocationFinderModule);
const { vendorName } = environment;
const finderData = {
  title: `Place Your Order Online | ${vendorName}`,
  metatags: {
    description: `Ordering ${vendorName} online is easy and it's delicious! Place your ${vendorName} order ahead of time for either curbside pickup or delivery in just a few clicks!`,
    keywords: "tarvo's",
  },
};

/** What stands below "/order". The first row that takes an address wins: fixed addresses stand before parameters. */
const pages: Routes = [
  {
    path: 'app-home',
    // CompleteProfileGuard is listed first because the router gives the earlier guard's answer
    // precedence when more than one turns the guest away.
    loadComponent: () =>
      import('./onboarding/custom-order-mode-component').then((file) => file.CustomOrderModeComponent),
    canActivate: [CompleteProfileGuard, MobileAppGuard],
    data: { title: `App Home | ${environment.vendorName}`, metatags: { robots: '' } },
  },
  ...['my-bag', 'my-bag/:reward'].map((path) => ({
    path,
    // "my-bag" matches by prefix, so "my-bag/5" is tried there first and reaches the row with the
    // parameter only if the loaded routes leave the 5 unmatched.
    loadChildren: () => import('../../bag/bag-page/custom-bag-module').then((file) => file.CustomBagModule),
  })),
  {
    path: 'checkout',
    loadChildren: () =>
      import('../../checkout/checkout-page/custom-checkout-module').then((file) => file.CustomCheckoutModule),
    data: { title: `Checkout | Order Online | ${vendorName}`, metatags: { robots: '' } },
  },
  {
    path: 'confirmation',
    loadChildren: () =>
      import('../../orders/confirmation/custom-confirmation-module').then((file) => file.CustomConfirmationModule),
    data: { title: `Order Confirmation | Order Online | ${vendorName}`, metatags: { robots: '' } },
  },
  ...[
    { path: 'recents', title: 'My Orders' },
    { path: 'favorites', title: 'My Favorites' },
    { path: 'my-rewards/:openScanReciept', title: 'My Rewards' },
    { path: 'my-rewards', title: 'My Rewards' },
    { path: 'dashboard', title: 'My Orders', isDashboard: true },
  ].map(({ path, title, isDashboard }) => ({
    path,
    // One module serves all five addresses, each behind the sign-in guard. isDashboard is
    // undefined except for "dashboard", so a reader of the data must treat undefined as no.
    loadChildren: () => import('../../loyalty/hub/custom-recent-module').then((file) => file.CustomRecentModule),
    canActivate: [AuthenticatedGuard],
    data: { title: `${title}  | ${vendorName}`, metatags: { robots: '' }, isDashboard },
  })),
  {
    path: 'recent/order-details/:id',
    // Its three segments keep it clear of the finder rows below, which match one or two segments
    // in full.
    loadChildren: () =>
      import('../../orders/history/custom-order-details-module').then((file) => file.CustomOrderDetailsModule),
  },
  // The finder takes every other address; "/order/finder" is the usual one. New rows stand above.
  { path: ':product', pathMatch: 'full', loadChildren: finder },
  ...['search/:query', 'actions/:actions', ':handoffMode/:actions'].map((path) => ({
    path,
    pathMatch: 'full' as const,
    loadChildren: finder,
    data: finderData,
  })),
];

/**
 * forChild adds the rows to the app's one router; forRoot would try to provide a router again.
 */
@NgModule({ imports: [RouterModule.forChild(pages)] })
export class CustomOrderRoutingModule {}
