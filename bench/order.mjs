/**
 * How long a guest with a middling phone waits at each step of an order. Times differ between machines: with `--before`, an
 * earlier build takes turns with this one.
 *
 *   node bench/order.mjs [--runs 7] [--before COMMIT|FOLDER] [--site FOLDER] [--requests] [--slowdown 4] [--traces FOLDER]
 *
 * `--before` and `--site` take the folder of a built site (dist/sandbox/browser). Of this build, `--requests` lists what was
 * loaded and when, and `--traces` keeps profiles for the browser's Performance panel. docs/speed.md keeps the figures.
 */
import { execFileSync } from 'node:child_process';
import { cpSync, existsSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { ensureChromium } from '../scripts/lib/chromium.mjs';
import { buildSite, compress, site } from '../scripts/lib/site.mjs';
import { fail, root, run, startSandbox, stopChildren } from '../scripts/lib/workspace.mjs';
import { Visit } from './visit.mjs';

/**
 * A tap in these walks goes from one awaited element to the next, so the selectors below decide
 * where each figure ends. Changing one changes what is measured, not merely how it is found.
 */
const STORE_MENU = '/location/linden-grove/menu';
const CATERING_MENU = '/location/linden-grove-catering/menu';
const TILE = { selector: '.c-product-card' };
/**
 * The pattern asks for one visible character, so a heading that stands there still empty doesn't
 * end the wait.
 */
const PRODUCT = { selector: '.c-pdp h1', text: '\\S' };
const BAG_COUNT = { selector: '.c-navbar__count' };
const CHECKOUT = { selector: 'button', text: '^\\s*Checkout' };
const TIME = { selector: 'app-custom-time-selection label', text: '\\S' };

/** Figure, its name, its unit and the most that it may be. */
const TABLE = [
  ['menu', 'first tile of "/menu"', 'ms', 1330],
  ['store', "first tile of a store's menu, by its address", 'ms', 1720],
  ['product', "tile tapped, until the product's page shows", 'ms', 390],
  ['add', '"Add To Bag" tapped, until the bag\'s count shows', 'ms', 240],
  ['bag', 'bag tapped, until "Checkout" shows', 'ms', 390],
  ['times', 'longest halt from "Continue" to the first time', 'ms', 250],
  ['cateringTimes', 'the same on the catering site', 'ms', 250],
  ['inARow', "API requests in a row before a store's first tile", '', 2],
  ['files', 'script files from the first tile to the open bag', '', 40],
  ['script', 'script before the first tile of "/menu", compressed', 'kB', 200],
  ['paint', 'first paint of "/menu"', 'ms', 600],
  ['styles', 'styles of "/menu"', 'kB', 15],
  ['fonts', 'fonts of "/menu"', 'kB', 80],
  ['requests', 'requests before the first tile of "/menu", no photos', '', 20],
];

/** Those of the table that a guest waits for. */
const STEPS = ['menu', 'store', 'product', 'add', 'bag'];

/**
 * Options arrive as text, so the runs and the slowdown go through Number where they are used.
 */
const { values } = parseArgs({
  options: {
    runs: { type: 'string', default: '7' },
    before: { type: 'string' },
    site: { type: 'string' },
    requests: { type: 'boolean' },
    slowdown: { type: 'string', default: '4' },
    traces: { type: 'string' },
  },
});

/** The site of a commit, built once in a worktree of its own and kept in dist/. */
async function siteOf(commit) {
  // Throws when git ends with an error, so an unknown commit stops the run. The output is trimmed
  // because it becomes part of a folder's name.
  const git = (...args) => execFileSync('git', args, { cwd: root, encoding: 'utf8', stdio: 'pipe' }).trim();
  // The suffix ^{commit} resolves a tag to the commit behind it. A branch, a tag and a hash that
  // mean the same commit therefore share one folder, and a branch that has moved on gets a new
  // one.
  const kept = join(root, 'dist', `commit-${git('rev-parse', '--short', `${commit}^{commit}`)}`);
  if (existsSync(kept)) return kept;
  // The build takes place in a temporary worktree, which leaves the files being worked on, and
  // their dist folder, alone.
  const tree = mkdtempSync(join(tmpdir(), 'bench-'));
  git('worktree', 'add', '--detach', tree, commit);
  const code = await run(process.execPath, ['scripts/build.mjs', 'sandbox'], { cwd: tree });
  if (code === 0) {
    compress(join(tree, 'dist/sandbox/browser')); // older commits leave that out here, and would seem slower than they are
    cpSync(join(tree, 'dist/sandbox/browser'), kept, { recursive: true });
  }
  // Runs after a failed build as well, or git would keep the worktree on its list. With --force it
  // goes even if the build left changed or untracked files in it.
  git('worktree', 'remove', '--force', tree);
  return code === 0 ? kept : fail(`${commit} could not be built; the reason stands above.`);
}

/** A sandbox for the site, at lunch time, which is so many milliseconds `ahead` of this machine's clock. */
async function serve(name, folder) {
  // Port 0 lets the system pick a free port, so the sandboxes of two builds can run side by side.
  const { address, sandbox } = await startSandbox(['--port', '0', '--site', resolve(folder)]);
  const clock = await fetch(`${address}/sandbox/clock`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ store: 1001, at: '20250304 12:10' }),
  });
  // The visit adds `ahead` to the page's clock. If this machine says 15:10 and the sandbox 12:10
  // of the same day, it is -10,800,000 ms. `runs` gathers one set of figures for each turn.
  return { name, address, sandbox, ahead: new Date((await clock.json()).now) - Date.now(), runs: [] };
}

/**
 * Opens the chain's menu with promotions let through, unlike the other walks. The sizes are summed
 * after the network has gone quiet, because a request has neither size nor end until it is over.
 */
async function chainMenu(visit, build) {
  const menu = await visit.open(build, '/menu', TILE, { promotions: true });
  await visit.quiet();
  // Sums kilobytes of 1000 bytes for one kind of request. With scripts of 120,000 and 60,000 bytes
  // that ended at 900 and 1500 ms and a tile at 1200 ms, the script figure is 120. Styles and
  // fonts have no such limit and count to the end.
  const size = (kind, until = Infinity) =>
    visit.requests.reduce((sum, { type, ended, size }) => sum + (type === kind && ended <= until ? size / 1000 : 0), 0);
  const paint = await visit.page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime);
  // Counts by the beginning, not the end: a request still running when the tile shows has competed
  // with it.
  const requests = visit.requests.filter(({ type, began }) => type !== 'Image' && began < menu.ended).length;
  return { menu, paint, requests, script: size('Script', menu.ended), styles: size('Stylesheet'), fonts: size('Font') };
}

/**
 * Every step starts on the screen that the step before has reached, so their order is fixed.
 * Between adding and opening the bag it waits for the menu's address to return; otherwise that
 * change of page could fall into the bag's figure.
 */
async function fillBag(visit, build, menu) {
  const { page } = visit;
  const store = await visit.open(build, menu, TILE);
  const product = await visit.tap(page.locator(TILE.selector).first(), PRODUCT);
  const add = await visit.tap(page.getByRole('button', { name: /^Add To Bag/ }), BAG_COUNT);
  await page.waitForURL(`**${menu}*`);
  const bag = await visit.tap(page.getByRole('link', { name: /^My bag/ }), CHECKOUT);
  return { store, product, add, bag };
}

/** From the open bag on: for how long at a stretch the page takes no tap. */
async function haltBeforeTimes(visit) {
  // This tap only leads to the next screen and isn't measured. The tap on "Continue" then sets a
  // new starting moment, from which the longest halt is taken.
  await visit.page.getByRole('button', { name: 'Checkout' }).filter({ visible: true }).tap();
  const { longest } = await visit.tap(visit.page.getByRole('button', { name: /^Continue/ }), TIME);
  return longest;
}

/**
 * `files` counts scripts whose loading overlaps the time from first tile to open bag. With the
 * tile at 1500 ms, a script loaded from 1400 to 1600 counts and one from 1200 to 1450 doesn't; one
 * that never ended counts as ending at infinity.
 */
async function order(visit, build) {
  const steps = await fillBag(visit, build, STORE_MENU);
  const files = visit.requests.filter(
    ({ type, began, ended = Infinity }) => type === 'Script' && ended > steps.store.ended && began < steps.bag.ended,
  );
  return { ...steps, files: files.length, times: await haltBeforeTimes(visit) };
}

/**
 * The catering site is the same sandbox under a subdomain: an address with //localhost becomes
 * //catering.localhost. The build is copied for this, so its own address stays as it is.
 */
async function cater(visit, build) {
  await fillBag(visit, { ...build, address: build.address.replace('//', '//catering.') }, CATERING_MENU);
  return { cateringTimes: await haltBeforeTimes(visit) };
}

/** With slow answers, so that a request which merely runs beside the drawing isn't over before it. */
async function requestsInARow(visit, build) {
  // Must stand before the page opens, or the first requests would pass without the delay.
  await visit.page.route('**/api/**', (route) => sleep(2000).then(() => route.continue()));
  const tile = await visit.open(build, STORE_MENU, TILE);
  // Some answers may still be held back at this point; their handlers are dropped and errors from
  // them ignored.
  await visit.page.unrouteAll({ behavior: 'ignoreErrors' });
  const answered = visit.requests.filter(({ url, ended }) => url.includes('/api/') && ended <= tile.ended);
  // Finds the longest chain in which each request began after another had ended. Take two from 0
  // to 2000 and 100 to 2100, a third from 2200 to 4200 and the tile at 4500: the third counts one,
  // and before its start either of the first two adds one, which makes 2. Where nothing ended
  // earlier, the 0 closes the chain.
  const row = (until) =>
    Math.max(0, ...answered.filter(({ ended }) => ended <= until).map(({ began }) => 1 + row(began)));
  return { inARow: row(tile.ended) };
}

/**
 * Gives each walk a visit of its own, so none profits from another's cache. It reads `browser` and
 * `now`, which are set further down, and so can't be called before them.
 */
async function measure(walk, build, slowdown = Number(values.slowdown)) {
  const visit = await Visit.begin(browser, slowdown);
  const inDetail = build === now && walk !== requestsInARow;
  // Files are named after the walk's function and the turn, such as chainMenu-1.json. The turn
  // comes from the finished runs, so the three walks of one turn share a number.
  const path = inDetail && values.traces && join(values.traces, `${walk.name}-${build.runs.length + 1}.json`);
  if (path) await browser.startTracing(visit.page, { path });
  const figures = await walk(visit, build);
  if (path) await browser.stopTracing();
  await visit.end();
  if (inDetail && values.requests) listRequests(visit.requests, figures);
  return figures;
}

/**
 * Sorts the steps in among the requests by their beginning, so that a line such as "== product"
 * stands before what its tap loaded. Figures that are plain numbers have no `took` and are left
 * out.
 */
function listRequests(requests, figures) {
  const steps = Object.entries(figures).flatMap(([name, step]) => (step.took ? { ...step, type: `== ${name}` } : []));
  for (const { began, ended, size, type, method, url } of [...requests, ...steps].sort((a, b) => a.began - b.began)) {
    const numbers = [began, ended, size].map((number) => String(Math.round(number ?? 0)).padStart(6));
    console.log(...numbers, type.padEnd(10), url ? `${method} ${url.replace(now.address, '')}` : '');
  }
}

/**
 * A step holds an object, from which `part` is read; a plain number has no such property and is
 * taken itself. Seven runs give the fourth smallest, and an even count gives the upper of the
 * middle two.
 */
function median({ runs }, key, part = 'took') {
  const numbers = runs.map((figures) => figures[key][part] ?? figures[key]);
  return numbers.sort((one, other) => one - other)[numbers.length >> 1];
}

function printTable() {
  const print = (name, ...cells) => console.log(name.padEnd(53), ...cells.map((cell) => cell.padEnd(22)));
  console.log(`\nMedians of ${values.runs}; "busy" is the CPU time of the page's thread.`);
  print('', ...builds.map(({ name }) => name), 'at most');
  for (const [key, name, unit, limit] of TABLE) {
    const busy = (build) => (STEPS.includes(key) ? ` (busy ${Math.round(median(build, key, 'busy'))})` : '');
    const cells = builds.map((build) => `${Math.round(median(build, key))} ${unit}${busy(build)}`);
    // Only this build is held to the limit, after rounding: with 1330 allowed, 1330.4 passes and
    // 1330.5 is marked as missed.
    print(name, ...cells, `${limit} ${unit}${Math.round(median(now, key)) > limit ? '  missed' : ''}`);
  }
}

if (!(await ensureChromium())) fail('Chromium is missing: install it, or name it in CHROMIUM_PATH.');
if (!values.site && !(await buildSite())) fail('The app could not be built; the reason stands above.');
/**
 * An existing folder goes first, so a branch of the same name as a folder would not be looked up.
 */
const earlier = values.before && (existsSync(values.before) ? values.before : await siteOf(values.before));
const now = await serve('now', values.site ?? site);
const builds = earlier ? [await serve('before', earlier), now] : [now];
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM_PATH });

// The count of requests in a row is taken once for each build, at full processor speed. It is
// copied into the figures of every turn, where the median expects it.
for (const build of builds) build.counted = await measure(requestsInARow, build, 1); // warms the sandbox, too
for (let turn = 1; turn <= Number(values.runs); turn++) {
  // Odd turns begin with the earlier build and even ones with this build, so that a machine
  // growing slower or faster favours neither. toReversed makes a copy, which keeps the table's
  // columns in order.
  for (const build of turn % 2 ? builds : builds.toReversed()) {
    const figures = { ...build.counted };
    for (const walk of [chainMenu, order, cater]) Object.assign(figures, await measure(walk, build));
    build.runs.push(figures);
    const times = STEPS.map((key) => `${key} ${Math.round(figures[key].took)} ms`);
    console.log(`${turn} ${build.name.padEnd(6)}`, ...times.map((time) => time.padEnd(17)));
  }
}
await browser.close();
printTable();
// The listeners go first, so that the intended stop below doesn't set off what waits for a sandbox
// to end.
for (const { sandbox } of builds) sandbox.removeAllListeners('exit');
stopChildren();
