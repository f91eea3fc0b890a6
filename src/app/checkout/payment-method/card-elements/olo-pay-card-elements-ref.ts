import type { OloPayError, OloPayPaymentMethod, OloPayRef } from '../payment-references';
import type { HostedCardElements } from './hosted-card-elements';

/** Turns a new card into a payment method of Olo Pay, in the fields that the screen has marked for it. */
export class OloPayCardElementsRef implements OloPayRef {
  private elements: HostedCardElements | null = null;

  constructor(private readonly screen: HTMLElement) {}

  async initialize({ env = 'development' }: { env?: string }): Promise<boolean> {
    const { HostedCardElements } = await import('./hosted-card-elements');
    this.elements = new HostedCardElements(env);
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
