// npm run journeys [-- playwright options]: guest journeys in a real browser, each with a sandbox of its own.
import { ensureChromium } from './lib/chromium.mjs';
import { buildSite } from './lib/site.mjs';
import { ensureInstalled, fail, run } from './lib/workspace.mjs';

await ensureInstalled();
const browser = ensureChromium();
if (!browser) fail('The journeys need Chromium: install it, or name it in CHROMIUM_PATH.');
if (!(await buildSite())) fail('The app could not be built; the reason stands above.');
process.exitCode = await run(
  process.execPath,
  ['node_modules/@playwright/test/cli.js', 'test', ...process.argv.slice(2)],
  {
    env: { ...process.env, CHROMIUM_PATH: browser },
  },
);
