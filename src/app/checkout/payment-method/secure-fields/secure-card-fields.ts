import { NgZone, inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import { GenericTrackingEvent } from '../../../core/models/generic-tracking-event';
import { TemplateService } from '../../../core/services/template-service';
import { settingsStore } from '../../../core/settings/settings-store';
import type { PaymentSubmission } from '../../../core/state/actions/checkout-operations';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { GuestError } from '../../../core/util/failures';
import { LoggerService } from '../../../core/util/logger-service';
import type { PaymentMethodBase } from '../payment-method-base';
import { cardFieldStyles } from './card-field-styles';
import { type OloFrameConfiguration, frameFailure, oloScript } from './olo-checkout-frame';
import { PLAIN_LOOK, type PciProxyFields, applyLook, pciProxyScript } from './pci-proxy-fields';

/** Who hosts the fields for card number and security code. */
export type CardProduct = 'OLO_CHECKOUT_JS' | 'PCI_PROXY';

/**
 * The hosted fields of one new card. When the checkout frame can't start, the PCI proxy takes its place. Their scripts call back
 * from outside Angular.
 */
export class SecureCardFields {
  private readonly templateService = inject(TemplateService);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly zone = inject(NgZone);
  private readonly logger = inject(LoggerService).for('PaymentMethod');

  constructor(private readonly method: PaymentMethodBase) {}

  startOloCheckout(configuration?: OloFrameConfiguration): Promise<unknown> | null {
    const { method } = this;
    if (method.oloCheckoutJsInitialized) return null;
    method.oloCheckoutJsInitialized = true;
    method.currentPCI = 'OLO_CHECKOUT_JS';
    return this.show(this.openFrame(configuration));
  }

  startPciProxy(style?: (fields: PciProxyFields) => void): Promise<unknown> | null {
    const { method } = this;
    if (method.pciProxyInitialized) return null;
    method.pciProxyInitialized = true;
    method.currentPCI = 'PCI_PROXY';
    return this.show(this.openPciProxy(style));
  }

  /** The PCI proxy's transaction, under which the card's aliases are found. */
  readCard(): Promise<string> {
    return new Promise((resolve, reject) => {
      const fields = pciProxyScript();
      if (!fields) throw new GuestError('The card fields could not be loaded.');
      this.listen(fields, 'validate', (result) => this.method.handlePciProxyCcValidation(result, reject));
      this.listen(fields, 'success', ({ transactionId }) =>
        transactionId ? resolve(transactionId) : reject(new GuestError('The card could not be read.')),
      );
      fields.submit();
    });
  }

  /** The frame itself places the order, with the card that it keeps. */
  placeOrder(submission: PaymentSubmission): Promise<unknown> {
    const { oloCheckoutFrame: frame, oloCheckoutPaymentToken: token, basket } = this.method;
    return new Promise((resolve, reject) => {
      if (!frame) throw new GuestError('The card fields could not be loaded.');
      this.listen(frame, 'success', resolve);
      this.listen(frame, 'error', (answer) => reject(frameFailure(answer)));
      frame.submit({ ...submission, id: basket?.id, accessToken: token?.accesstoken });
    });
  }

  private async openFrame(configuration?: OloFrameConfiguration): Promise<void> {
    await this.templateService.loadScript(settingsStore.oloCheckoutJs!);
    try {
      await this.fetchToken();
    } catch (failure) {
      this.tell('error with olo pci init... ', failure);
      const fallback = this.fallBack();
      if (fallback) {
        this.eventStateActions.genericEvent(
          new GenericTrackingEvent({ event: 'event', category: 'Checkout', action: 'OLO-Fail', label: 'Failsafe' }),
        );
      }
      await fallback;
      return;
    }
    try {
      await this.initializeFrame(configuration ?? this.plainConfiguration());
    } catch (failure) {
      this.tell('failed to init olo ', failure);
      const fallback = this.fallBack();
      if (!fallback) throw failure;
      await fallback;
    }
  }

  private async fetchToken(): Promise<void> {
    const { method } = this;
    if (method.oloCheckoutPaymentToken?.isValid()) return;
    if (!settingsStore.production && method.queryParams['forcedOloIframeFailure'] === 'true') {
      throw new GuestError('A failure for testing, asked for in the address.');
    }
    method.oloCheckoutPaymentToken = await this.oloOrderingService.getOloCheckoutPaymentToken(
      method.basket!.id!,
      method.authentication?.authtoken ?? null,
    );
  }

  private initializeFrame(configuration: OloFrameConfiguration): Promise<void> {
    return new Promise((resolve, reject) => {
      const script = oloScript();
      if (!script) throw new GuestError('The checkout frame could not be loaded.');
      const frame = new script.CheckoutFrame(this.elementIds());
      this.method.oloCheckoutFrame = frame;
      this.listen(frame, 'ready', () => resolve());
      Promise.resolve(frame.initialize(configuration)).catch(reject);
    });
  }

  private fallBack(): Promise<unknown> | null {
    if (settingsStore.fallbackPciCheckoutProduct !== 'PCI_PROXY') return null;
    this.method.oloCheckoutJsInitialized = false;
    return this.method.initializePciProxy();
  }

  private async openPciProxy(style = (fields: PciProxyFields) => applyLook(fields, PLAIN_LOOK)): Promise<void> {
    await this.templateService.loadScript(settingsStore.pciProxyJs!);
    const fields = pciProxyScript();
    if (!fields) throw new GuestError('The secure card fields could not be loaded.');
    const { cardElement, cvvElement } = this.elementIds();
    fields.initTokenize(settingsStore.pciProxyMerchantId, {
      cardNumber: { placeholderElementId: cardElement, inputType: 'tel' },
      cvv: { placeholderElementId: cvvElement, inputType: 'tel' },
    });
    await new Promise<void>((resolve) => this.listen(fields, 'ready', () => resolve()));
    style(fields);
  }

  private plainConfiguration(): OloFrameConfiguration {
    return {
      brandAccessId: settingsStore.oloCheckoutBrandAccessId,
      basketGuid: this.method.basket?.id,
      styles: cardFieldStyles(window.screen.height),
      cardNumber: { placeholder: 'Credit Card Number' },
      cvv: { placeholder: 'CVV' },
    };
  }

  private elementIds(): { cardElement: string; cvvElement: string } {
    const { id } = this.method;
    return { cardElement: `cardNumberPlaceholder_${id}`, cvvElement: `cvvPlaceholder_${id}` };
  }

  private listen<E extends string>(
    source: { on(event: E, listener: (answer: any) => void): void },
    event: E,
    then: (answer: any) => void,
  ): void {
    source.on(event, (answer) => this.zone.run(() => then(answer)));
  }

  /** The screen covers the method until its fields are there. Without them the order's own failure tells the guest. */
  private show(start: Promise<void>): Promise<unknown> {
    this.method.ccProxyInitBusy = start;
    start.catch((failure) => this.tell('no card fields ', failure));
    return start;
  }

  private tell(message: string, failure: unknown): void {
    if (!settingsStore.production) this.logger.error(message, failure);
  }
}
