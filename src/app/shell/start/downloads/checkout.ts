// Paying.
export { CustomCheckoutModule } from '../../../checkout/checkout-page/custom-checkout-module';
