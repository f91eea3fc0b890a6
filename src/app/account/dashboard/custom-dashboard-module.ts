/*
 * Opens the guest dashboard at the empty path, directly where a parent route loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomGuestDashboardComponent } from './custom-guest-dashboard-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomGuestDashboardComponent }])] })
export class CustomDashboardModule {}
