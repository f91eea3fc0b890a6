/*
 * Maps the empty child path to the confirmation page, behind a guard, and hands the router setup
 * on to the importing module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { environment } from '../../core/settings/environment';
import { shownOrderGuard } from '../shown-order-guard';
import { CustomConfirmationPageComponent } from './custom-confirmation-page-component';

/**
 * By default the guard would not run again when only the query changes, yet the page switches
 * orders on a new `selectedorder` there.
 */
@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: CustomConfirmationPageComponent,
        canActivate: [shownOrderGuard],
        runGuardsAndResolvers: 'paramsOrQueryParamsChange',
        data: { title: `My Orders | ${environment.vendorName}`, metatags: { robots: '' } },
      },
    ]),
  ],
  exports: [RouterModule],
})
export class CustomConfirmationRoutingModule {}
