/**
 * What the checkout needs of Olo Pay in a browser. A deployment binds one in the setting `oloPayAdapter`; without one, new
 * cards go through the checkout script and no wallet is offered.
 */
export interface OloPayAdapter {
  cardElements(environment: string): CardElements;
  wallet(environment: 'production' | 'development'): WebWallet;
}

export type CardField = 'number' | 'expiry' | 'cvc';

/** The fields of one new card. */
export interface CardElements {
  /**
   * Puts each field into its holder. The screen draws a holder by its classes "is-focused", "has-text" and "is-invalid", and
   * takes an "input" event on it for the wish to pay with this card.
   */
  mount(holders: Record<CardField, HTMLElement | null>): void;
  /** The payment method, or the reason why there is none. Nothing when there are no fields. */
  createPaymentMethod(): Promise<OloPayPaymentMethod | OloPayError | undefined>;
  release(): void;
}

/** What the card elements made of a card. */
export interface OloPayPaymentMethod {
  object: 'payment_method';
  id: string;
  card: { brand: string; last4: string; exp_month: number; exp_year: number };
}

/** Why there is none, in words for the guest. */
export interface OloPayError {
  type?: string;
  code?: string;
  message?: string;
}

/** The button for whatever wallet the browser has. */
export interface WebWallet {
  /** What the wallet shows and asks for; is told again as the order changes. */
  initialize(options: WalletOptions): void;
  /**
   * Puts a button into every element of the screen marked `data-olo-pay-payment-button`, of which one shows at a time. An
   * element shows only with the class "has-wallet".
   */
  mountButton(screen: HTMLElement, onPayment: (payment: WebWalletPayment) => void): void;
  /** Closes the wallet's sheet, which tells the guest whether they have paid. */
  completePaymentEvent(outcome: WalletOutcome): void;
  release(): void;
}

export type WalletOutcome = 'success' | 'fail';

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
