// npm start [-- phone | kiosk | catering]: the built app and its sandbox behind one address.
import { buildSite, site } from './lib/site.mjs';
import { ensureInstalled, fail, freePort, guests, startSandbox } from './lib/workspace.mjs';

const usual = 4200;
// One build serves them all: it takes its settings from the host name (core/settings/deployments/sandbox.ts).
const others = { catering: 'Catering', phone: 'Phone app', kiosk: 'Kiosk' };
const [chosen = 'web'] = process.argv.slice(2);
const isWeb = chosen === 'web';
if (!isWeb && !Object.hasOwn(others, chosen)) {
  fail(`Unknown deployment: ${chosen}. There are web, ${Object.keys(others).join(', ')}.`);
}

await ensureInstalled();
if (!(await buildSite())) fail('The app could not be built; the reason stands above.');
const port = await freePort(usual);
const home = isWeb ? [] : ['--home', `${chosen}.localhost`];
const { address } = await startSandbox(['--port', String(port), '--site', site, ...home]);
const line = (name) => `  ${`${others[name]}:`.padEnd(16)} ${address.replace('//', `//${name}.`)}`;
if (port !== usual) console.log(`Port ${usual} is taken, so this copy uses ${port}.`);
console.log(`
  Tarvo's is open: ${address}
${(isWeb ? Object.keys(others) : [chosen]).map(line).join('\n')}
${guests()}
  Ctrl-C closes it.`);
