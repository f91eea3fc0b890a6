/*
 * Takes a basket through Apple Pay on one of two paths, chosen by whether the code runs in the
 * phone app or in a browser. Both paths build the same order lines, total and region, and hand the
 * approved payment and a common payer record to the caller's handler, which places the order. The
 * phone path awaits one plugin request and reports the result to the plugin afterwards. The
 * browser path is driven by events: merchant validation comes first, then authorization or
 * cancellation, and one promise gathers the outcome. On both paths the sheet is told success only
 * after the handler has resolved.
 */
import { HttpClient } from '@angular/common/http';
import { Injectable, InjectionToken, NgZone, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { firstValueFrom } from 'rxjs';
import type { Basket } from '../../core/models/basket/basket';
import { settingsStore } from '../../core/settings/settings-store';
import { GuestError, failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { NativeApplePay, type ApplePayLine, type ApplePayResponse } from './apple-pay-plugin';
import { type ApplePaySessions, type ApplePayWebRequest, applePayWindow } from './apple-pay-session';

/** Card networks that the brand takes. */
export const SupportedNetworks = new InjectionToken<string[]>('SupportedNetworks', { factory: () => [] });
/**
 * Shown beside the total on both sheets. The factory lets the service be created even when the app
 * binds no label.
 */
export const TotalPaymentLabel = new InjectionToken<string>('TotalPaymentLabel', { factory: () => '' });
/** Only the phone's sheet reads them. */
export const MerchantCapabilities = new InjectionToken<string[]>('MerchantCapabilities', { factory: () => [] });
/**
 * Upper end of the versions that are tried against the browser, counted from 1.
 */
export const LATEST_APPLE_PAY_WEB_API_VERSION = 10;

/** Who pays, as the sheet knows them. */
export interface ApplePayPayer {
  firstname?: string;
  lastname?: string;
  emailaddress?: string;
  contactnumber?: string;
  zip?: string;
}

/** Places the order with the approved payment. */
export type ApplePayHandler = (payment: unknown, payer: ApplePayPayer) => Promise<unknown>;

/**
 * Asks for no more than an amount, so whatever payment method can name one fits.
 */
interface ApplePayMethod {
  getAmount(): number;
}

/** Runs the Apple Pay sheet: the phone's own, or the browser's. */
@Injectable({ providedIn: 'root' })
export class ApplePayService {
  private readonly platform = inject(Platform);
  private readonly httpClient = inject(HttpClient);
  private readonly zone = inject(NgZone);
  private readonly nativeApplePay = inject(NativeApplePay);
  private readonly logger = inject(LoggerService).for('ApplePayService');
  private readonly supportedNetworks = inject(SupportedNetworks);
  private readonly totalPaymentLabel = inject(TotalPaymentLabel);
  private readonly merchantCapabilities = inject(MerchantCapabilities);

  /**
   * Both conditions count: a browser on an iPhone also passes the platform check, but belongs to
   * the web path.
   */
  isAvailableForIOS(): boolean {
    return Boolean(settingsStore.isMobileApp) && this.platform.is('ios');
  }

  isAvailableForWEB(): boolean {
    const sessions = applePayWindow().ApplePaySession;
    return (
      !settingsStore.isMobileApp &&
      Boolean(sessions?.canMakePayments()) &&
      this.getNewestSupportedVersion() !== undefined
    );
  }

  /** Settles when the sheet is done; on the web with what the handler answered. */
  async checkout(basket: Basket, method: ApplePayMethod, handler: ApplePayHandler): Promise<unknown> {
    if (this.isAvailableForIOS()) return this.checkoutWithApplePayForIOS(basket, method, handler);
    // The two checks exclude each other through `isMobileApp`. In the phone app on another
    // platform both are false, and the promise rejects.
    if (this.isAvailableForWEB()) return this.checkoutWithApplePayForWEB(basket, method, handler);
    throw new GuestError('Apple Pay is not available on this device.');
  }

  /**
   * A subtotal of 20, tax of 1.6, one fee of 2 and a tip of 3 give four lines for a delivery, and
   * three without the tip otherwise. An undefined amount becomes 0 through the default parameter.
   */
  getOrderItems(basket: Basket): ApplePayLine[] {
    const line = (label: string, amount = 0): ApplePayLine => ({ label, amount });
    return [
      line('subtotal', basket.subtotal),
      line('Tax', basket.salestax),
      ...(basket.fees ?? []).map(({ description, amount }) => line(description ?? '', amount)),
      ...(basket.isDelivery() ? [line('Tip', basket.tip)] : []),
    ];
  }

  /**
   * The amount comes from the payment method and is not summed from the order lines.
   */
  getTotalOrderItem(method: ApplePayMethod): ApplePayLine {
    return { label: this.totalPaymentLabel, amount: method.getAmount() };
  }

  /** The lowest version that the browser knows: every later one understands its requests. */
  getNewestSupportedVersion(): number | undefined {
    // Indexes 0 to 9 become versions 1 to 10, in rising order, so `find` stops at the smallest
    // match. Without a match, or without Apple Pay in the window, the result is undefined, which
    // makes the web path unavailable.
    const versions = Array.from({ length: LATEST_APPLE_PAY_WEB_API_VERSION }, (_, index) => index + 1);
    return versions.find((version) => applePayWindow().ApplePaySession?.supportsVersion(version));
  }

  /** Proves to Apple that the brand asks. */
  getApplePaySession({ validationUrl }: { validationUrl: string }): Promise<unknown> {
    const { apiBaseUrl, apiClientId } = settingsStore;
    // `firstValueFrom` subscribes, which sends the request, and turns an HTTP error into a
    // rejection that `runSheet` passes on.
    return firstValueFrom(
      this.httpClient.post(
        `${apiBaseUrl}/apple-pay/create-session`,
        { validationUrl },
        {
          params: { clientid: apiClientId ?? '' },
        },
      ),
    );
  }

  private async checkoutWithApplePayForIOS(
    basket: Basket,
    method: ApplePayMethod,
    handler: ApplePayHandler,
  ): Promise<void> {
    try {
      // The total must stay last in `items`, because Apple's native sheet takes the last line as
      // the grand total.
      const response = await this.nativeApplePay().makePaymentRequest({
        items: [...this.getOrderItems(basket), this.getTotalOrderItem(method)],
        shippingMethods: [],
        merchantIdentifier: settingsStore.merchantIdentifier,
        ...region(),
        shippingAddressRequirement: ['name', 'email', 'phone'],
        billingAddressRequirement: ['name', 'postcode'],
        supportedNetworks: this.supportedNetworks,
        merchantCapabilities: this.merchantCapabilities,
      });
      // Awaited inside the `try`, so that a refused order also closes the sheet with a failure.
      // The handler's answer is dropped on this path.
      await handler(response, payerOf(response));
    } catch (failure) {
      const message = failureMessage(failure);
      if (!settingsStore.production) {
        // `JSON.stringify` gives undefined for an undefined failure; the message then stands in.
        window.alert(
          `(this message will not be shown in production) error with apple pay: ${JSON.stringify(failure) ?? message}`,
        );
      }
      this.logger.error(message);
      // `complete` catches a plugin failure itself, so the caller still receives the original one
      // from the `throw` below.
      await this.complete('failure');
      throw failure;
    }
    await this.complete('success');
  }

  /** The order is placed or refused by now: a sheet that can't be told changes nothing about it. */
  private async complete(status: 'success' | 'failure'): Promise<void> {
    try {
      await this.nativeApplePay().completeLastTransaction({ status });
    } catch (failure) {
      this.logger.error(failureMessage(failure));
    }
  }

  private checkoutWithApplePayForWEB(
    basket: Basket,
    method: ApplePayMethod,
    handler: ApplePayHandler,
  ): Promise<unknown> {
    // The assertion holds because `checkout` comes here only after `isAvailableForWEB` has found
    // the session class.
    const sessions = applePayWindow().ApplePaySession!;
    // The requested contact fields match what `runSheet` reads later: name and postcode from the
    // billing contact, mail and phone from the shipping contact.
    const request: ApplePayWebRequest = {
      ...region(),
      merchantCapabilities: ['supports3DS'],
      lineItems: this.getOrderItems(basket),
      supportedNetworks: this.supportedNetworks,
      requiredBillingContactFields: ['postalAddress', 'name'],
      requiredShippingContactFields: ['name', 'email', 'phone'],
      total: this.getTotalOrderItem(method),
    };
    return this.runSheet(sessions, request, handler);
  }

  private runSheet(
    sessions: ApplePaySessions,
    request: ApplePayWebRequest,
    handler: ApplePayHandler,
  ): Promise<unknown> {
    return new Promise((resolve, reject) => {
      // Browsers want the session started from the guest's tap. No `await` precedes this on the
      // web path, and adding one could lose the tap. A throwing constructor rejects the promise,
      // since it runs inside the executor.
      const session = new sessions(this.getNewestSupportedVersion()!, request);
      const fail = (failure: unknown): void => {
        this.logger.error(failureMessage(failure));
        reject(failure);
      };
      // Runs before the promise is settled. If an error escaped from here, neither `resolve` nor
      // `fail` would follow, and the caller would wait forever.
      const complete = (status: number): void => {
        try {
          session.completePayment(status);
        } catch (failure) {
          this.logger.error(failureMessage(failure)); // the sheet is gone; the order is what it is
        }
      };
      // `zone.run` brings the browser's callback into Angular's zone, so that the page updates
      // after it. The `catch` covers the request as well as a throwing
      // `completeMerchantValidation`.
      session.onvalidatemerchant = ({ validationURL }) =>
        this.zone.run(() =>
          this.getApplePaySession({ validationUrl: validationURL })
            .then((merchant) => session.completeMerchantValidation(merchant))
            .catch(fail),
        );
      session.onpaymentauthorized = ({ payment: { token, billingContact, shippingContact } }) =>
        this.zone.run(() => {
          const payer: ApplePayPayer = {
            firstname: billingContact?.givenName,
            lastname: billingContact?.familyName,
            emailaddress: shippingContact?.emailAddress,
            contactnumber: shippingContact?.phoneNumber,
            zip: billingContact?.postalCode,
          };
          // Two callbacks in one `then` keep the outcomes apart: an error in the success branch
          // can't reach the failure branch and report a placed order as failed.
          handler(token, payer).then(
            (order) => {
              complete(sessions.STATUS_SUCCESS);
              resolve(order);
            },
            (failure) => {
              complete(sessions.STATUS_FAILURE);
              fail(failure);
            },
          );
        });
      // Rejects with the browser's event itself and logs nothing. Once the promise is settled,
      // this has no effect.
      session.oncancel = (event) => this.zone.run(() => reject(event));
      // Comes last, so that the handlers are in place before the sheet can raise an event.
      session.begin();
    });
  }
}

/**
 * Each value falls back on its own: a page that sets only the country 'CA' gets 'CA' with 'USD'.
 */
function region(): { countryCode: string; currencyCode: string } {
  const { __APPLE_PAY_COUNTRY__, __APPLE_PAY_CURRENCY__ } = applePayWindow();
  return { countryCode: __APPLE_PAY_COUNTRY__ ?? 'US', currencyCode: __APPLE_PAY_CURRENCY__ ?? 'USD' };
}

/**
 * Takes the same fields from the plugin's flat answer as the web path takes from its two contacts.
 */
function payerOf(response: ApplePayResponse): ApplePayPayer {
  return {
    firstname: response.billingNameFirst,
    lastname: response.billingNameLast,
    emailaddress: response.shippingEmailAddress,
    contactnumber: response.shippingPhoneNumber,
    zip: response.billingPostalCode,
  };
}
