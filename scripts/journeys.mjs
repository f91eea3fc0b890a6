// npm run journeys [-- playwright options]: guest journeys in a real browser, each with a sandbox of its own.
import { readFileSync } from 'node:fs';
import { ensureChromium } from './lib/chromium.mjs';
import { buildSites, shipped } from './lib/site.mjs';
import { capture, ensureInstalled, fail, run } from './lib/workspace.mjs';

const playwright = ['node_modules/@playwright/test/cli.js', 'test', ...process.argv.slice(2)];

/** The builds that the chosen journeys run on: those that their files name as `deployment`, else the sandbox's. */
async function neededBuilds() {
  const { code, output } = await capture(process.execPath, [...playwright, '--list', '--reporter=list']);
  if (code !== 0) fail(output);
  const files = new Set(output.match(/[\w./-]+\.spec\.ts(?=:\d)/g));
  const builds = [...files].flatMap((file) => {
    const text = readFileSync(`journeys/${file}`, 'utf8');
    const named = [...text.matchAll(/\bdeployment: '([\w-]+)'/g)].map(([, name]) => name);
    const namesOneForAll = /^test\.use\(\{[^;]*\bdeployment:/m.test(text);
    return namesOneForAll ? named : [...named, 'sandbox'];
  });
  return new Set(builds.map((name) => (shipped.includes(name) ? name : 'sandbox')));
}

await ensureInstalled();
if (!(await ensureChromium())) fail('The journeys need Chromium: install it, or name it in CHROMIUM_PATH.');
if (!(await buildSites(await neededBuilds()))) fail('The app could not be built; the reason stands above.');
process.exitCode = await run(process.execPath, playwright);
