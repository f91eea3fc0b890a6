/**
 * How fast a guest with a phone of the middle class sees the menu, on a first visit: production build, served by the sandbox,
 * CPU slowed 4 times, 10 Mbit/s, 40 ms. One line for each load and one with the medians.
 *
 *   node bench/first-load.mjs [address] [--runs 7] [--show ".c-product-card"] [--site FOLDER]
 *
 * Another screen is measured by its address and by a selector for what its guests wait for. docs/speed.md keeps the figures.
 */
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { ensureChromium } from '../scripts/lib/chromium.mjs';
import { buildSite, site } from '../scripts/lib/site.mjs';
import { fail, startSandbox, stopChildren } from '../scripts/lib/workspace.mjs';

const LIMITS = { paint: 600, tile: 2200, script: 200, styles: 15, fonts: 80, requests: 20 };
const UNITS = { paint: 'ms', tile: 'ms', script: 'kB', styles: 'kB', fonts: 'kB', requests: '' };

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    runs: { type: 'string', default: '7' },
    show: { type: 'string', default: '.c-product-card' },
    site: { type: 'string' },
  },
});
const path = positionals[0] ?? '/menu';

const executablePath = ensureChromium();
if (!executablePath) fail('Chromium is missing: install it, or name it in CHROMIUM_PATH.');
if (!values.site && !(await buildSite())) fail('The app could not be built; the reason stands above.');
const { address } = await startSandbox(['--port', '0', '--site', values.site ?? site]);
await fetch(`${address}/sandbox/clock`, {
  method: 'POST',
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify({ store: 1001, at: '20250304 12:10' }),
});

/** Runs in the page: notes the moment at which the guest sees what they came for. */
function watch(selector) {
  const look = () => {
    const found = [...document.querySelectorAll(selector)].some(
      (element) =>
        element.getBoundingClientRect().top < innerHeight &&
        element.checkVisibility({ checkOpacity: true, checkVisibilityCSS: true }),
    );
    if (found) setTimeout(() => (window.shownAt = performance.now())); // after this frame is painted
    else requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}

async function load(browser) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  const requests = new Map();
  devtools.on('Network.requestWillBeSent', ({ requestId, request, type, timestamp }) =>
    requests.set(requestId, { url: request.url, type, began: timestamp }),
  );
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength, timestamp }) =>
    Object.assign(requests.get(requestId) ?? {}, { size: encodedDataLength, ended: timestamp }),
  );
  await devtools.send('Network.enable');
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 40,
    downloadThroughput: 10e6 / 8,
    uploadThroughput: 10e6 / 8,
  });
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.addInitScript(watch, values.show);

  await page.goto(address + path, { waitUntil: 'commit' });
  await page.waitForFunction(() => window.shownAt, null, { timeout: 60_000 });
  await page.waitForLoadState('networkidle');
  const { tile, paint } = await page.evaluate(() => ({
    tile: window.shownAt,
    paint: performance.getEntriesByName('first-contentful-paint')[0]?.startTime,
  }));
  await context.close();

  const all = [...requests.values()].filter(({ url }) => url.startsWith('http'));
  const start = Math.min(...all.map(({ began }) => began));
  const size = (type, until = Infinity) =>
    all
      .filter((request) => request.type === type && (request.ended - start) * 1000 <= until)
      .reduce((sum, request) => sum + request.size / 1000, 0);
  return {
    paint,
    tile,
    script: size('Script', tile),
    styles: size('Stylesheet'),
    fonts: size('Font'),
    requests: all.filter(({ url }) => !url.includes('/media/')).length,
    urls: all,
  };
}

const line = (name, figures) =>
  [name.padEnd(8), ...Object.keys(LIMITS).map((key) => `${key} ${Math.round(figures[key])}${UNITS[key]}`.padEnd(15))].join(' ');
const median = (numbers) => numbers.sort((one, other) => one - other)[numbers.length >> 1];

const browser = await chromium.launch({ executablePath });
const loads = [];
for (let run = 1; run <= Number(values.runs); run++) {
  loads.push(await load(browser));
  console.log(line(`load ${run}`, loads.at(-1)));
}
await browser.close();
console.log(line('median', Object.fromEntries(Object.keys(LIMITS).map((key) => [key, median(loads.map((one) => one[key]))]))));
console.log(line('at most', LIMITS));
if (process.env.SHOW_REQUESTS) loads.at(-1).urls.forEach(({ url, type, size, began, ended }) => console.log(Math.round((began - loads.at(-1).urls[0].began) * 1000), Math.round((ended - loads.at(-1).urls[0].began) * 1000), type, Math.round(size), url.replace(address, '')));
stopChildren();
