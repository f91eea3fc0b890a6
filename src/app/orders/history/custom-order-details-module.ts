/*
 * Maps its empty path to the order details page, with shownOrderGuard deciding on entry; the path
 * in front comes from the route that loads the module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { environment } from '../../core/settings/environment';
import { shownOrderGuard } from '../shown-order-guard';
import { CustomOrderDetailsComponent } from './custom-order-details-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: CustomOrderDetailsComponent,
        canActivate: [shownOrderGuard],
        data: { title: `Order Details | ${environment.vendorName}`, metatags: { robots: '' } },
      },
    ]),
  ],
})
export class CustomOrderDetailsModule {}
