/*
 * Puts a frame with a wallet button into each marked holder of a screen and talks to it by window
 * messages. Options go out when they are set and again whenever a frame reports on its wallet. An
 * approved payment comes back through `hear` to the callback given at mounting, and the outcome is
 * then posted to the frames.
 */
import type { WalletOptions, WalletOutcome, WebWallet, WebWalletPayment } from '../../core/contracts/olo-pay-adapter';

interface FrameMessage {
  wallet?: 'ready' | 'absent';
  paymentMethod?: WebWalletPayment;
}

/** The sandbox's wallet button, in a frame. Only its origin is talked to. */
export class WalletButton implements WebWallet {
  private readonly frames: HTMLIFrameElement[] = [];
  private options?: WalletOptions;
  private onPayment?: (payment: WebWalletPayment) => void;

  constructor(
    private readonly origin: string,
    private readonly environment: string,
  ) {}

  initialize(options: WalletOptions): void {
    this.options = options;
    // Before mounting there is no frame to tell; the options then go out in answer to a frame's
    // first wallet message.
    for (const frame of this.frames) this.tell(frame);
  }

  mountButton(screen: HTMLElement, onPayment: (payment: WebWalletPayment) => void): void {
    this.onPayment = onPayment;
    window.addEventListener('message', this.hear);
    for (const holder of screen.querySelectorAll<HTMLElement>('[data-olo-pay-payment-button]')) {
      const frame = document.createElement('iframe');
      frame.src = `${this.origin}/pay/wallet-button?env=${this.environment}`;
      frame.title = 'Pay with your digital wallet';
      frame.allow = 'payment';
      frame.style.cssText = 'display: block; width: 100%; height: 100%; border: 0;';
      this.frames.push(frame);
      holder.replaceChildren(frame);
    }
  }

  completePaymentEvent(outcome: WalletOutcome): void {
    for (const frame of this.frames) frame.contentWindow?.postMessage({ complete: outcome }, this.origin);
  }

  /**
   * `splice(0)` also empties the list, so the outcome has to be posted before this call:
   * afterwards `completePaymentEvent` finds no frame.
   */
  release(): void {
    window.removeEventListener('message', this.hear);
    // Hidden, not removed: the outcome may still be on its way to the frame.
    for (const frame of this.frames.splice(0)) frame.parentElement?.classList.remove('has-wallet');
  }

  /**
   * An arrow function in a field keeps `this` and stays one reference, which `removeEventListener`
   * needs to find it.
   */
  private readonly hear = ({ origin, source, data }: MessageEvent<FrameMessage>): void => {
    const frame = this.frames.find(({ contentWindow }) => contentWindow === source);
    if (origin !== this.origin || !frame) return;
    if (data?.wallet) {
      frame.parentElement?.classList.toggle('has-wallet', data.wallet === 'ready');
      this.tell(frame);
    }
    if (data?.paymentMethod?.id) this.onPayment?.(data.paymentMethod);
  };

  private tell(frame: HTMLIFrameElement): void {
    frame.contentWindow?.postMessage({ options: this.options }, this.origin);
  }
}
