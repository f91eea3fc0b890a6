// Checks the directions of imports below src/app and refuses rings. See docs/architecture.md, "Who may import whom".
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, join, relative, resolve, sep } from 'node:path';

const root = resolve(import.meta.dirname, '../src/app');

/** From the bottom up: a feature imports from those before it, types included. */
const features = ['product', 'bag', 'location', 'orders', 'menu', 'loyalty', 'account', 'checkout'];

/** From the foundation up; the first prefix that fits counts. A file imports from its own number and from lower ones. */
const layers = [
  ['core/platform-core-module', 99],
  ['shell/start/app-config', 99],
  ['core/settings', 1],
  ['core/util', 1],
  ['core/models', 1],
  ['core/contracts', 1],
  ['core/state/actions', 4],
  ['core/state', 2],
  ['core/services', 2],
  ['core/flows', 5],
  ['api/interceptors', 5],
  ['api/push', 5],
  ['api', 3],
  ['ui', 6],
  ['shell/services', 6.5],
  ...features.map((feature, place) => [`${feature}/`, 7 + place / features.length]),
  ['shell', 8],
];

/** Pairs that build each other; safe, since neither uses the other while the files load. */
const allowedRings = [
  ['core/models/menu/menu.ts', 'core/models/stores/restaurant.ts'],
  ['core/models/menu/option-group.ts', 'core/models/menu/product-option.ts'],
];

const nameOf = (path) => relative(root, path).replaceAll(sep, '/');
const layerOf = (file) => layers.find(([prefix]) => file.startsWith(prefix))?.[1];
const isInFeature = (file) => features.includes(file.split('/')[0]);

/** What a file imports: `plain`, as a `type` only, or `later` with `import()`. */
function* importsIn(code) {
  for (const [, type, text] of code.matchAll(/^(?:import|export)\s+(type\s)?[^;'"]*?from\s+['"](\.[^'"]+)['"]/gm)) {
    yield [type ? 'type' : 'plain', text];
  }
  for (const [, text] of code.matchAll(/\bimport\(\s*['"](\.[^'"]+)['"]/g)) yield ['later', text];
}

function mayPointUp(kind, from) {
  if (kind === 'type') return !isInFeature(from);
  return kind === 'later' && from.startsWith('core/settings/'); // a deployment names its adapters
}

function* sources(folder) {
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) yield* sources(path);
    else if (/\.ts$/.test(entry.name) && !/\.(spec|d)\.ts$/.test(entry.name)) yield path;
  }
}

const target = (from, text) => {
  const path = resolve(dirname(from), text);
  if (existsSync(`${path}.ts`)) return `${path}.ts`;
  return existsSync(path) && statSync(path).isFile() ? path : null;
};

const imports = new Map();
const problems = [];
for (const file of sources(root)) {
  const name = nameOf(file);
  const code = readFileSync(file, 'utf8');
  const found = new Set();
  if (layerOf(name) === undefined) problems.push(`${name} lies in a folder that has no place in the order`);
  for (const [kind, text] of importsIn(code)) {
    const path = target(file, text);
    if (path === null) continue; // the compiler reports what does not exist
    const other = nameOf(path);
    if (kind === 'plain') found.add(other); // only these can form a ring while the files load
    if (layerOf(other) > layerOf(name) && !mayPointUp(kind, name)) {
      problems.push(`${name} imports ${other}, which stands above it`);
    }
  }
  imports.set(name, found);
}

for (const [one, other] of allowedRings) {
  imports.get(one)?.delete(other);
  imports.get(other)?.delete(one);
}

const state = new Map();
const path = [];
const visit = (file) => {
  if (state.get(file) === 'done') return;
  if (state.get(file) === 'open') {
    problems.push(`ring: ${[...path.slice(path.indexOf(file)), file].join(' -> ')}`);
    return;
  }
  state.set(file, 'open');
  path.push(file);
  for (const next of imports.get(file) ?? []) visit(next);
  path.pop();
  state.set(file, 'done');
};
[...imports.keys()].forEach(visit);

problems.forEach((problem) => console.error(problem));
console.log(`imports: ${imports.size} files, ${problems.length} problems`);
process.exitCode = problems.length ? 1 : 0;
