// npm run build [-- web phone …]: production builds of the deployments, all of them unless some are named.
import { capture, ensureInstalled, fail, ng } from './lib/workspace.mjs';

const deployments = ['web', 'catering', 'phone', 'kiosk', 'sandbox'];
const chosen = process.argv.slice(2);
const unknown = chosen.filter((name) => !deployments.includes(name));
if (unknown.length) fail(`Unknown deployment: ${unknown.join(', ')}. There are ${deployments.join(', ')}.`);

await ensureInstalled();
const results = await Promise.all(
  (chosen.length ? chosen : deployments).map(async (name) => {
    const result = await capture(process.execPath, ng('build', '-c', `production,${name}`, '--progress=false'));
    console.log(result.code === 0 ? `${name}: built in dist/${name}` : `${name}: failed\n${result.output}`);
    return result.code;
  }),
);
process.exitCode = results.some((code) => code !== 0) ? 1 : 0;
