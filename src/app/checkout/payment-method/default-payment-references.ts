// Stand in for payment products that not every brand has. The checkout asks them like the real ones.

/** Card elements of Olo Pay. */
export class DefaultOloPayRef {
  static initialize(_options: object): Promise<boolean> {
    return Promise.resolve(false);
  }

  static getPaymentMethod(): Promise<never> {
    return Promise.reject();
  }
}

/** Payments that a prepaid provider takes. */
export class DefaultPrepaidRef {
  initialize(_page: unknown): void {}

  setPaymentComponent(_component: unknown): void {}

  isAvailable(): boolean {
    return false;
  }

  async checkout(_basket: unknown, _payment: unknown, _onResult: unknown): Promise<void> {}

  triggerPrepaid(_wallet: 'Google Pay' | 'Apple Pay'): void {}
}

/** The button of Google Pay. */
export class DefaultGooglePayRef {
  setUpGooglePay(_holders: unknown, _onClick: unknown, _options?: unknown): void {}

  async checkout(): Promise<void> {}
}
