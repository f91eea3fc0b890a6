import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { MobileAppGuard } from '../../core/flows/guards/mobile-app-guard';
import { environment } from '../../core/settings/environment';
import { CompleteProfileGuard } from './guards/complete-profile-guard';

/** What stands below "/order". The first row that takes an address wins: fixed addresses stand before parameters. */
const pages: Routes = [
  {
    path: 'app-home',
    loadComponent: () =>
      import('./onboarding/custom-order-mode-component').then((file) => file.CustomOrderModeComponent),
    canActivate: [CompleteProfileGuard, MobileAppGuard],
    data: { title: `App Home | ${environment.vendorName}`, metatags: { robots: '' } },
  },
];

@NgModule({ imports: [RouterModule.forChild(pages)] })
export class CustomOrderRoutingModule {}
