/*
 * Runs the preloading strategy on a fake clock, with every download replaced by one that notes its
 * name and then fails. `open` navigates and hands over one route; the tests move the clock and
 * read from `fetched` what has been asked for by then.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { of } from 'rxjs';
import { type Download, downloads } from './downloads/downloads';
import { IdlePreloadingStrategy } from './idle-preloading-strategy';

describe('IdlePreloadingStrategy', () => {
  const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
  let fetched: string[];

  async function open(address: string): Promise<void> {
    const strategy = TestBed.inject(IdlePreloadingStrategy);
    void TestBed.inject(Router).navigateByUrl(address);
    await pass(0);
    strategy.preload({}, () => of(fetched.push('route'))).subscribe();
  }

  beforeEach(() => {
    vi.useFakeTimers();
    // Each turn of the strategy's loop starts 10 ms after the last one ended, so nothing is
    // fetched yet when `open` returns.
    vi.stubGlobal('requestIdleCallback', (work: () => void) => setTimeout(work, 10));
    TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
    fetched = [];
    for (const name of Object.keys(downloads) as Download[]) {
      vi.spyOn(downloads, name).mockImplementation(() => {
        fetched.push(name);
        return Promise.reject<never>(new Error('offline')); // which stops no other
      });
    }
  });

  afterEach(() => {
    document.body.removeAttribute('aria-busy');
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });

  it.each([
    ['/menu', 'product'],
    ['/location/linden-grove/menu/burgers?from=a/b', 'product'],
    ['/location/linden-grove/menu/burgers/classic-burger', 'bag'],
    ['/order/my-bag', 'checkout'],
  ])('at %s fetches the %s first, and all the rest later', async (address, next) => {
    await open(address);
    // Still within the 4000 ms kept for the first screen, when only the next steps may be fetched.
    // At 5000 ms the rest has followed, and the route too, since its turn comes once no download
    // is missing.
    await pass(3000);
    expect(fetched).toContain(next);
    expect(fetched).not.toContain('account');
    await pass(2000);
    // Sorted on both sides, as only completeness counts here; a download fetched twice would fail
    // too.
    expect([...fetched].sort()).toEqual([...Object.keys(downloads), 'route'].sort());
  });

  it('leaves a tap alone', async () => {
    await open('/menu');
    document.dispatchEvent(new Event('pointerdown'));
    // A tap holds everything back for 300 ms: at 250 ms nothing may have begun, at 500 ms the loop
    // has looked again.
    await pass(250);
    expect(fetched).toEqual([]);
    await pass(250);
    expect(fetched).toContain('product');
  });

  it('waits for a busy page, but no route waits longer than 10 s', async () => {
    document.body.setAttribute('aria-busy', 'true');
    await open('/menu');
    await pass(9999);
    expect(fetched).toEqual([]);
    await pass(1);
    expect(fetched).toContain('route');
  });

  it('loads a route after 5 s where the browser does not tell when it is idle', async () => {
    // The strategy looks for this function at each use. Without it the route isn't queued, and
    // only its own 5000 ms timer starts it.
    Reflect.deleteProperty(window, 'requestIdleCallback');
    await open('/menu');
    await pass(4999);
    expect(fetched).toContain('product');
    expect(fetched).not.toContain('route');
    await pass(1);
    expect(fetched).toContain('route');
  });
});
