/**
 * How fast a guest with a middling phone sees the menu, on a first visit: production build, served by the sandbox,
 * CPU slowed 4 times, 10 Mbit/s, 40 ms. One line for each load and one with the medians.
 *
 *   node bench/first-load.mjs [path] [--runs 7] [--show ".c-product-card"] [--site FOLDER] [--requests]
 *
 * Another screen is measured by its path and by a selector for what its guests wait for; `--requests` lists what was loaded,
 * with start, end and size. docs/speed.md keeps the figures.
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
    requests: { type: 'boolean' },
  },
});
const path = positionals[0] ?? '/menu';

const executablePath = ensureChromium();
if (!executablePath) fail('Chromium is missing: install it, or name it in CHROMIUM_PATH.');
if (!values.site && !(await buildSite())) fail('The app could not be built; the reason stands above.');
const { address, sandbox } = await startSandbox(['--port', '0', '--site', values.site ?? site]);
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
    if (found)
      setTimeout(() => (window.shownAt = performance.now())); // after this frame is painted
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
  if (values.requests) {
    for (const { url, type, size, began, ended } of all) {
      const times = [began, ended].map((time) => String(Math.round((time - start) * 1000)).padStart(5));
      console.log(...times, String(Math.round(size)).padStart(7), type.padEnd(10), url.replace(address, ''));
    }
  }
  return {
    paint,
    tile,
    script: size('Script', tile),
    styles: size('Stylesheet'),
    fonts: size('Font'),
    requests: all.filter(({ type }) => type !== 'Image').length,
  };
}

const line = (name, figures) =>
  [
    name.padEnd(8),
    ...Object.keys(LIMITS).map((key) => `${key} ${Math.round(figures[key])}${UNITS[key]}`.padEnd(15)),
  ].join(' ');
const median = (numbers) => numbers.sort((one, other) => one - other)[numbers.length >> 1];

const browser = await chromium.launch({ executablePath });
const loads = [];
for (let run = 1; run <= Number(values.runs); run++) {
  loads.push(await load(browser));
  console.log(line(`load ${run}`, loads.at(-1)));
}
await browser.close();
console.log(
  line('median', Object.fromEntries(Object.keys(LIMITS).map((key) => [key, median(loads.map((one) => one[key]))]))),
);
console.log(line('at most', LIMITS));
sandbox.removeAllListeners('exit');
stopChildren();
