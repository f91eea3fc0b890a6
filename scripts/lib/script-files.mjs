// The builder makes a file of every piece of script that two lazy imports share: some three hundred, and each costs a guest a
// round trip. This step bundles them anew, by the rows of src/app/shell/start/downloads/downloads.ts.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basename, join, parse } from 'node:path';
import { pathToFileURL } from 'node:url';

const MAIN = 'src/main.ts';
const DOWNLOADS = 'src/app/shell/start/downloads/downloads.ts';
/** Chromium then compiles a file while it arrives, beside the page's thread, and not each function at its first call. */
const COMPILE_AT_ONCE = '//# allFunctionsCalledOnLoad';

/** All that the `starts` bring with them, in the builder's record of sources or in that of its pieces. */
function reach(record, starts, kinds = ['import-statement', 'require-call']) {
  const found = new Set(starts);
  for (const name of found) {
    for (const { path, kind } of record[name].imports) if (kinds.includes(kind) && record[path]) found.add(path);
  }
  return found;
}

/**
 * The file for each piece that a row brings. It goes to the first such row; to that row's "shared" file if a later one needs
 * it too, which then needn't load the earlier row's pages. A file thus imports only from those before it: there are no rings,
 * and every piece still runs after all that it imports.
 */
function filesOfPieces({ inputs, outputs }) {
  const piecesOf = (source) => {
    const sources = reach(inputs, [source]);
    const entries = Object.keys(outputs).filter((piece) => sources.has(outputs[piece].entryPoint));
    return reach(outputs, entries);
  };
  const rows = inputs[DOWNLOADS].imports
    .filter(({ kind }) => kind === 'dynamic-import')
    .map(({ path }) => ({ name: parse(path).name, pieces: piecesOf(path) }));

  const files = new Map([...piecesOf(MAIN)].map((piece) => [piece, null])); // the bundler leaves these in the entry file
  rows.forEach(({ name, pieces }, place) => {
    // The first row stays whole: two files would come one after the other, and a store's first tile waits for them.
    const later = place ? rows.slice(place + 1) : [];
    for (const piece of pieces) {
      if (!files.has(piece)) files.set(piece, later.some((row) => row.pieces.has(piece)) ? `${name}-shared` : name);
    }
  });
  return files;
}

/** The kit's parts do nothing by being loaded, yet the builder brings all that the kit's index names into the first download. */
function withoutUnusedKit(code, outputs) {
  return code.replace(/import"\.\/(chunk-\w+\.js)";/g, (statement, piece) => {
    const sources = Object.keys(outputs[piece].inputs);
    return sources.length && sources.every((source) => source.includes('@ionic/core/components/')) ? '' : statement;
  });
}

/** Rewrites a build that was made with `--stats-json`. The names of its files go on changing with what they hold. */
export async function bundleScripts(folder) {
  const site = join(folder, 'browser');
  const stats = JSON.parse(readFileSync(join(folder, 'stats.json'), 'utf8'));
  const starts = Object.keys(stats.outputs).filter((piece) => /^(main|polyfills)-.*\.js$/.test(piece));
  const files = filesOfPieces(stats);

  const builder = createRequire(import.meta.resolve('@angular/build/package.json')); // its own tool, in its own version
  const { rolldown } = await import(pathToFileURL(builder.resolve('rolldown')));
  const bundle = await rolldown({
    input: starts.map((piece) => join(site, piece)),
    preserveEntrySignatures: false,
    checks: { pluginTimings: false },
    plugins: [{ name: 'unused-kit', transform: (code) => withoutUnusedKit(code, stats.outputs) }],
  });
  const fileName = ({ name }) => `${name.replace(/-[A-Z0-9]{8}$/, '')}-[hash].js`;
  const { output } = await bundle.generate({
    codeSplitting: { includeDependenciesRecursively: false, groups: [{ name: (path) => files.get(basename(path)) }] },
    entryFileNames: fileName,
    chunkFileNames: fileName,
    hashCharacters: 'base36',
    minify: { mangle: true, compress: false },
    postBanner: ({ name }) => (name.startsWith('chunk-') ? '' : COMPILE_AT_ONCE),
  });
  await bundle.close();

  for (const piece of reach(stats.outputs, starts, ['import-statement', 'dynamic-import'])) rmSync(join(site, piece));
  rmSync(join(folder, 'stats.json'));
  for (const { fileName, code } of output) writeFileSync(join(site, fileName), code);
  nameInPage(join(site, 'index.html'), output);
}

function nameInPage(page, files) {
  const starts = files.filter(({ isEntry }) => isEntry);
  const helpers = files.filter(({ name }) => name === 'rolldown-runtime').map(({ fileName }) => fileName); // of every row
  const links = [...starts.flatMap(({ imports }) => imports), ...helpers].map(
    (file) => `<link rel="modulepreload" href="${file}">`,
  );
  let html = readFileSync(page, 'utf8').replace(/<link rel="modulepreload"[^>]*>/g, '');
  for (const { facadeModuleId, fileName } of starts) html = html.replace(basename(facadeModuleId), fileName);
  writeFileSync(page, html.replace('</body>', `${links.join('')}</body>`));
}
