/*
 * Routes the empty path below wherever this module is mounted to the bag page, once BasketGuard
 * lets the guest through.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { BasketGuard } from '../../core/flows/guards/basket-guard';
import { environment } from '../../core/settings/environment';
import { CustomBagComponent } from './custom-bag-component';

/**
 * Handed on in the route's data among the metatags, beside the page title.
 */
const description =
  "Review your bag, update your order and proceed to checkout when you're ready at Tarvo's Grillhouse.";

/** The bag page, for guests who have a bag. */
@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: CustomBagComponent,
        canActivate: [BasketGuard],
        data: { title: `My Bag | ${environment.vendorName}`, metatags: { robots: '', description } },
      },
    ]),
  ],
  providers: [BasketGuard],
})
export class CustomBagModule {}
