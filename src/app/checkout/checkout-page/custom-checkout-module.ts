/*
 * Ties the checkout route to its Apple Pay setup: the card networks, the shop's name on the sheet
 * and, in the phone app, one extra capability. Elsewhere null is passed for the capabilities.
 */
import { NgModule } from '@angular/core';
import { CurbsideFieldsGuard } from '../../core/flows/guards/curbside-fields-guard';
import { environment } from '../../core/settings/environment';
import { ApplePayModule } from '../wallets/apple-pay-module';
import { CustomCheckoutRoutingModule } from './custom-checkout-routing-module';

/**
 * The networks handed to Apple Pay, spelled as its interface expects them.
 */
const CARD_NETWORKS = ['visa', 'masterCard', 'amex', 'discover'];

/** The checkout page, with Apple Pay as the brand takes it. */
@NgModule({
  imports: [
    ApplePayModule.forRoot(CARD_NETWORKS, "Tarvo's", environment.isMobileApp ? ['3ds'] : null),
    CustomCheckoutRoutingModule,
  ],
  providers: [CurbsideFieldsGuard],
})
export class CustomCheckoutModule {}
