// Types of what the app's own build does not look at.
import { capture } from './lib/workspace.mjs';

const tsc = (project) => capture(process.execPath, ['node_modules/typescript/bin/tsc', '--noEmit', '-p', project]);
const results = await Promise.all(['sandbox', 'journeys'].map(tsc));
for (const { output } of results) if (output) console.error(output);
process.exitCode = results.some(({ code }) => code !== 0) ? 1 : 0;
