import { Capacitor, type PluginListenerHandle, registerPlugin } from '@capacitor/core';

/** A payment that the guest has approved in the phone's wallet. Nothing is charged yet. */
export interface PhoneWalletPayment {
  id: string;
  cardType: string;
  last4: string;
  expYear: number;
  expMonth: number;
  postalCode: string;
  isDigitalWallet: true;
}

export interface OloPayPlugin {
  initialize(options: {
    productionEnvironment: boolean;
    applePayMerchantId?: string;
    applePayCompanyLabel?: string;
  }): Promise<void>;
  isInitialized(): Promise<{ isInitialized: boolean }>;
  /** Opens the wallet's sheet; nothing when the guest closes it. */
  getDigitalWalletPaymentMethod(request: {
    amount: number;
    countryCode: string;
    currencyCode: string;
  }): Promise<{ paymentMethod: PhoneWalletPayment } | undefined>;
  addListener(event: 'digitalWalletReadyEvent', listener: () => void): Promise<PluginListenerHandle>;
}

/** The phone's wallet, as the payment service opens it. Left to connect: no package brings the plugin. */
export const OloPay = registerPlugin<OloPayPlugin>('OloPay');

export const hasPhoneWallet = (): boolean => Capacitor.isPluginAvailable('OloPay');
