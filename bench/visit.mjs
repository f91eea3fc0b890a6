// A first visit on a middling phone: 390 px, CPU slowed, 10 Mbit/s, 40 ms, empty cache.
import { setTimeout as sleep } from 'node:timers/promises';

const NETWORK = { offline: false, latency: 40, downloadThroughput: 10e6 / 8, uploadThroughput: 10e6 / 8 };
/** Milliseconds between the last request and the guest's next tap. */
const QUIET = 500;
const PATIENCE = 60_000;

/** Runs in the page. After `lookFor`, `shownAt` promises the moment when the guest sees something; the date is the sandbox's. */
function prepare({ first, ahead, promotions }) {
  if (window !== top) return;
  if (!promotions) sessionStorage.setItem('WasModalOpen', 'true');
  const { now } = Date;
  Date.now = () => now() + ahead;
  window.Date = new Proxy(Date, {
    construct: (date, values, kind) => Reflect.construct(date, values.length ? values : [Date.now()], kind),
  });
  addEventListener('pointerdown', (event) => (window.tappedAt = event.timeStamp), true);

  const longTasks = [];
  const observer = new PerformanceObserver((list) => longTasks.push(...list.getEntries()));
  observer.observe({ type: 'longtask' });
  window.longestSince = (moment) => {
    longTasks.push(...observer.takeRecords());
    return Math.max(0, ...longTasks.map(({ startTime, duration }) => (startTime < moment ? 0 : duration)));
  };

  const [nextFrame, later, NativePromise] = [requestAnimationFrame, setTimeout, Promise]; // as they are before zone.js
  window.lookFor = ({ selector, text = '' }) => {
    let show;
    window.shownAt = new NativePromise((done) => (show = done));
    const shows = (element) =>
      new RegExp(text).test(element.textContent) &&
      element.getBoundingClientRect().height > 0 &&
      element.checkVisibility({ checkOpacity: true, checkVisibilityCSS: true });
    const look = () => {
      if (![...document.querySelectorAll(selector)].some(shows)) nextFrame(look);
      else later(() => show(performance.now())); // after this frame is painted
    };
    nextFrame(look);
  };
  window.lookFor(first);
}

/** All times are milliseconds since the visit began. What a guest waits for is `{ selector, text }`, the text a pattern. */
export class Visit {
  #requests = new Map();
  #lastTraffic = 0;
  #began;
  #devtools;

  static async begin(browser, slowdown) {
    const visit = new Visit();
    const phone = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true };
    visit.page = await (await browser.newContext(phone)).newPage();
    visit.page.setDefaultTimeout(PATIENCE);
    await visit.#listen(slowdown);
    return visit;
  }

  async #listen(slowdown) {
    const devtools = (this.#devtools = await this.page.context().newCDPSession(this.page));
    const time = (seconds) => (seconds - (this.#began ??= seconds)) * 1000;
    devtools.on('Network.requestWillBeSent', ({ requestId, request: { url, method }, type, timestamp }) => {
      if (url.startsWith('http')) this.#requests.set(requestId, { url, method, type, began: time(timestamp) });
    });
    for (const end of ['Network.loadingFinished', 'Network.loadingFailed']) {
      devtools.on(end, ({ requestId, encodedDataLength = 0, timestamp }) => {
        Object.assign(this.#requests.get(requestId) ?? {}, { size: encodedDataLength, ended: time(timestamp) });
        this.#lastTraffic = Date.now();
      });
    }
    await devtools.send('Network.enable');
    await devtools.send('Network.emulateNetworkConditions', NETWORK);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  }

  get requests() {
    return [...this.#requests.values()];
  }

  async open({ address, ahead }, path, first, { promotions = false } = {}) {
    await this.page.addInitScript(prepare, { first, ahead, promotions });
    await this.page.goto(address + path, { waitUntil: 'commit' });
    return this.#shown(0);
  }

  /** Taps once the network has gone quiet. */
  async tap(target, awaited) {
    await target.scrollIntoViewIfNeeded();
    await this.quiet();
    const { x, y, width, height } = await target.boundingBox();
    await this.page.evaluate((what) => window.lookFor(what), awaited);
    const busy = await this.#busy();
    await this.page.touchscreen.tap(x + width / 2, y + height / 2);
    return this.#shown(busy);
  }

  /** A blocked page sends no request, so the quiet begins no sooner than the page answers. */
  async quiet() {
    let before;
    do {
      before = this.#lastTraffic;
      await this.page.evaluate(() => 0);
      await sleep(QUIET);
    } while (this.#lastTraffic !== before || this.requests.some(({ ended }) => ended === undefined));
  }

  end() {
    return this.page.context().close();
  }

  /**
   * When the step began and ended, how long it `took`, for how much of that the page's thread was `busy`, and the `longest`
   * time for which it took no tap.
   */
  async #shown(busyBefore) {
    const ended = await Promise.race([this.page.evaluate(() => window.shownAt), sleep(PATIENCE, 0, { ref: false })]);
    if (!ended) throw new Error(`What the guest waits for does not show at ${this.page.url()}`);
    const busy = (await this.#busy()) - busyBefore;
    const began = await this.page.evaluate(() => window.tappedAt ?? 0);
    const longest = await this.page.evaluate((moment) => window.longestSince(moment), began);
    return { began, ended, took: ended - began, busy, longest };
  }

  async #busy() {
    const { metrics } = await this.#devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration').value * 1000;
  }
}
