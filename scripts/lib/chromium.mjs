// Finds the browser for the guest journeys, or fetches one.
import { execFileSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { run } from './workspace.mjs';

const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome'];

/** Where Chrome installs itself on a Mac and on Windows, which have it on no PATH. */
const places = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ...['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA'].map((folder) =>
    join(process.env[folder] ?? '', 'Google/Chrome/Application/chrome.exe'),
  ),
];

function findChromium() {
  for (const name of names) {
    for (const folder of (process.env.PATH ?? '').split(delimiter)) {
      const path = join(folder, process.platform === 'win32' ? `${name}.exe` : name);
      try {
        accessSync(path, constants.X_OK);
        return path;
      } catch {
        continue; // not in this folder
      }
    }
  }
  return places.find((path) => existsSync(path)) ?? null;
}

/** Installs Debian's package where that is possible without asking; answers the browser's path or null. */
function installPackage() {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return null;
  console.log('Installing Chromium for the guest journeys …');
  const apt = (...args) =>
    execFileSync('apt-get', args, { stdio: 'ignore', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } });
  try {
    apt('update');
    try {
      apt('install', '-y', '--no-install-recommends', 'chromium-headless-shell');
    } catch {
      apt('install', '-y', '--no-install-recommends', 'chromium'); // older Debian has only the whole browser
    }
  } catch (error) {
    console.error(String(error));
  }
  return findChromium();
}

/** Answers whether there is a browser. CHROMIUM_PATH names it then, unless it is Playwright's, which finds its own. */
export async function ensureChromium() {
  if (process.env.CHROMIUM_PATH) return existsSync(process.env.CHROMIUM_PATH);
  const found = findChromium() ?? installPackage();
  if (found) process.env.CHROMIUM_PATH = found;
  const install = ['node_modules/@playwright/test/cli.js', 'install', '--only-shell', 'chromium'];
  return !!found || (await run(process.execPath, install)) === 0;
}
