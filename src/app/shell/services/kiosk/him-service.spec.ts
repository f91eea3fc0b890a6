/*
 * The kiosk's printing is tested here against FakeHub, which takes the place of WebSocket, and a
 * stubbed fetch that answers the plain requests. HimService opens its own connections, so the fake
 * records requests, prints and open sockets in static fields that the tests read. Failures are
 * collected from console.error, because the service logs them and doesn't throw. The last test
 * stands apart and checks the text of the receipt.
 */
import { TestBed } from '@angular/core/testing';
import { Basket } from '../../../core/models/basket/basket';
import { settingsStore } from '../../../core/settings/settings-store';
import { HimService } from './him-service';
import { receiptHtml } from './receipt';

/** Speaks the hub's side of the protocol, and answers calls in the reverse order. */
class FakeHub extends EventTarget {
  static requests: string[] = [];
  static printed: unknown[] = [];
  /**
   * Not reset between tests, so each connection has to be closed by the end of its own.
   */
  static open = 0;
  /** From which message on the hub says nothing. */
  static silentAt = Infinity;
  private said = 0;

  constructor(address: string) {
    super();
    FakeHub.requests.push(new URL(address).pathname);
    FakeHub.open++;
    // The token holds characters with a meaning of their own in a query. Sent unencoded, its plus
    // would be read as a space, and the hub would close the connection.
    const isKnown = new URL(address).searchParams.get('connectionToken') === 'a+b/c=';
    // Waits for a timer so that the caller can attach its listeners to the new socket first.
    setTimeout(() => (isKnown ? this.say({ C: 'd-1', S: 1, M: [] }) : this.close()));
  }

  send(text: string): void {
    const { H: hub, M: method, A: parameters, I: number } = JSON.parse(text);
    FakeHub.printed.push([hub, method, ...parameters]);
    const answer = parameters[0] === 'Posiflex9000' ? { E: 'no such printer' } : { R: 'done' };
    // Higher numbers wait less: 1 answers after 9 ms and 2 after 8. Callers must therefore match
    // answers by I, not by order of arrival.
    setTimeout(() => this.say({ I: String(number), ...answer }), 10 - number);
    // An empty message comes ahead of any answer, and the connection has to pass over it.
    this.say({});
  }

  close(): void {
    FakeHub.open--;
    this.dispatchEvent(new Event('close'));
  }

  private say(message: object): void {
    if (this.said++ >= FakeHub.silentAt) return;
    this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(message) }));
  }
}

describe('the printers of the kiosk', () => {
  const errors: unknown[] = [];

  beforeEach(() => {
    FakeHub.requests = [];
    FakeHub.printed = [];
    FakeHub.silentAt = Infinity;
    errors.length = 0;
    Object.assign(settingsStore, { isKiosk: true, supportsHIM: true, loggerLevels: ['error'] });
    // Keeps the last argument of each call, which is where the service puts the failure.
    vi.spyOn(console, 'error').mockImplementation((...values) => void errors.push(values.at(-1)));
    vi.stubGlobal('WebSocket', FakeHub);
    vi.stubGlobal('fetch', async (address: string) => {
      FakeHub.requests.push(new URL(address).pathname);
      // One body serves both requests: the token is for negotiate, the response for start.
      return Response.json({ ConnectionToken: 'a+b/c=', Response: 'started' });
    });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    Object.assign(settingsStore, { isKiosk: false, supportsHIM: false });
  });

  it('get a receipt over a connection of its own, which ends with the answer', async () => {
    await TestBed.inject(HimService).executePrint('<h2>Receipt</h2>');
    expect(FakeHub.requests).toEqual(['/signalr/negotiate', '/signalr/connect', '/signalr/start']);
    expect(FakeHub.printed).toEqual([['kioskhardwarehub', 'PrintHtml', 'Posiflex7600', '<h2>Receipt</h2>']]);
    expect(FakeHub.open).toBe(0);
  });

  // Of three prints, the one for the unknown printer fails and is logged while the others go
  // through. An unreachable hub adds a second error, and executePrint still resolves.
  it('fail alone, and without the caller', async () => {
    await TestBed.inject(HimService).testConnect();
    expect(FakeHub.printed).toHaveLength(3);
    expect(errors).toEqual([new Error('no such printer')]);

    vi.stubGlobal('fetch', () => Promise.reject(new Error('no hub')));
    await TestBed.inject(HimService).executePrint('');
    expect(errors).toHaveLength(2);
  });

  // With 0 the connection never gets its opening message; with 1 it opens, but the print stays
  // unanswered. Both must end at the same 10-second limit.
  it.each([0, 1])('are given up when the hub falls silent after %i messages', async (silentAt) => {
    FakeHub.silentAt = silentAt;
    // Must precede the print, so that its time limit runs on the fake clock.
    vi.useFakeTimers();
    const himService = TestBed.inject(HimService);
    void himService.executePrint('');
    await vi.waitFor(() => expect(FakeHub.open).toBe(1));
    await vi.advanceTimersByTimeAsync(10_000);
    await himService.whenIdle();
    expect([FakeHub.open, errors]).toEqual([0, [new Error('the hub did not answer in time')]]);
  });

  it('stay silent elsewhere', async () => {
    settingsStore.supportsHIM = false;
    await TestBed.inject(HimService).executePrint('');
    expect(FakeHub.requests).toEqual([]);
  });
});

it('prints names as they read, and sums that add up', () => {
  const products = [
    { id: 1, name: '<b>x</b> & y', totalcost: 10.5 },
    { id: 2, name: 'Taco', totalcost: 3 },
  ];
  const sums = { subtotal: 13.5, salestax: 1, total: 14.5 };
  const page = document.createElement('div');
  // Reading textContent shows whether names were escaped: a real b element would lose its tags
  // here.
  const print = (basket: object) => {
    page.innerHTML = receiptHtml(new Basket(basket)) ?? '';
    return page.textContent;
  };
  expect(print({ products, ...sums })).toBe(
    'This is the receipt<b>x</b> & y: 10.50Taco: 3.00SubTotal: 13.50Tax: 1.00Total: 14.50',
  );
  // The sum works out as 13.50 - 5.00 + 0.10 + 1.00 + 2.00 = 11.60.
  const extras = { tip: 2, discount: 5, fees: [{ description: 'Bag', amount: 0.1 }], total: 11.6 };
  expect(print({ products, ...sums, ...extras })).toContain(
    'SubTotal: 13.50Discount: -5.00Bag: 0.10Tax: 1.00Tip: 2.00Total: 11.60',
  );
  expect(print({ products: [], ...sums })).toBe('');
});
