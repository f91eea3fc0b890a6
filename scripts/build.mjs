// npm run build [-- web phone …]: production builds of the deployments, all of them unless some are named.
import { buildApp, ensureInstalled, fail } from './lib/workspace.mjs';

const deployments = ['web', 'catering', 'phone', 'kiosk', 'sandbox'];
const chosen = process.argv.slice(2);
const unknown = chosen.filter((name) => !deployments.includes(name));
if (unknown.length) fail(`Unknown deployment: ${unknown.join(', ')}. There are ${deployments.join(', ')}.`);

await ensureInstalled();
const results = await Promise.all(
  (chosen.length ? chosen : deployments).map(async (name) => {
    const result = await buildApp(name);
    console.log(result.code === 0 ? `${name}: built in dist/${name}` : `${name}: failed\n${result.output}`);
    return result.code;
  }),
);
process.exitCode = results.some((code) => code !== 0) ? 1 : 0;
