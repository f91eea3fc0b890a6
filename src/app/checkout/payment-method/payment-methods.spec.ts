import { Component, inject, provideZoneChangeDetection } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, of } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { failureOf } from '../../../testing/failure-of';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { Basket } from '../../core/models/basket/basket';
import { BillingScheme } from '../../core/models/payment/billing-scheme';
import { BillingSchemeAccount } from '../../core/models/payment/billing-scheme-account';
import { GiftCardBalance } from '../../core/models/payment/gift-card-balance';
import { type CardHolder, NewCard } from './new-card';
import { PaymentContainer } from './payment-container';
import { newCardForm } from './payment-forms';
import { PaymentMethodsChange } from './payment-methods-change';
import type { OloPayRef } from './payment-references';
import { Restaurant } from '../../core/models/stores/restaurant';
import { FocusMonitorService } from '../../core/services/page/focus-monitor-service';
import { TemplateService } from '../../core/services/page/template-service';
import { environment } from '../../core/settings/environment';
import { settingsStore } from '../../core/settings/settings-store';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { CustomPaymentMethodComponent } from './custom-payment-method-component';
import type { PaymentMethodBase } from './payment-method-base';

/** Passes the events of the methods on, as the checkout page does. */
@Component({
  imports: [CustomPaymentMethodComponent],
  template: `
    @for (record of records; track record) {
      <app-custom-payment-method
        [paymentContainer]="record"
        [paymentList]="records"
        [type]="record.type"
        [billingScheme]="record.billingScheme"
        [billingSchemeAccount]="record.billingSchemeAccount"
        [isAdded]="record.added"
        [isSelected]="record.selected"
        [selectedSubject]="selected"
        [deletedSubject]="deleted"
        [toggleCreditCardForm]="open"
        (selectedEvent)="selected.next(change($event))"
        (deletedEvent)="remove($event)"
      />
    }
  `,
})
class Page {
  /**
   * A BehaviorSubject replays its latest value, so a component that subscribes late still gets
   * one. The first value names no method and has an empty list.
   */
  readonly selected = new BehaviorSubject(new PaymentMethodsChange());
  readonly deleted = new BehaviorSubject(new PaymentMethodsChange());
  readonly dispatcher = inject(StateDispatcher);
  records: PaymentContainer[] = [];
  open = false;

  change(changed: PaymentMethodBase): PaymentMethodsChange {
    // The instances are read when the event happens. A record whose component has not been made
    // yet gives undefined, which the list's type allows.
    return new PaymentMethodsChange({ changed, list: this.records.map(({ instance }) => instance) });
  }

  /**
   * Announces first and filters afterwards, so the list that goes out still contains the method
   * being removed. The filter assigns a new array, and the component disappears at the next change
   * detection, which is why tests settle after a removal.
   */
  remove(method: PaymentMethodBase): void {
    this.deleted.next(this.change(method));
    this.records = this.records.filter(({ instance }) => instance !== method);
  }
}

const CARD = new BillingScheme({
  id: 11,
  name: 'Credit Card',
  type: 'creditcard',
  supportsfulladdresscollection: false,
});
const GIFT = new BillingScheme({ id: 12, name: 'Gift', type: 'giftcard' });
/**
 * Records come from factories because each one carries the instance of its component. A record
 * shared between tests would bring along the method of an earlier page.
 */
const newCard = () => new PaymentContainer({ type: 'creditcard', billingScheme: CARD });
const savedCard = () =>
  new PaymentContainer({ type: 'creditcard', billingScheme: CARD, billingSchemeAccount: new BillingSchemeAccount() });
const payInStore = () => new PaymentContainer({ type: 'payinstore', billingScheme: new BillingScheme({ id: 13 }) });
const newGiftCard = () => new PaymentContainer({ type: 'giftcard', billingScheme: GIFT, selected: true, added: true });
/**
 * The balance doubles as the account id, so cards in one test need different balances to count as
 * different accounts.
 */
const savedGiftCard = (balance: number) =>
  new PaymentContainer({
    type: 'giftcard',
    billingScheme: GIFT,
    billingSchemeAccount: new BillingSchemeAccount({ accountid: balance, balance: { success: true, balance } }),
  });

/**
 * Only binValidation has an answer from the start. The other calls return undefined until a test
 * gives them a result.
 */
const ordering = {
  binValidation: vi.fn(async () => true),
  giftCardBalance: vi.fn(),
  getOloCheckoutPaymentToken: vi.fn(),
  getTokenizedTransaction: vi.fn(),
};
let fixture: ComponentFixture<Page>;
let query: Record<string, string>;
let dispatched: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  // Storage and settings outlive a test, so both are put back here. Object.assign overwrites the
  // keys it is given and leaves others as they are.
  localStorage.clear();
  Object.assign(settingsStore, environment, { olopay: false, loggerLevels: [], production: false });
  // mockClear forgets the recorded calls but keeps implementations. An answer set with
  // mockResolvedValue or mockReturnValue, without Once, therefore remains for the tests that
  // follow.
  Object.values(ordering).forEach((call) => call.mockClear());
  // The route's factory reads this variable when ActivatedRoute is first injected, so a test that
  // wants a query has to assign it before open().
  query = {};
  // The template service resolves without loading a script, so a vendor exists just where a test
  // has put its global on window.
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideTranslateService(),
      provideZoneChangeDetection(),
      { provide: OloOrderingService, useValue: ordering },
      { provide: FocusMonitorService, useValue: {} },
      { provide: ActivatedRoute, useFactory: () => ({ queryParams: of(query) }) },
      {
        provide: TemplateService,
        useValue: { loadScript: async (script: string) => ({ script, loaded: false, status: '' }) },
      },
    ],
  });
});

afterEach(() => {
  fixture.destroy();
  // The vendors' globals sit on window, outside the test bed. Left there, they would be found by
  // the next test that expects no vendor.
  delete (window as any).Olo;
  delete (window as any).Inline;
});

/**
 * Sets the scene in a fixed order: store and basket first, so the components start with both, then
 * the spy, so that it records what the page dispatches and not this setup. The spy still passes
 * calls on. The instances can be read after settle(), once the components have been rendered.
 */
async function open(records: PaymentContainer[], total = 30, tip = 4, store = {}): Promise<PaymentMethodBase[]> {
  const dispatcher = TestBed.inject(StateDispatcher);
  dispatcher.dispatch('SET_LOCATION', new Restaurant({ id: 1, ...store }));
  dispatcher.dispatch('SET_BASKET', new Basket({ id: 'b', total, tip }));
  dispatched = vi.spyOn(dispatcher, 'dispatch');
  fixture = TestBed.createComponent(Page);
  fixture.componentInstance.records = records;
  await settle();
  return records.map(({ instance }) => instance!);
}

/**
 * Tests change the page's plain fields from outside, which marks nothing for checking, hence
 * markForCheck. The second detectChanges shows what promises changed while the fixture became
 * stable.
 */
async function settle(): Promise<void> {
  fixture.changeDetectorRef.markForCheck();
  fixture.detectChanges();
  await fixture.whenStable();
  fixture.detectChanges();
}

/**
 * Gives amount and tip for each method in the order of the records, not in the order in which the
 * balances are used up.
 */
const shares = (methods: PaymentMethodBase[]) => methods.map((method) => [method.getAmount(), method.getTip()]);

describe('sharing an order between payments', () => {
  // The card with 5 goes first and holds the whole tip of 4. The one with 20 follows, and 30 - 5 -
  // 20 leaves 5 for the credit card. The amounts include the tip, as they add up to the total of
  // 30.
  it('takes the smallest gift card first and leaves the rest to the card', async () => {
    const methods = await open([savedGiftCard(20), savedGiftCard(5), newCard()]);
    methods.forEach((method) => method.select());
    expect(shares(methods)).toEqual([
      [20, 0],
      [5, 4],
      [5, 0],
    ]);
  });

  it('switches the others off while gift cards pay for everything, and on again when one is removed', async () => {
    const [gift, card, cash] = await open([savedGiftCard(50), newCard(), payInStore()]);
    card.select();
    gift.select();
    // The balance of 50 covers the total of 30, so the credit card is deselected and disabled.
    // Paying in the store stays available as a way to replace the gift card.
    expect([card.isSelected, card.disabled, cash.disabled]).toEqual([false, true, false]);
    gift.remove();
    await settle();
    expect(card.disabled).toBe(false);
    card.select();
    // With the gift card gone nothing is deducted, so the card carries the full 30.
    expect(card.getAmount()).toBe(30);
  });

  // Gift card and credit card can stand together, while paying in the store excludes both. The
  // exclusion works in both directions: cash clears the other two, and a gift card clears cash.
  it('lets a choice replace what it does not go with', async () => {
    const [gift, card, cash] = await open([savedGiftCard(20), newCard(), payInStore()]);
    gift.select();
    card.select();
    expect([gift, card, cash].map((method) => method.isSelected)).toEqual([true, true, false]);
    cash.select();
    expect([gift, card, cash].map((method) => method.isSelected)).toEqual([false, false, true]);
    gift.select();
    expect(cash.isSelected).toBe(false);
  });

  // A saved card and an open form for a new one compete for the selection while the basket first
  // vanishes and then returns empty. Methods that kept reselecting each other would not let
  // dispatch return. Nothing is awaited before the check, so both have to be deselected by then.
  it('comes to an end when the next bag follows an order', async () => {
    const methods = await open([savedCard(), newCard()]);
    fixture.componentInstance.open = true;
    await settle();
    methods[0].select();
    for (const basket of [null, new Basket({ id: 'next', total: 0 })])
      TestBed.inject(StateDispatcher).dispatch('SET_BASKET', basket);
    expect(methods.map(({ isSelected }) => isSelected)).toEqual([false, false]);
  });

  // The wallet is not selected here, yet its amount follows the new basket from 30 to 33. The tip
  // of 7 is already within that total and is not added.
  it('keeps Apple Pay at the total of the bag', async () => {
    const [wallet] = await open([new PaymentContainer({ type: 'external' })]);
    TestBed.inject(StateDispatcher).dispatch('SET_BASKET', new Basket({ id: 'b', total: 33, tip: 7 }));
    expect(wallet.getAmount()).toBe(33);
  });

  // Without splitting, the latest choice pays alone. The credit card replaces the gift card and
  // takes 30, not the 10 that a balance of 20 would have left.
  it('takes one payment at a store that splits none', async () => {
    const [gift, card] = await open([savedGiftCard(20), newCard()], 30, 4, { supportssplitpayments: false });
    fixture.componentInstance.open = true;
    await settle();
    gift.select();
    expect([gift.isSelected, card.isSelected]).toEqual([true, false]);
    card.select();
    expect([gift.isSelected, card.isSelected, card.getAmount()]).toEqual([false, true, 30]);
  });
});

describe('a new gift card', () => {
  const fill = (method: PaymentMethodBase, cardNumber: string, pin = '1234') =>
    method.giftCardForm!.patchValue({ cardNumber, pin });

  it('counts from the balance that the service tells, with the number that was asked about', async () => {
    const [gift, card] = await open([newGiftCard(), newCard()]);
    // An empty form makes valid() fail with plain false, whereas submit() fails with an Error.
    await expect(failureOf(gift.valid())).resolves.toBe(false); // nothing typed yet
    await expect(failureOf(gift.submit())).resolves.toBeInstanceOf(Error);

    fill(gift, '6006');
    let answer!: (balance: GiftCardBalance) => void;
    // The request stays open until the test calls answer. Both clicks and the change to 7007 thus
    // fall into the time of one pending check.
    ordering.giftCardBalance.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    const checks = Promise.all([gift.valid(), gift.valid()]); // two clicks
    fill(gift, '7007');
    answer(new GiftCardBalance({ success: true, balance: 12 }));
    await checks;
    card.select();
    expect(ordering.giftCardBalance).toHaveBeenCalledOnce();
    // The card was asked about as 6006, so that number is submitted although the field has said
    // 7007 since. Its balance of 12 is below the total, so it pays 12 including the tip of 4 and
    // leaves 30 - 12 = 18 to the credit card.
    expect(await gift.submit()).toMatchObject({
      billingmethod: 'storedvalue',
      billingschemeid: 12,
      billingfields: [
        { name: 'number', value: '6006' },
        { name: 'pin', value: '1234' },
      ],
      amount: 12,
      tipportion: 4,
    });
    expect(card.getAmount()).toBe(18);
    await settle();
    expect(fixture.nativeElement.textContent).toContain('Gift Card (Ending in 6006)');
  });

  // Three ways to be refused: an empty balance, a number the service rejects, and a call that
  // fails. The null row makes the call throw, and each outcome puts its own single error on the
  // number field.
  it.each([
    [{ success: true, balance: 0 }, 'balance'],
    [{ success: false, balance: 0 }, 'invalid'],
    [null, 'unchecked'],
  ])('is refused after the answer %o', async (balance, error) => {
    const [gift] = await open([newGiftCard()]);
    fill(gift, '6006');
    ordering.giftCardBalance.mockImplementationOnce(async () => {
      if (!balance) throw new Error('offline');
      return new GiftCardBalance(balance);
    });
    await failureOf(gift.valid());
    expect(gift.giftCardForm!.get('cardNumber')!.errors).toEqual({ [error]: true });
    expect(gift.isSubmitted).not.toBe(true);
  });

  // The number 6006 belongs to the first card once its check succeeds, so the second is refused
  // with "exists" before the service is asked again.
  it('is taken once, and has to be finished before the next', async () => {
    const [first, second] = await open([newGiftCard(), newGiftCard()]);
    ordering.giftCardBalance.mockResolvedValue(new GiftCardBalance({ success: true, balance: 5 }));
    fill(first, '6006');
    await first.valid();
    fill(first, '7007'); // changes nothing about the card that was taken
    fill(second, '6006');
    await failureOf(second.valid());
    expect(second.giftCardForm!.get('cardNumber')!.errors).toEqual({ exists: true });
    expect(ordering.giftCardBalance).toHaveBeenCalledOnce();
    second.deselect();
    // While the second card is unfinished, asking with 'giftcard' fails with false and selects
    // that card again, which brings it back to the customer. Asking with 'creditcard' goes
    // through.
    await expect(failureOf(second.valid(true, 'giftcard'))).resolves.toBe(false);
    expect(second.isSelected).toBe(true);
    await expect(second.valid(true, 'creditcard')).resolves.toBe(true);
  });

  it('keeps only digits of what is pasted', async () => {
    const [gift] = await open([newGiftCard()]);
    const [number, pin] = fixture.nativeElement.querySelectorAll('#giftCardForm input');
    // Setting value from code raises no event, so the input event is sent by hand for the form to
    // notice the text.
    const paste = (field: HTMLInputElement, text: string) => {
      field.value = text;
      field.dispatchEvent(new Event('input'));
    };
    paste(number, '6006-1111-2222-0020-9999');
    paste(pin, '1a2b3c4d5');
    // The pasted number has 20 digits and is cut to 19, which drops the last 9. The pin leaves
    // 12345 without its letters and is cut to four digits.
    expect(gift.giftCardForm!.value).toMatchObject({ cardNumber: '6006111122220020999', pin: '1234' });
  });
});

describe('a new card', () => {
  // Card number and security code are not filled in here. In the proxy test their validity comes
  // from the vendor's 'validate' answer.
  const fill = (card: PaymentMethodBase) => card.creditCardForm!.patchValue({ expiration: '09/28', zip: '45402' });

  /** The vendors' scripts: they call back what the test tells them to. */
  function vendor() {
    const listeners: Record<string, ((answer?: unknown) => void)[]> = {};
    // An event without listeners is dropped silently, so tests start the action that waits for an
    // answer before they call tell().
    const tell = (event: string, answer?: unknown) => listeners[event]?.forEach((listener) => listener(answer));
    const script = {
      on: (event: string, listener: () => void) => {
        (listeners[event] ??= []).push(listener);
        // The listener runs in a microtask, after on() has returned, as with a script that reports
        // back later. Called at once, it would run before the caller has finished its setup.
        if (event === 'ready') queueMicrotask(listener);
      },
      initTokenize: vi.fn(),
      initialize: vi.fn(),
      setStyle: vi.fn(),
      setPlaceholder: vi.fn(),
      submit: vi.fn(),
    };
    return { script, tell };
  }

  // The clock stands one hour before the end of December 2026, local time. 12/26 is still good and
  // 11/26 is over. 12/20 shows that the year counts too, since its month alone would pass.
  it('is good until the last day of its month', () => {
    vi.useFakeTimers({ now: new Date('2026-12-31T23:00') });
    const { expiration } = newCardForm({ zipPattern: /./, zipOnly: false, fullAddress: false }).controls;
    const refusals = ['12/26', '11/26', '12/20'].map((date) => {
      expiration.setValue(date);
      return expiration.errors;
    });
    expect(refusals).toEqual([null, { expired: true }, { expired: true }]);
    vi.useRealTimers();
  });

  it('is placed by the checkout frame, which gives the reason of a refusal', async () => {
    const { script, tell } = vendor();
    (window as any).Olo = {
      // A plain function is used because an arrow function cannot be called with new. A
      // constructor that returns an object yields that object, so the component receives the
      // script above.
      CheckoutFrame: function () {
        return script;
      },
    };
    ordering.getOloCheckoutPaymentToken.mockResolvedValueOnce({ accesstoken: 'frame-token', isValid: () => true });
    const [card] = await open([newCard()]);
    card.select();
    fill(card);
    await card.valid();
    const entry = (await card.submit())!;
    // The typed 09/28 is split into month 9 and the four-digit year 2028.
    expect(entry).toMatchObject({ expirymonth: 9, expiryyear: 2028, country: 'US', amount: 30, billingschemeid: 11 });
    // The placing is not awaited yet, because it stays pending until the vendor's 'error' event
    // below settles it. The frame gets the checkout data together with the basket id and the
    // access token.
    const placed = failureOf(card.getCheckoutOverrideFunc({ firstname: 'Dana', billingaccounts: [entry] })!());
    expect(script.submit.mock.calls[0][0]).toMatchObject({ firstname: 'Dana', id: 'b', accessToken: 'frame-token' });
    tell('error', [{ code: 7, description: 'Declined' }, { code: 8 }]);
    // Two errors arrive, and the one with code 7 becomes the result, with its description used for
    // both texts.
    expect(await placed).toEqual({ code: 7, error: 'Declined', validationMessage: 'Declined' });
  });

  it('goes to the PCI proxy when the frame cannot start, and is only taken with its aliases', async () => {
    const { script, tell } = vendor();
    (window as any).Inline = script;
    ordering.getOloCheckoutPaymentToken.mockRejectedValueOnce(new Error('no token'));
    const [card] = await open([newCard()]);
    // The fallback goes on asynchronously after the token was refused, so the test polls until the
    // proxy's fields have been styled with a placeholder.
    await vi.waitFor(() => expect(script.setPlaceholder).toHaveBeenCalledWith('cardNumber', 'Card Number*'));
    expect(card.currentPCI).toBe('PCI_PROXY');
    const events = dispatched.mock.calls.filter(([type]: unknown[]) => type === 'GENERIC_TRACKING_EVENT');
    // The switch to the other vendor is tracked once.
    expect(events).toHaveLength(1);

    card.select();
    fill(card);
    const refused = failureOf(card.valid());
    // The vendor reports per field, and the result lands on the matching form controls: the number
    // stays valid and the security code does not.
    tell('validate', { hasErrors: true, fields: { cardNumber: { valid: true }, cvv: { valid: false } } });
    await refused;
    expect([card.creditCardForm!.get('cardNumber')!.valid, card.creditCardForm!.get('cvv')!.valid]).toEqual([
      true,
      false,
    ]);

    // The answer holds transaction 'other' while the vendor announced 't1'. Without an entry for
    // its own transaction the card must fail and stay unsubmitted, or it would take the aliases of
    // a different card.
    ordering.getTokenizedTransaction.mockResolvedValueOnce([{ transactionId: 'other', aliasCC: 'x' }]);
    const unknown = failureOf(card.valid());
    tell('success', { transactionId: 't1' });
    expect(await unknown).toBeInstanceOf(Error);
    expect(card.isSubmitted).toBe(false);

    ordering.getTokenizedTransaction.mockResolvedValueOnce([{ transactionId: 't2', aliasCC: 'cc', aliasCVV: 'cvv' }]);
    const taken = card.valid();
    tell('success', { transactionId: 't2' });
    await taken;
    // With the matching id 't2' the aliases take the places of card number and security code in
    // the billing entry.
    expect(await card.submit()).toMatchObject({ cardnumber: 'cc', cvv: 'cvv', billingmethod: 'creditcard' });
  });

  // The query asks for the proxy, but no global of it exists, so starting it fails. The busy cover
  // has to be removed on failure as well, or the form would stay blocked.
  it('is never covered for good when no vendor can be reached', async () => {
    query = { pci_payment_override: 'PCI_PROXY' };
    const [card] = await open([newCard()]);
    expect(card.currentPCI).toBe('PCI_PROXY');
    await failureOf(card.ccProxyInitBusy!);
    await settle();
    expect(fixture.nativeElement.querySelector('.is-busy')).toBeNull();
  });

  // Each row hangs at a different step: the first while reading the card elements, the second
  // after readCard has given 't1', while the aliases are being fetched.
  it.each<CardHolder>([
    { product: 'OLO_PAY', elements: { getPaymentMethod: () => new Promise(() => {}) } as unknown as OloPayRef },
    { product: 'PCI_PROXY', readCard: async () => 't1' },
  ])('is given up when $product does not answer', async (holder) => {
    ordering.getTokenizedTransaction.mockReturnValue(new Promise(() => {}));
    const card = TestBed.runInInjectionContext(() => new NewCard());
    // The fake clock has to be running before check() sets its time limit. The async advance also
    // lets promises proceed between timers, which the second row needs to get past readCard.
    // Giving up must happen within 30 seconds.
    vi.useFakeTimers();
    const failure = failureOf(card.check(new FormGroup({}), holder));
    await vi.advanceTimersByTimeAsync(30_000);
    vi.useRealTimers();
    expect(await failure).toMatchObject({ message: 'The card could not be read.' });
  });

  it('follows the section of the page, and asks for the postal code of the store’s country', async () => {
    const [card] = await open([newCard()], 30, 4, { country: 'CA' });
    fixture.componentInstance.open = true;
    await settle();
    expect(card.isSelected).toBe(true);
    const zip: HTMLInputElement = fixture.nativeElement.querySelector('[custom-zip-code]');
    // Each row holds the typed text, the text then shown and whether it is valid. Letters are
    // raised and the space is inserted for a complete Canadian code. A US code is shortened to
    // five digits but stays invalid here.
    for (const [typed, shown, valid] of [
      ['k1a0b1', 'K1A 0B1', true],
      ['K1A', 'K1A', false],
      ['45402-1234', '45402', false],
    ] as const) {
      zip.value = typed;
      zip.dispatchEvent(new Event('input'));
      expect([zip.value, card.creditCardForm!.get('zip')!.valid]).toEqual([shown, valid]);
    }
    fixture.componentInstance.open = false;
    await settle();
    expect(card.isSelected).toBe(false);
  });
});
