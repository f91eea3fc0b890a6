/*
 * Runs `checkout` of the Apple Pay service through both of its sheets: a mocked plugin for the
 * phone app and a fake session class for the browser. In each case the test plays the guest, who
 * approves or closes the sheet, and `place` plays the order that succeeds or is refused. The
 * checks cover what the sheet shows, what the caller gets back and what the sheet is told at the
 * end.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { failureOf } from '../../../testing/failure-of';
import { Basket } from '../../core/models/basket/basket';
import { settingsStore } from '../../core/settings/settings-store';
import { NativeApplePay } from './apple-pay-plugin';
import { ApplePayModule } from './apple-pay-module';
import { ApplePayService } from './apple-pay-service';
import { applePayWindow } from './apple-pay-session';

const basket = new Basket({
  subtotal: 20,
  salestax: 1.6,
  tip: 3,
  fees: [{ description: 'Service', amount: 1 }],
  deliverymode: 'dispatch',
});
/**
 * Agrees with the bag above: 20 + 1.6 tax + 1 fee + 3 tip = 25.6, the amount expected on the
 * sheet's last line.
 */
const method = { getAmount: () => 25.6 };
const plugin = { makePaymentRequest: vi.fn(), completeLastTransaction: vi.fn() };

/**
 * `isMobileApp` picks the sheet: true for the plugin, false for the browser's session. The
 * settings are shared by all tests, so each call writes them anew.
 */
function open(isMobileApp: boolean): ApplePayService {
  Object.assign(settingsStore, { isMobileApp, production: true, loggerLevels: [] });
  TestBed.configureTestingModule({
    imports: [ApplePayModule],
    providers: [
      provideHttpClient(),
      ApplePayModule.forRoot(['visa'], "Tarvo's", ['3ds']).providers!,
      { provide: Platform, useValue: { is: (name: string) => name === 'ios' } },
      { provide: NativeApplePay, useValue: () => plugin },
    ],
  });
  return TestBed.inject(ApplePayService);
}

// The window and the plugin's mocks outlive a test, and the checks on `mock.calls` expect exactly
// one call. `makePaymentRequest` keeps its answer here; the test of the refused order sets none of
// its own.
afterEach(() => {
  delete applePayWindow().ApplePaySession;
  plugin.completeLastTransaction.mockReset();
});

describe('the sheet of the phone', () => {
  it('shows the bag, and a placed order stays placed when the sheet cannot be told', async () => {
    plugin.makePaymentRequest.mockResolvedValue({ billingNameFirst: 'Dana', billingPostalCode: '45402' });
    // This fails only once the order is placed. If `checkout` passed the failure on, the await
    // below would throw.
    plugin.completeLastTransaction.mockRejectedValue(new Error('the sheet is gone'));
    const place = vi.fn(async () => 'order');
    await open(true).checkout(basket, method, place);
    expect(place).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ firstname: 'Dana', zip: '45402' }));
    expect(plugin.makePaymentRequest.mock.calls[0][0]).toMatchObject({
      currencyCode: 'USD',
      countryCode: 'US',
      items: [
        { label: 'subtotal', amount: 20 },
        { label: 'Tax', amount: 1.6 },
        { label: 'Service', amount: 1 },
        { label: 'Tip', amount: 3 },
        { label: "Tarvo's", amount: 25.6 },
      ],
    });
    // A single entry also proves that the failed call isn't followed by one with the status
    // `failure`.
    expect(plugin.completeLastTransaction.mock.calls).toEqual([[{ status: 'success' }]]);
  });

  it('hears of a refused order', async () => {
    const refusal = new Error('declined');
    const failure = failureOf(open(true).checkout(basket, method, () => Promise.reject(refusal)));
    expect(await failure).toBe(refusal);
    expect(plugin.completeLastTransaction.mock.calls).toEqual([[{ status: 'failure' }]]);
  });
});

describe('the sheet of the browser', () => {
  const completePayment = vi.fn();
  const opened: any[] = [];

  /** A browser with versions 3 and later. */
  function browser(): void {
    class Session {
      static readonly STATUS_SUCCESS = 0;
      static readonly STATUS_FAILURE = 1;
      static canMakePayments = () => true;
      static supportsVersion = (version: number) => version >= 3;
      completePayment = completePayment;
      begin = vi.fn();
      constructor(
        readonly version: number,
        readonly request: unknown,
      ) {
        // Keeps each session, so that a test can call the handlers that the service has set on it.
        opened.push(this);
      }
    }
    applePayWindow().ApplePaySession = Session as any;
  }

  it('gives the approved payment to the checkout and tells how the order went', async () => {
    browser();
    const placed = open(false).checkout(basket, method, async () => 'order');
    // Read without an await before it: the session must be opened in the same turn as the call,
    // since browsers tie the sheet to the guest's tap. The `3ds` given to `forRoot` arrives as
    // `supports3DS`.
    expect(opened.at(-1)).toMatchObject({ version: 3, request: { merchantCapabilities: ['supports3DS'] } });
    opened.at(-1).onpaymentauthorized({ payment: { token: {} } });
    expect(await placed).toBe('order');
    expect(completePayment).toHaveBeenCalledWith(0);
  });

  it('ends when the guest closes it, and without Apple Pay does not begin', async () => {
    browser();
    const service = open(false);
    const closed = failureOf(service.checkout(basket, method, vi.fn()));
    opened.at(-1).oncancel({ type: 'cancel' });
    expect(await closed).toEqual({ type: 'cancel' });
    // The service was made while the class was there, so this passes only if `checkout` looks for
    // it anew each time.
    delete applePayWindow().ApplePaySession;
    expect(await failureOf(service.checkout(basket, method, vi.fn()))).toBeInstanceOf(Error);
  });
});
