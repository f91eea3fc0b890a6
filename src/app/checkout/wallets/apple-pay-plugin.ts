import { InjectionToken } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

/** A line of the sheet. */
export interface ApplePayLine {
  label: string;
  amount: number;
}

export interface ApplePayOrder {
  items: ApplePayLine[];
  shippingMethods: [];
  merchantIdentifier?: string;
  currencyCode: string;
  countryCode: string;
  shippingAddressRequirement: string[];
  billingAddressRequirement: string[];
  supportedNetworks: string[];
  merchantCapabilities: string[];
}

/** The payment that the guest has approved on the phone. */
export interface ApplePayResponse {
  /** JSON in Base64. */
  paymentData?: string;
  paymentMethodNetwork?: string;
  /** Network and last digits, such as "Visa 1111". */
  paymentMethodDisplayName?: string;
  billingNameFirst?: string;
  billingNameLast?: string;
  billingPostalCode?: string;
  shippingEmailAddress?: string;
  shippingPhoneNumber?: string;
}

export interface ApplePayPlugin {
  /** Opens the sheet. Rejects with "Payment not completed." when the guest closes it. */
  makePaymentRequest(order: ApplePayOrder): Promise<ApplePayResponse>;
  /** Tells the open sheet how the order went. */
  completeLastTransaction(outcome: { status: 'success' | 'failure' }): Promise<void>;
}

const applePay = registerPlugin<ApplePayPlugin>('ApplePay');

/** Apple Pay of the phone app. Behind a function: the injector would take the plugin, which answers to every name, for a service to destroy. */
export const NativeApplePay = new InjectionToken<() => ApplePayPlugin>('NativeApplePay', {
  factory: () => () => applePay,
});
