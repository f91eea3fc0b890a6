/*
 * Describes the part of the browser's Apple Pay interface that the web checkout uses, and gives
 * typed access to it through the window. The types vanish at run time; only the accessor remains.
 */
import type { ApplePayLine } from './apple-pay-plugin';

export interface ApplePayContact {
  givenName?: string;
  familyName?: string;
  emailAddress?: string;
  phoneNumber?: string;
  postalCode?: string;
}

export interface ApplePayWebPayment {
  /**
   * Left unknown because it is handed on to the order handler unread.
   */
  token: unknown;
  billingContact?: ApplePayContact;
  shippingContact?: ApplePayContact;
}

export interface ApplePayWebRequest {
  countryCode: string;
  currencyCode: string;
  merchantCapabilities: string[];
  lineItems: ApplePayLine[];
  supportedNetworks: string[];
  requiredBillingContactFields: string[];
  requiredShippingContactFields: string[];
  total: ApplePayLine;
}

/** The sheet that a browser with Apple Pay opens. */
export interface ApplePaySheet {
  onvalidatemerchant: (event: { validationURL: string }) => void;
  onpaymentauthorized: (event: { payment: ApplePayWebPayment }) => void;
  oncancel: (event: { type: string }) => void;
  begin(): void;
  completeMerchantValidation(session: unknown): void;
  completePayment(status: number): void;
}

/**
 * Describes the class itself, not an instance: the `new` signature creates a sheet, and the rest
 * are its static members.
 */
export interface ApplePaySessions {
  new (version: number, request: ApplePayWebRequest): ApplePaySheet;
  readonly STATUS_SUCCESS: number;
  readonly STATUS_FAILURE: number;
  canMakePayments(): boolean;
  supportsVersion(version: number): boolean;
}

/** What the checkout page sets for the store's country, beside the browser's own Apple Pay. */
interface ApplePayWindow {
  ApplePaySession?: ApplePaySessions;
  __APPLE_PAY_CURRENCY__?: string;
  __APPLE_PAY_COUNTRY__?: string;
}

/**
 * The cast checks nothing. Each property may be absent, so callers need a fallback or a test
 * first.
 */
export function applePayWindow(): ApplePayWindow {
  return window as ApplePayWindow;
}
