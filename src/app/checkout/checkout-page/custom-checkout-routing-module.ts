/*
 * Maps the empty child path to the checkout page, behind a guard. The address comes from the
 * parent route that loads this module, and the page's title and meta tags travel as route data.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CurbsideFieldsGuard } from '../../core/flows/guards/curbside-fields-guard';
import { environment } from '../../core/settings/environment';
import { CustomCheckoutComponent } from './custom-checkout-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: CustomCheckoutComponent,
        canActivate: [CurbsideFieldsGuard],
        data: { title: `My Orders  | ${environment.vendorName}`, metatags: { robots: '' } },
      },
    ]),
  ],
})
export class CustomCheckoutRoutingModule {}
