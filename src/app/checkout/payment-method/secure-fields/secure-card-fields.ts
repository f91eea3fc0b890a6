import { NgZone, inject } from '@angular/core';
import { ResponseCacheService } from '../../../api/cache/response-cache-service';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import type { Source } from '../../../core/models/base-model';
import { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import type { OloCheckoutToken } from '../../../core/models/payment/olo-checkout-token';
import { Order } from '../../../core/models/orders/order';
import { TemplateService } from '../../../core/services/page/template-service';
import { settingsStore } from '../../../core/settings/settings-store';
import type { PaymentSubmission } from '../../../core/state/actions/basket/checkout-operations';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { GuestError } from '../../../core/util/failures';
import { inTime } from '../../../core/util/in-time';
import { LoggerService } from '../../../core/util/logger-service';
import { valueAt } from '../../../core/util/outside-data';
import { cardFieldStyles } from './card-field-styles';
import { type OloCheckoutFrame, type OloFrameConfiguration, frameFailure, oloScript } from './olo-checkout-frame';
import { PLAIN_LOOK, type PciProxyFields, type PciValidation, applyLook, pciProxyScript } from './pci-proxy-fields';

/** Who hosts the fields for card number and security code. */
export type CardProduct = 'OLO_CHECKOUT_JS' | 'PCI_PROXY';

/** What the fields need to know of the order, each at the moment it is asked. */
export interface CardFieldsOrder {
  basketId(): string;
  authtoken(): string | null;
  /** The address asks for a failure of the checkout frame, to try the way round it. */
  failsOnPurpose(): boolean;
  /** Starts the PCI proxy, in the brand's look. */
  startFallback(): Promise<unknown> | null;
}

/** Fields that haven't come within so many milliseconds don't come. */
const PATIENCE = 15_000;
const notLoaded = () => new GuestError('The card fields could not be loaded.');

/**
 * The hosted fields of one new card. When the checkout frame can't start, the PCI proxy takes its place. Their scripts call back
 * from outside Angular.
 */
export class SecureCardFields {
  private readonly templateService = inject(TemplateService);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly responseCacheService = inject(ResponseCacheService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly zone = inject(NgZone);
  private readonly logger = inject(LoggerService).for('PaymentMethod');

  currentPCI: CardProduct | null = null;
  /** While the fields are being made. */
  starting: Promise<unknown> | null = null;
  /** There are none. They can be started once more. */
  failed = false;

  private readonly holders = new Set<string>();
  private oloCheckoutJsInitialized = false;
  private pciProxyInitialized = false;
  private oloCheckoutFrame: OloCheckoutFrame | null = null;
  private oloCheckoutPaymentToken: OloCheckoutToken | null = null;

  /** `id` sets the elements of these fields apart from others on the screen. */
  constructor(
    private readonly id: string,
    private readonly order: CardFieldsOrder,
  ) {}

  /** True once the screen has an element for both fields. Pages stay in the navigation stack: it may be an earlier one's. */
  useHolder(field: 'card' | 'cvv', { dataset }: HTMLElement): boolean {
    if (dataset['instanceId'] === this.id) this.holders.add(field);
    return this.holders.size === 2;
  }

  startOloCheckout(configuration?: OloFrameConfiguration): Promise<unknown> | null {
    if (this.oloCheckoutJsInitialized) return null;
    this.oloCheckoutJsInitialized = true;
    this.currentPCI = 'OLO_CHECKOUT_JS';
    return this.show(this.openFrame(configuration));
  }

  startPciProxy(style?: (fields: PciProxyFields) => void): Promise<unknown> | null {
    if (this.pciProxyInitialized) return null;
    this.pciProxyInitialized = true;
    this.currentPCI = 'PCI_PROXY';
    return this.show(this.openPciProxy(style));
  }

  /** The PCI proxy's transaction, under which the card's aliases are found. `judge` hears what it thinks of the fields. */
  readCard(judge: (result: PciValidation, reject: (failure: unknown) => void) => void): Promise<string> {
    let patience: ReturnType<typeof setTimeout>;
    return new Promise<string>((resolve, reject) => {
      const fields = pciProxyScript();
      if (!fields) throw notLoaded();
      const giveUp = () => reject(new GuestError('The card could not be read.'));
      patience = setTimeout(giveUp, PATIENCE); // the proxy tells of no failure of its own
      this.listen(fields, 'validate', (result) => judge(result as PciValidation, reject));
      this.listen(fields, 'success', (answer) => {
        const transactionId = valueAt(answer, 'transactionId');
        if (transactionId) resolve(String(transactionId));
        else giveUp();
      });
      fields.submit();
    }).finally(() => clearTimeout(patience));
  }

  /** The frame itself places the order, with the card that it keeps. */
  async placeOrder(submission: PaymentSubmission): Promise<Order> {
    const frame = this.oloCheckoutFrame;
    if (!frame) throw notLoaded();
    if (!this.oloCheckoutPaymentToken?.isValid()) await this.fetchToken(); // the page has been open for hours
    return new Promise<Order>((resolve, reject) => {
      this.listen(frame, 'success', (answer) => resolve(new Order(answer as Source<Order>)));
      this.listen(frame, 'error', (answer) => reject(frameFailure(answer)));
      frame.submit({
        ...submission,
        id: this.order.basketId(),
        accessToken: this.oloCheckoutPaymentToken?.accesstoken,
      });
    }).finally(() => this.responseCacheService.forgetAll()); // points, cards on file and the bag may have changed
  }

  private async openFrame(configuration?: OloFrameConfiguration): Promise<void> {
    await this.templateService.loadScript(settingsStore.oloCheckoutJs!);
    try {
      await this.fetchToken();
    } catch (failure) {
      this.tell('error with olo pci init... ', failure);
      const fallback = this.fallBack();
      if (!fallback) throw failure;
      this.eventStateActions.genericEvent(
        new GenericTrackingEvent({ event: 'event', category: 'Checkout', action: 'OLO-Fail', label: 'Failsafe' }),
      );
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
    if (!settingsStore.production && this.order.failsOnPurpose()) {
      throw new GuestError('A failure for testing, asked for in the address.');
    }
    const token = this.oloOrderingService.getOloCheckoutPaymentToken(this.order.basketId(), this.order.authtoken());
    this.oloCheckoutPaymentToken = await inTime(token, PATIENCE, notLoaded());
  }

  private async initializeFrame(configuration: OloFrameConfiguration): Promise<void> {
    const script = oloScript();
    if (!script) throw new GuestError('The checkout frame could not be loaded.');
    const frame = new script.CheckoutFrame(this.elementIds());
    await this.untilReady(frame, () => frame.initialize(configuration));
    this.oloCheckoutFrame = frame;
  }

  private fallBack(): Promise<unknown> | null {
    if (settingsStore.fallbackPciCheckoutProduct !== 'PCI_PROXY') return null;
    this.oloCheckoutJsInitialized = false;
    return this.order.startFallback();
  }

  private untilReady(fields: OloCheckoutFrame | PciProxyFields, start: () => unknown): Promise<void> {
    const ready = new Promise<void>((resolve, reject) => {
      this.listen(fields, 'ready', () => resolve());
      Promise.resolve(start()).catch(reject);
    });
    return inTime(ready, PATIENCE, notLoaded());
  }

  private async openPciProxy(style = (fields: PciProxyFields) => applyLook(fields, PLAIN_LOOK)): Promise<void> {
    await this.templateService.loadScript(settingsStore.pciProxyJs!);
    const fields = pciProxyScript();
    if (!fields) throw new GuestError('The secure card fields could not be loaded.');
    const { cardElement, cvvElement } = this.elementIds();
    await this.untilReady(fields, () =>
      fields.initTokenize(settingsStore.pciProxyMerchantId, {
        cardNumber: { placeholderElementId: cardElement, inputType: 'tel' },
        cvv: { placeholderElementId: cvvElement, inputType: 'tel' },
      }),
    );
    style(fields);
  }

  private plainConfiguration(): OloFrameConfiguration {
    return {
      brandAccessId: settingsStore.oloCheckoutBrandAccessId,
      basketGuid: this.order.basketId(),
      styles: cardFieldStyles(window.screen.height),
      cardNumber: { placeholder: 'Credit Card Number' },
      cvv: { placeholder: 'CVV' },
    };
  }

  private elementIds(): { cardElement: string; cvvElement: string } {
    const { id } = this;
    return { cardElement: `cardNumberPlaceholder_${id}`, cvvElement: `cvvPlaceholder_${id}` };
  }

  private listen<E extends string>(
    source: { on(event: E, listener: (answer: unknown) => void): void },
    event: E,
    then: (answer: unknown) => void,
  ): void {
    source.on(event, (answer) => this.zone.run(() => then(answer)));
  }

  /** The screen covers the method until its fields are there, or says that there are none. */
  private show(start: Promise<void>): Promise<unknown> {
    for (const id of Object.values(this.elementIds())) document.getElementById(id)?.replaceChildren(); // of an earlier try
    this.starting = start;
    this.failed = false;
    start.catch((failure) => {
      this.failed = true;
      this.oloCheckoutJsInitialized = this.pciProxyInitialized = false;
      this.tell('no card fields ', failure);
    });
    return start;
  }

  private tell(message: string, failure: unknown): void {
    if (!settingsStore.production) this.logger.error(message, failure);
  }
}
