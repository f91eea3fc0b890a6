// npm run sandbox -- --port 0: the sandbox alone; the last word of its line is the address.
import { ensureInstalled, run } from './lib/workspace.mjs';

await ensureInstalled();
process.exitCode = await run(process.execPath, ['--import', 'tsx', 'sandbox/server.ts', ...process.argv.slice(2)]);
