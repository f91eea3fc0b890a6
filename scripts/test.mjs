// npm test: everything that must hold before a change goes in, and one line at the end that says whether it does.
import { readdirSync } from 'node:fs';
import { stripVTControlCharacters } from 'node:util';
import { ensureChromium } from './lib/chromium.mjs';
import { buildSites, shipped } from './lib/site.mjs';
import { capture, ensureInstalled, ng, uncached } from './lib/workspace.mjs';

const total = { passed: 0, failed: 0 };

/** Runs a check that answers its exit code and what it printed; without numbers of its own it counts as one. */
async function check(name, work) {
  const began = Date.now();
  const { code, output = '', passed = code ? 0 : 1, failed = 0 } = await work();
  total.passed += passed;
  total.failed += code ? Math.max(1, failed) : 0;
  const seconds = ((Date.now() - began) / 1000).toFixed(0);
  console.log(`${code ? 'FAILED' : 'ok    '} ${name} (${seconds} s)${code ? `\n${output}` : ''}`);
}

const run = (...args) => capture(process.execPath, args, uncached());

/** Runs tests and reads their numbers from the runner's closing lines. */
async function tests(passedLine, failedLine, ...args) {
  const { code, output } = await run(...args);
  const plain = stripVTControlCharacters(output);
  const count = (pattern) => [...plain.matchAll(pattern)].reduce((sum, [, number]) => sum + Number(number), 0);
  const [passed, failed] = [count(passedLine), count(failedLine)];
  // A runner that finds nothing to run is content; we are not.
  return code || passed ? { code, output, passed, failed } : { code: 1, output: `No test ran.\n${output}` };
}

async function unitTests() {
  return tests(/^\s*Tests\s.*?(\d+) passed/gm, /^\s*Tests\s.*?(\d+) failed/gm, ...ng('test', '--watch=false'));
}

async function sandboxTests() {
  const folder = 'sandbox/tests';
  const files = readdirSync(folder).map((name) => `${folder}/${name}`);
  return tests(/^# pass (\d+)/gm, /^# fail (\d+)/gm, '--import', 'tsx', '--test', '--test-reporter=tap', ...files);
}

let built = false;

async function builds() {
  built = await buildSites(['sandbox', ...shipped]);
  return { code: built ? 0 : 1 };
}

async function journeys() {
  const browser = await ensureChromium();
  if (!browser) return { code: 1, output: 'They need Chromium: install it, or name it in CHROMIUM_PATH.' };
  const runner = ['node_modules/@playwright/test/cli.js', 'test', '--reporter=line'];
  return tests(/^\s*(\d+) passed/gm, /^\s*(\d+) (?:failed|did not run)/gm, ...runner);
}

await ensureInstalled();
await Promise.all([
  check('builds of all deployments', builds),
  check('lint', () => run('scripts/lint.mjs')),
  check('types of sandbox and journeys', () => run('scripts/types.mjs')),
  check('unit tests', unitTests),
  check('sandbox tests', sandboxTests),
]);
if (built) await check('guest journeys', journeys);

console.log(`\nTotal: ${total.passed} passed, ${total.failed} failed`);
process.exitCode = total.failed ? 1 : 0;
