/*
 * Connects the marked elements of a payment screen to the card elements of the configured adapter,
 * and asks these for a payment method. `initialize` has to succeed first: until then there are no
 * elements, a request resolves to undefined and a release does nothing.
 */
import type { CardElements, OloPayError, OloPayPaymentMethod } from '../../../core/contracts/olo-pay-adapter';
import { settingsStore } from '../../../core/settings/settings-store';
import type { OloPayRef } from '../payment-references';

/** Turns a new card into a payment method of Olo Pay, in the fields that the screen has marked for it. */
export class OloPayCardElementsRef implements OloPayRef {
  private elements: CardElements | null = null;

  constructor(private readonly screen: HTMLElement) {}

  async initialize({ env = 'development' }: { env?: string }): Promise<boolean> {
    // No adapter in the settings, or none returned, gives false and mounts nothing.
    const adapter = await settingsStore.oloPayAdapter?.();
    if (!adapter) return false;
    this.elements = adapter.cardElements(env);
    this.elements.mount({
      number: this.screen.querySelector('[data-olo-pay-card-number]'),
      expiry: this.screen.querySelector('[data-olo-pay-card-expiry]'),
      cvc: this.screen.querySelector('[data-olo-pay-card-cvc]'),
    });
    return true;
  }

  async getPaymentMethod(): Promise<OloPayPaymentMethod | OloPayError | undefined> {
    return this.elements?.createPaymentMethod();
  }

  release(): void {
    this.elements?.release();
  }
}
