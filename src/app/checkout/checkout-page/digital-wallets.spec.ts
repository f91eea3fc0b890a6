/*
 * Plays taps on the phone's wallet against a hand-made page, plugin and basket state, so no real
 * sheet or server is needed. A tap goes through showDigitalWalletsApp to the plugin's sheet, then
 * to payByWallet, which leaves the promise of digitalCheckout in `attempts`. The tests check what
 * the sheet was asked for and how that promise ends.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { failureOf } from '../../../testing/failure-of';
import { Basket } from '../../core/models/basket/basket';
import { BillingScheme } from '../../core/models/payment/billing-scheme';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import type { PaymentSubmission } from '../../core/state/actions/basket/checkout-operations';
import { DigitalWallets, type WalletPage } from './digital-wallets';
import type { OloPayPlugin } from './olo-pay-plugin';

/** The phone's wallet for a bag of $30 with a tip of $6; `server` is how the bag stands there. */
function openWallet({ isInitialized = true, balances = [] as number[] } = {}) {
  const basket = new Basket({ total: 30, tip: 6 });
  const server: { payload?: Basket } = { payload: basket };
  const attempts: Promise<PaymentSubmission>[] = [];
  const plugin = {
    // Does nothing until addListener swaps in the wallet's own listener; calling it then plays the
    // plugin's ready event.
    becomeReady: () => {},
    initialize: async () => {},
    isInitialized: async () => ({ isInitialized }),
    addListener: async (_event: string, listener: () => void) => void (plugin.becomeReady = listener),
    getDigitalWalletPaymentMethod: vi.fn(async () => ({ paymentMethod: { id: 'pm_wallet', last4: '1111' } })),
  };
  const giftCards = balances.map((amount) => ({ chosenBalance: amount, submit: async () => ({ amount }) }));
  const page = {
    basket,
    billingSchemes: [new BillingScheme({ id: 14, name: 'Apple Pay' })],
    payments: { giftCards },
    getStoreCountryCode: () => 'US',
    getStoreCurrencyCode: () => 'USD',
    // Kept, not awaited: otherwise the tap would last until the attempt ends, and under a fake
    // clock it would hang. `wallets` is assigned further down, before a tap can run this.
    payByWallet: async () => void attempts.push(wallets.digitalCheckout({ firstname: 'Ida' }, null)),
    walletFailed: vi.fn(),
  };
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: AppStateActions, useValue: { getBasket: async () => server } }],
  });
  const wallets: DigitalWallets = TestBed.runInInjectionContext(
    () => new DigitalWallets(page as unknown as WalletPage, plugin as unknown as OloPayPlugin),
  );
  return { wallets, page, server, attempts, plugin, sheet: plugin.getDigitalWalletPaymentMethod };
}

afterEach(() => vi.useRealTimers());

it('asks for what all chosen gift cards leave, and sends each of them', async () => {
  const { wallets, attempts, sheet } = openWallet({ balances: [3, 2] });
  // The first tap sets digitalWalletInProgress before its first await, so the second returns at
  // once and one sheet opens.
  await Promise.all([wallets.showDigitalWalletsApp(), wallets.showDigitalWalletsApp()]);
  expect(sheet.mock.calls).toEqual([[{ amount: 25, countryCode: 'US', currencyCode: 'USD' }]]);
  // The cards' 3 + 2 leave 25 of 30. They count towards the tip of 6 first, so 1 of it falls to
  // the wallet.
  expect(await attempts[0]).toMatchObject({
    token: 'pm_wallet',
    billingaccounts: [{ amount: 3 }, { amount: 2 }, { billingmethod: 'digitalwallet', amount: 25, tipportion: 1 }],
  });
});

it.each([
  ['has grown', new Basket({ total: 37 }), 'Error.wallet.amount_changed'],
  ['cannot be read', undefined, 'Error.wallet.amount_unknown'],
])('sends nothing when the bag %s', async (_what, payload, message) => {
  const { wallets, server, attempts } = openWallet();
  // The sheet still asks for the page's 30; only the fresh read in digitalCheckout meets this
  // payload.
  server.payload = payload;
  await wallets.showDigitalWalletsApp();
  expect(await failureOf(attempts[0])).toMatchObject({ message });
});

it('gives up a bag that is not answered for', async () => {
  const { wallets, attempts } = openWallet();
  vi.spyOn(TestBed.inject(AppStateActions), 'getBasket').mockReturnValue(new Promise(() => {}));
  vi.useFakeTimers();
  await wallets.showDigitalWalletsApp();
  // Takes hold of the promise before the clock moves, so its rejection finds a handler.
  const failure = failureOf(attempts[0]);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await failure).toMatchObject({ message: 'Error.wallet.amount_unknown' });
});

it('lets a tap wait for the plugin, but not for good', async () => {
  vi.useFakeTimers();
  const { wallets, page, attempts, plugin, sheet } = openWallet({ isInitialized: false });
  await wallets.showDigitalWalletsApp();
  expect(wallets.digitalWalletInProgress).toBe(true);
  await vi.advanceTimersByTimeAsync(5000);
  plugin.becomeReady(); // too late: the guest may be paying by card by now
  // The timeout cleared pendingApplePayTap, so the late event opens no sheet.
  expect([wallets.digitalWalletInProgress, sheet.mock.calls]).toEqual([false, []]);

  await wallets.showDigitalWalletsApp();
  plugin.becomeReady();
  // Lets the unawaited finishTap run, and passes the second tap's deadline: its timer must be
  // cleared, or walletFailed would be called twice.
  await vi.advanceTimersByTimeAsync(5000);
  expect(await attempts[0]).toMatchObject({ billingmethod: 'digitalwallet', billingschemeid: 14, token: 'pm_wallet' });
  expect(page.walletFailed).toHaveBeenCalledOnce();
});
