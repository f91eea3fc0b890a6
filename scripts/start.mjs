// npm start: the built app and its sandbox behind one address.
import { buildSite, site } from './lib/site.mjs';
import { ensureInstalled, fail, freePort, guests, startSandbox } from './lib/workspace.mjs';

const usual = 4200;

await ensureInstalled();
if (!(await buildSite())) fail('The app could not be built; the reason stands above.');
const port = await freePort(usual);
const { address } = await startSandbox(['--port', String(port), '--site', site]);
if (port !== usual) console.log(`Port ${usual} is taken, so this copy uses ${port}.`);
console.log(`
  Tarvo's is open: ${address}
  Catering:        ${address.replace('//localhost', '//catering.localhost')}
${guests()}
  Ctrl-C closes it.`);
