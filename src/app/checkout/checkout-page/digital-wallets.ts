import { NgZone, inject } from '@angular/core';
import type { PluginListenerHandle } from '@capacitor/core';
import { TranslateService } from '@ngx-translate/core';
import type { Basket } from '../../core/models/basket';
import type { BillingScheme } from '../../core/models/billing-scheme';
import type { User } from '../../core/models/user';
import { settingsStore } from '../../core/settings/settings-store';
import type { PaymentSubmission } from '../../core/state/actions/checkout-operations';
import { GuestError } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import type { PaymentMethodBase } from '../payment-method/payment-method-base';
import { applePayWindow } from '../wallets/apple-pay-session';
import { inCents, walletAmount } from './amounts';
import { OloPay, type PhoneWalletPayment, hasPhoneWallet } from './olo-pay-plugin';
import type { WalletButton, WalletOptions } from './wallet-button';
import type { PaymentList } from './payment-list';
import { type WalletCard, paidBeside, paidByWallet, phoneCard, walletItems, webCard } from './wallet-order';

/** What the wallets need of the checkout page. */
export interface WalletPage {
  readonly basket: Basket | null;
  readonly billingSchemes: BillingScheme[];
  readonly payments: PaymentList;
  readonly screen: HTMLElement;
  readonly submitted: boolean;
  getStoreCountryCode(): string;
  getStoreCurrencyCode(): string;
  /** Places the order with the payment that the guest has just approved. */
  payByWallet(): void;
}

/** A payment from a wallet, with the amount that the guest has seen and approved. */
interface WalletSubmission {
  id: string;
  card: WalletCard;
  amount: number;
}

/** The phone's wallet, or the browser's, beside the other payment methods. A chosen gift card may pay a part. */
export class DigitalWallets {
  private readonly translateService = inject(TranslateService);
  private readonly zone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('CustomCheckoutComponent');

  /** A payment is being prepared: no other may begin. */
  digitalWalletInProgress = false;
  /** The payment that the running attempt sends. */
  activeDigitalSubmission: WalletSubmission | null = null;
  /** The gift card that pays its part beside the wallet. */
  giftCardPayAvailable: PaymentMethodBase | undefined;

  private digitalWalletPreInitialized = false;
  /** The guest was quicker than the plugin. */
  private pendingApplePayTap = false;
  private walletReadyListener: Promise<PluginListenerHandle> | null = null;
  private digitalWallets: WalletButton | null = null;
  /** What the browser's wallet was last told to ask for. */
  private amountShown = 0;
  private basketShown: Basket | null = null;

  constructor(private readonly page: WalletPage) {}

  // --- On the phone ---

  async ensureDigitalWalletPreInitialize(): Promise<void> {
    if (this.digitalWalletPreInitialized || !hasPhoneWallet()) return;
    this.digitalWalletPreInitialized = true;
    this.walletReadyListener = OloPay.addListener('digitalWalletReadyEvent', () =>
      this.zone.run(() => {
        if (!this.pendingApplePayTap) return;
        this.pendingApplePayTap = false;
        void this.requestPayment();
      }),
    );
    await this.walletReadyListener;
    const configuration = {
      productionEnvironment: !!settingsStore.production,
      applePayMerchantId: settingsStore.merchantIdentifier,
      applePayCompanyLabel: settingsStore.vendorName,
    };
    OloPay.initialize(configuration).catch((failure: unknown) => {
      this.loggerService.error('error:', failure);
      this.digitalWalletPreInitialized = false; // the next tap tries again
      this.stopWaiting();
    });
  }

  async showDigitalWalletsApp(): Promise<void> {
    if (this.digitalWalletInProgress) return;
    this.digitalWalletInProgress = true;
    const shared = applePayWindow();
    shared.__APPLE_PAY_CURRENCY__ = this.page.getStoreCurrencyCode();
    shared.__APPLE_PAY_COUNTRY__ = this.page.getStoreCountryCode();
    try {
      await this.ensureDigitalWalletPreInitialize();
      // Before the question: the plugin may become ready while it answers.
      this.pendingApplePayTap = true;
      const { isInitialized } = await OloPay.isInitialized();
      if (!isInitialized || !this.pendingApplePayTap) return;
      this.pendingApplePayTap = false;
    } catch (failure) {
      this.loggerService.error('error:', failure);
      return this.stopWaiting();
    }
    await this.requestPayment();
  }

  // --- In the browser ---

  async showDigitalWalletsWeb(): Promise<void> {
    const { WalletButton } = await import('./wallet-button');
    this.digitalWallets?.release();
    const wallet = new WalletButton(settingsStore.production ? 'production' : 'development');
    this.digitalWallets = wallet;
    wallet.initialize(this.buildDigitalWalletOptions());
    wallet.mountButton(this.page.screen, (payment) =>
      this.zone.run(() => {
        wallet.completePaymentEvent();
        this.pay(payment.id, webCard(payment), this.amountShown);
      }),
    );
  }

  /** Once the bag or the payments beside it have changed, the wallet must ask for what it will be charged. */
  refresh(): void {
    const { basket } = this.page;
    if (!this.digitalWallets || !basket) return;
    if (basket === this.basketShown && this.isGiftCardCoversPartialAmount() === this.amountShown) return;
    this.digitalWallets.initialize(this.buildDigitalWalletOptions());
  }

  buildDigitalWalletOptions(): WalletOptions {
    this.amountShown = this.isGiftCardCoversPartialAmount();
    this.basketShown = this.page.basket;
    return {
      options: {
        country: this.page.getStoreCountryCode(),
        currency: this.page.getStoreCurrencyCode().toLowerCase(),
        total: { label: 'Total', amount: inCents(this.amountShown) },
        displayItems: this.buildOloPayDisplayItems(),
        requestPayerName: true,
        requestPayerEmail: false,
      },
      style: { height: '56.13px', borderRadius: '4px' },
    };
  }

  buildOloPayDisplayItems() {
    return walletItems(this.page.basket!, (key) => this.translateService.instant(key));
  }

  // --- What is paid ---

  /** What the wallet pays: all, or what a chosen gift card leaves. */
  isGiftCardCoversPartialAmount(): number {
    // One whose balance isn't known yet pays nothing.
    this.giftCardPayAvailable = this.page.payments.chosen.find(
      (method) => method.isGiftCard() && method.getAmount() > 0,
    );
    return walletAmount(this.page.basket!.total ?? 0, this.giftCardPayAvailable?.getAmount());
  }

  /** The order's record for the payment that the guest has approved. */
  async digitalCheckout(contact: object, user: User | null): Promise<PaymentSubmission> {
    const { id, card, amount } = this.activeDigitalSubmission!;
    const due = this.isGiftCardCoversPartialAmount();
    if (due !== amount) throw new GuestError('The amount of your order has changed. Please check it and pay again.');
    const schemeId = this.page.billingSchemes.find(({ name }) => /apple/i.test(name ?? ''))?.id;
    const payer = { ...contact, usertype: user ? 'user' : 'guest', authtoken: user?.authtoken ?? null };
    if (due === this.page.basket!.total) return paidByWallet(payer, id, card, schemeId);
    const giftCard = (await this.giftCardPayAvailable!.submit(true))!;
    return paidBeside(giftCard, due, payer, id, card, schemeId);
  }

  release(): void {
    this.stopWaiting();
    this.digitalWalletPreInitialized = false;
    void this.walletReadyListener?.then((listener) => listener.remove());
    this.walletReadyListener = null;
    this.digitalWallets?.release();
    this.digitalWallets = null;
  }

  private async requestPayment(): Promise<void> {
    const amount = this.isGiftCardCoversPartialAmount();
    const countryCode = this.page.getStoreCountryCode();
    const currencyCode = this.page.getStoreCurrencyCode();
    let payment: PhoneWalletPayment | undefined;
    try {
      payment = (await OloPay.getDigitalWalletPaymentMethod({ amount, countryCode, currencyCode }))?.paymentMethod;
    } catch (failure) {
      this.loggerService.error('paymentMethodData rejection =====> ', failure);
    }
    this.digitalWalletInProgress = false;
    if (payment) this.pay(payment.id, phoneCard(payment), amount);
  }

  private pay(id: string, card: WalletCard, amount: number): void {
    if (this.page.submitted) return; // another payment was quicker
    this.activeDigitalSubmission = { id, card, amount };
    this.page.payByWallet();
  }

  private stopWaiting(): void {
    this.digitalWalletInProgress = false;
    this.pendingApplePayTap = false;
  }
}
