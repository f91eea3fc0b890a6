// npm run lint: format, rules of the code, directions of imports.
import { capture, ensureInstalled, root } from './lib/workspace.mjs';

await ensureInstalled();
const node = process.execPath;
const checks = {
  format: [
    'node_modules/prettier/bin/prettier.cjs',
    '--check',
    '--cache',
    '--cache-location=.cache/prettier',
    '--log-level=warn',
    '.',
  ],
  rules: ['node_modules/eslint/bin/eslint.js', '--cache', '--cache-location=.cache/eslint', '--max-warnings=0', '.'],
  imports: ['scripts/check-imports.mjs'],
};
/**
 * The three checks run side by side, each in a Node process of its own. Promise.all answers in the
 * order of `checks`, so reports come as format, rules, imports, whichever ends first.
 */
const results = await Promise.all(
  Object.entries(checks).map(async ([name, args]) => ({ name, ...(await capture(node, args, { cwd: root })) })),
);
for (const { name, code, output } of results) {
  if (code !== 0) console.error(`${name}:\n${output}`);
}
// One failed check is enough for 1.
process.exitCode = results.some(({ code }) => code !== 0) ? 1 : 0;
