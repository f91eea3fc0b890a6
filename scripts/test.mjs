// npm test: everything that must hold before a change goes in, and one line at the end that says whether it does.
import { ensureChromium } from './lib/chromium.mjs';
import { buildSite } from './lib/site.mjs';
import { capture, ensureInstalled, ng } from './lib/workspace.mjs';

const node = process.execPath;
const total = { passed: 0, failed: 0 };

/** Runs a check, prints what it said when it failed, and adds up its tests (a check without tests counts as one). */
async function check(name, work) {
  const began = Date.now();
  const { code, output, passed = 1, failed = code === 0 ? 0 : 1 } = await work();
  total.passed += code === 0 ? passed : Math.max(0, passed);
  total.failed += code === 0 ? 0 : Math.max(1, failed);
  const seconds = ((Date.now() - began) / 1000).toFixed(0);
  console.log(`${code === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds} s)${code === 0 ? '' : `\n${output}`}`);
  return code === 0;
}

const command =
  (...args) =>
  () =>
    capture(node, args, { env: { ...process.env, FORCE_COLOR: '0', NO_COLOR: '1' } });

/** The same, with the numbers of tests read from the runner's closing lines. */
const tests =
  (passed, failed, ...args) =>
  async () => {
    const result = await command(...args)();
    const read = (pattern) => [...result.output.matchAll(pattern)].reduce((sum, [, count]) => sum + Number(count), 0);
    return { ...result, passed: read(passed), failed: read(failed) };
  };

await ensureInstalled();
const built = check('app build', async () => ({ code: (await buildSite()) ? 0 : 1, output: '' }));
const early = [
  check('lint', command('scripts/lint.mjs')),
  check('types of sandbox and journeys', command('scripts/types.mjs')),
  check(
    'unit tests',
    tests(/^\s*Tests\s.*?(\d+) passed/gm, /^\s*Tests\s.*?(\d+) failed/gm, ...ng('test', '--watch=false')),
  ),
  check(
    'sandbox tests',
    tests(/^# pass (\d+)/gm, /^# fail (\d+)/gm, '--import', 'tsx', '--test', '--test-reporter=tap', 'sandbox/'),
  ),
];

const browser = ensureChromium();
if (await built) {
  await Promise.all(early); // the journeys measure waiting guests, so they get the machine for themselves
  if (browser) {
    process.env.CHROMIUM_PATH = browser;
    await check(
      'guest journeys',
      tests(
        /^\s*(\d+) passed/gm,
        /^\s*(\d+) (?:failed|did not run)/gm,
        'node_modules/@playwright/test/cli.js',
        'test',
        '--reporter=line',
      ),
    );
  } else {
    total.failed++;
    console.log('FAILED guest journeys: they need Chromium; install it, or name it in CHROMIUM_PATH.');
  }
  await check('builds of the other deployments', command('scripts/build.mjs', 'web', 'catering', 'phone', 'kiosk'));
}
await Promise.all(early);

console.log(`\nTotal: ${total.passed} passed, ${total.failed} failed`);
process.exitCode = total.failed ? 1 : 0;
