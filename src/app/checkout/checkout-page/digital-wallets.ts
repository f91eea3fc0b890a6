import { NgZone, inject } from '@angular/core';
import type { PluginListenerHandle } from '@capacitor/core';
import { TranslateService } from '@ngx-translate/core';
import type { WalletOptions, WalletOutcome, WebWallet } from '../../core/contracts/olo-pay-adapter';
import type { Basket } from '../../core/models/basket/basket';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import { GuestError } from '../../core/util/failures';
import { PATIENCE, inTime } from '../../core/util/in-time';
import { LoggerService } from '../../core/util/logger-service';
import { type Share, splitPayment, splitsPayments } from '../payment-method/payment-split';
import { applePayWindow } from '../wallets/apple-pay-session';
import { inCents } from './amounts';
import { OloPay, type PhoneWalletPayment, hasPhoneWallet } from './olo-pay-plugin';
import type { PaymentList } from './payment-list';
import { type WalletCard, paidBeside, paidByWallet, phoneCard, walletItems, webCard } from './wallet-order';

/** What the wallets need of the checkout page. */
export interface WalletPage {
  readonly basket: Basket | null;
  readonly billingSchemes: BillingScheme[];
  readonly payments: PaymentList;
  readonly screen: HTMLElement;
  readonly selectedLocation: Restaurant | null;
  readonly submitted: boolean;
  platformSupportsApplePay(): boolean;
  getStoreCountryCode(): string;
  getStoreCurrencyCode(): string;
  /** Places the order with the payment that the guest has just approved; resolves when the attempt is over. */
  payByWallet(): Promise<void>;
  /** The wallet didn't open. */
  walletFailed(message: string): void;
}

/** A payment from a wallet, with the amount that the guest has seen and approved. */
interface WalletSubmission {
  id: string;
  card: WalletCard;
  amount: number;
}

/** Milliseconds that a tap waits for the phone's plugin to become ready. */
const PLUGIN_PATIENCE = 5000;

/**
 * The phone's wallet, or the browser's, beside the other payment methods. It pays what the chosen gift cards leave;
 * at a store that splits no payments it pays all, and takes their place as a card does.
 */
export class DigitalWallets {
  private readonly appStateActions = inject(AppStateActions);
  private readonly translateService = inject(TranslateService);
  private readonly zone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('CustomCheckoutComponent');

  /** A payment is being prepared: no other may begin. */
  digitalWalletInProgress = false;
  /** The payment that the running attempt sends. */
  activeDigitalSubmission: WalletSubmission | null = null;

  private digitalWalletPreInitialized = false;
  /** The guest was quicker than the plugin. */
  private pendingApplePayTap = false;
  private patience?: ReturnType<typeof setTimeout>;
  private walletReadyListener: Promise<PluginListenerHandle> | null = null;
  private digitalWallets: WebWallet | null = null;
  /** The browser's wallet, while its sheet waits to hear how the order went. */
  private openSheet: WebWallet | null = null;
  /** What the browser's wallet was last told to ask for. */
  private amountShown = 0;
  private basketShown: Basket | null = null;

  constructor(
    private readonly page: WalletPage,
    private readonly plugin = OloPay,
  ) {}

  /** Whether there is a button: the store takes a wallet, this build can open one, and something is left to pay. */
  get isOffered(): boolean {
    const { basket, billingSchemes } = this.page;
    const canOpen = settingsStore.isMobileApp ? this.page.platformSupportsApplePay() : !!settingsStore.oloPayAdapter;
    return canOpen && !!basket && billingSchemes.some(isWallet) && this.isGiftCardCoversPartialAmount() > 0;
  }

  /** Gets a wallet ready, if the store takes one. */
  async offer(schemes: BillingScheme[]): Promise<void> {
    if (!schemes.some(isWallet)) return;
    if (!settingsStore.isMobileApp) await this.showDigitalWalletsWeb();
    else if (hasPhoneWallet()) await this.ensureDigitalWalletPreInitialize();
  }

  // --- On the phone ---

  async ensureDigitalWalletPreInitialize(): Promise<void> {
    if (this.digitalWalletPreInitialized) return;
    this.digitalWalletPreInitialized = true;
    this.walletReadyListener = this.plugin.addListener('digitalWalletReadyEvent', () =>
      this.zone.run(() => void this.finishTap()),
    );
    await this.walletReadyListener;
    const configuration = {
      productionEnvironment: !!settingsStore.production,
      applePayMerchantId: settingsStore.merchantIdentifier,
      applePayCompanyLabel: settingsStore.vendorName,
    };
    this.plugin.initialize(configuration).catch((failure: unknown) => {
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
    // Before the question: the plugin may become ready while it answers.
    this.pendingApplePayTap = true;
    this.patience = setTimeout(() => {
      this.stopWaiting();
      this.page.walletFailed(this.translateService.instant('Error.wallet.not_ready'));
    }, PLUGIN_PATIENCE);
    try {
      await this.ensureDigitalWalletPreInitialize();
      if (!(await this.plugin.isInitialized()).isInitialized) return;
    } catch (failure) {
      this.loggerService.error('error:', failure);
      return this.stopWaiting();
    }
    await this.finishTap();
  }

  // --- In the browser ---

  async showDigitalWalletsWeb(): Promise<void> {
    const adapter = await settingsStore.oloPayAdapter?.();
    if (!adapter) return;
    this.digitalWallets?.release();
    const wallet = adapter.wallet(settingsStore.production ? 'production' : 'development');
    this.digitalWallets = wallet;
    wallet.initialize(this.buildDigitalWalletOptions());
    wallet.mountButton(this.page.screen, (payment) =>
      this.zone.run(async () => {
        if (this.openSheet) return; // the same sheet again
        this.openSheet = wallet;
        await this.pay(payment.id, webCard(payment), this.amountShown);
        this.closeSheet('fail'); // unless the order has closed it
      }),
    );
  }

  /** Tells the guest, in the browser's sheet, whether they have paid. */
  closeSheet(outcome: WalletOutcome): void {
    this.openSheet?.completePaymentEvent(outcome);
    this.openSheet = null;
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

  /** What the wallet pays: all, or what the chosen gift cards leave. */
  isGiftCardCoversPartialAmount(): number {
    return this.shareOf(this.page.basket!).amount;
  }

  /**
   * The order's record for the payment that the guest has approved. A wallet that pays all names no amount and is charged
   * whatever the bag holds by then, so the bag is read afresh: another window may have changed it.
   */
  async digitalCheckout(contact: object, user: User | null): Promise<PaymentSubmission> {
    const { id, card, amount } = this.activeDigitalSubmission!;
    const unread = new GuestError(this.translateService.instant('Error.wallet.amount_unknown'));
    const basket = (await inTime(this.appStateActions.getBasket(true), PATIENCE, unread))?.payload;
    if (!basket) throw unread;
    const rest = this.shareOf(basket);
    if (!rest.amount || rest.amount !== amount)
      throw new GuestError(this.translateService.instant('Error.wallet.amount_changed'));
    const schemeId = this.page.billingSchemes.find(({ name }) => /apple/i.test(name ?? ''))?.id;
    const payer = { ...contact, usertype: user ? 'user' : 'guest', authtoken: user?.authtoken ?? null };
    const entries = await Promise.all(this.page.payments.giftCards.map((giftCard) => giftCard.submit(true)));
    const giftCards = entries.filter((entry) => entry !== null);
    return giftCards.length
      ? paidBeside(giftCards, rest, payer, id, card, schemeId)
      : paidByWallet(payer, id, card, schemeId);
  }

  release(): void {
    this.stopWaiting();
    this.closeSheet('fail');
    this.digitalWalletPreInitialized = false;
    void this.walletReadyListener?.then((listener) => listener.remove());
    this.walletReadyListener = null;
    this.digitalWallets?.release();
    this.digitalWallets = null;
  }

  private shareOf(basket: Basket): Share {
    const balances = this.page.payments.giftCards.map(({ chosenBalance }) => chosenBalance!);
    const { rest, covered } = splitPayment(basket, balances);
    return covered || splitsPayments(this.page.selectedLocation) ? rest : splitPayment(basket, []).rest;
  }

  /** The plugin is ready: a tap that waits for it opens the sheet. */
  private async finishTap(): Promise<void> {
    if (!this.pendingApplePayTap) return;
    this.pendingApplePayTap = false;
    clearTimeout(this.patience);
    const amount = this.isGiftCardCoversPartialAmount();
    const countryCode = this.page.getStoreCountryCode();
    const currencyCode = this.page.getStoreCurrencyCode();
    let payment: PhoneWalletPayment | undefined;
    try {
      payment = (await this.plugin.getDigitalWalletPaymentMethod({ amount, countryCode, currencyCode }))?.paymentMethod;
    } catch (failure) {
      this.loggerService.error('paymentMethodData rejection =====> ', failure);
    }
    this.digitalWalletInProgress = false;
    if (payment) await this.pay(payment.id, phoneCard(payment), amount);
  }

  private async pay(id: string, card: WalletCard, amount: number): Promise<void> {
    if (this.page.submitted) return; // another payment was quicker
    if (!splitsPayments(this.page.selectedLocation)) this.page.payments.giftCards.forEach((one) => one.deselect());
    this.activeDigitalSubmission = { id, card, amount };
    await this.page.payByWallet();
  }

  private stopWaiting(): void {
    clearTimeout(this.patience);
    this.digitalWalletInProgress = false;
    this.pendingApplePayTap = false;
  }
}

function isWallet({ name }: BillingScheme): boolean {
  return /apple|google/i.test(name ?? '');
}
