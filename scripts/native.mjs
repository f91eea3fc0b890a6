// npm run native [-- android ios]: makes the phone's projects anew from the settings, with the phone build inside.
import { cpSync, existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { android } from './lib/android.mjs';
import { ios } from './lib/ios.mjs';
import { buildSite } from './lib/site.mjs';
import { ensureInstalled, fail, root, run } from './lib/workspace.mjs';

// The version reads like "22.3.0"; parseInt stops at the first dot, so 22 is compared.
if (parseInt(process.versions.node, 10) < 22) {
  fail(`Making the Android and iOS projects needs Node 22 or newer; this is ${process.version}.`);
}
const platforms = { android, ios };
/**
 * The first two entries of argv are Node and this script; without further names both platforms are
 * made.
 */
const chosen = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(platforms);
const unknown = chosen.filter((name) => !Object.hasOwn(platforms, name));
if (unknown.length) fail(`Unknown platform: ${unknown.join(', ')}. There are android and ios.`);

async function capacitor(...args) {
  const code = await run(process.execPath, ['node_modules/@capacitor/cli/bin/capacitor', ...args]);
  if (code !== 0) fail(`"cap ${args.join(' ')}" failed; the reason stands above.`);
}

/** What both projects must know of the app. */
async function describeApp() {
  // The settings are TypeScript, so tsx loads them into this plain script.
  const { tsImport } = await import('tsx/esm/api');
  const { environment } = await tsImport('../src/app/core/settings/deployments/phone.ts', import.meta.url);
  const { phoneAppId: id, vendorName: name, baseUrl, mealTimeMenubaseUrl, cateringbaseUrl } = environment;
  const json = (path) => JSON.parse(readFileSync(join(root, path), 'utf8'));
  const { version } = json('package.json');
  const appleIds = json('src/association/apple-app-site-association').applinks.details.flatMap(({ appIDs }) => appIDs);
  // An entry such as "TEAM1.com.example.app" loses all up to its first dot, and "com.example.app"
  // must equal the app's id. The part cut off, "TEAM1", becomes appleTeam below.
  const appleId = appleIds.find((entry) => entry.replace(/^\w+\./, '') === id);
  if (!appleId || !json('src/association/assetlinks.json').some(({ target }) => target.package_name === id)) {
    fail(`Both files in src/association must name the app "${id}", or no link would open it.`);
  }
  // Sites without an address are left out, since new URL would throw on them; a hostname shared by
  // two sites is listed once.
  const sites = [baseUrl, mealTimeMenubaseUrl, cateringbaseUrl].filter(Boolean);
  return {
    name,
    version,
    /** The stores want a number that rises: 1.2.3 gives 1002003. */
    build: version.split('.').reduce((sum, part) => sum * 1000 + parseInt(part, 10), 0),
    appleTeam: appleId.split('.')[0],
    scheme: environment.apiClientId,
    hosts: [...new Set(sites.map((site) => new URL(site).hostname))],
  };
}

await ensureInstalled();
const app = await describeApp();
if (!(await buildSite('phone'))) fail('The app could not be built; the reason stands above.');
const notes = [];
for (const name of chosen) {
  const { addOptions, firebaseFile, prepare } = platforms[name];
  const [project, own] = [join(root, name), join(root, 'native', name)];
  // The project folder is deleted and made anew, so edits inside it are lost; what must stay
  // belongs in native/android or native/ios.
  rmSync(project, { recursive: true, force: true });
  await capacitor('add', name, ...addOptions);
  // Copied after `add`, so that our own files replace generated ones of the same path.
  if (existsSync(own)) cpSync(own, project, { recursive: true });
  // Asked after the copy, so that a file from native/ counts.
  const hasFirebase = existsSync(join(project, firebaseFile));
  prepare({ ...app, hasFirebase });
  await capacitor('sync', name);
  notes.push(`${name}: made in ${name}/; "npx cap open ${name}" opens it.`);
  if (!hasFirebase) notes.push(`  The app won't run without native/${name}/${firebaseFile} (docs/going-live.md).`);
}
console.log(`\n${notes.join('\n')}`);
