import type { OloPayError, OloPayPaymentMethod } from '../../core/contracts/olo-pay-adapter';
import type { DigitalWalletType } from '../../core/models/enumerations';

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
