// npm run build [-- web phone …]: production builds of the deployments, all of them unless some are named.
import { buildSites, shipped } from './lib/site.mjs';
import { ensureInstalled, fail } from './lib/workspace.mjs';

const deployments = [...shipped, 'sandbox'];
const chosen = process.argv.length > 2 ? [...new Set(process.argv.slice(2))] : deployments;
const unknown = chosen.filter((name) => !deployments.includes(name));
if (unknown.length) fail(`Unknown deployment: ${unknown.join(', ')}. There are ${deployments.join(', ')}.`);

await ensureInstalled();
if (!(await buildSites(chosen))) fail('The app could not be built; the reason stands above.');
for (const name of chosen) console.log(`${name}: built in dist/${name}/browser`);
