import { settingsStore } from '../../core/settings/settings-store';

/** A payment that the guest has approved in the browser's wallet. Nothing is charged yet. */
export interface WebWalletPayment {
  id: string;
  card: { brand: string; last4: string; exp_month: number; exp_year: number };
  billing_details?: { address?: { postal_code?: string } };
}

export interface WalletItem {
  label: string;
  /** In cents. */
  amount: number;
}

export interface WalletOptions {
  options: {
    country: string;
    currency: string;
    total: WalletItem;
    displayItems: WalletItem[];
    requestPayerName: boolean;
    requestPayerEmail: boolean;
  };
  style: { height: string; borderRadius: string };
}

interface FrameMessage {
  wallet?: 'ready' | 'absent';
  paymentMethod?: WebWalletPayment;
}

/**
 * The payment service's button for whatever wallet the browser has, in a frame of the service's own. It stands in every
 * element marked `data-olo-pay-payment-button`, of which one shows at a time; the mark "has-wallet" tells the screen that the
 * browser has a wallet. Only the trusted origin is talked to.
 */
export class WalletButton {
  private readonly origin = settingsStore.trustedPaymentOrigins?.[0] ?? '';
  private readonly frames: HTMLIFrameElement[] = [];
  private options?: WalletOptions;
  private onPayment?: (payment: WebWalletPayment) => void;

  constructor(private readonly environment: 'production' | 'development') {}

  /** What the wallet shows and asks for; may be told again as the order changes. */
  initialize(options: WalletOptions): void {
    this.options = options;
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

  /** Closes the wallet's sheet as paid. */
  completePaymentEvent(): void {
    for (const frame of this.frames) frame.contentWindow?.postMessage({ complete: 'success' }, this.origin);
  }

  release(): void {
    window.removeEventListener('message', this.hear);
    for (const frame of this.frames.splice(0)) frame.remove();
  }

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
