import { WebPlugin } from '@capacitor/core';
import type { OloPayPlugin } from './olo-pay-plugin';

/** A browser that shows the phone app has no phone's wallet: its sheet closes without a payment. */
export class OloPayWeb extends WebPlugin implements Omit<OloPayPlugin, 'addListener'> {
  private isReady = false;

  async initialize(): Promise<void> {
    this.isReady = true;
    this.notifyListeners('digitalWalletReadyEvent', {});
  }

  async isInitialized(): Promise<{ isInitialized: boolean }> {
    return { isInitialized: this.isReady };
  }

  async getDigitalWalletPaymentMethod(): Promise<undefined> {
    return undefined;
  }
}
