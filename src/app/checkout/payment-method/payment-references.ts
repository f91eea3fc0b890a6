import type { DigitalWalletType } from '../../core/models/enumerations';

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

/** The card elements that a new card is typed into. */
export interface OloPayRef {
  /** Resolves true once the fields are being made. */
  initialize(options: { env?: string }): Promise<boolean>;
  /** Nothing when there are no fields. */
  getPaymentMethod(): Promise<OloPayPaymentMethod | OloPayError | undefined>;
}

export interface PrepaidRef {
  initialize(method: unknown): unknown;
  triggerPrepaid(wallet: DigitalWalletType): void;
}

export interface GooglePayRef {
  setUpGooglePay(holders: unknown, onClick: () => void): void;
}
