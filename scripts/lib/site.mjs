// Builds the site for the sandbox, unless the last build is still good.
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { buildApp, root } from './workspace.mjs';

export const site = join(root, 'dist/sandbox/browser');
const stamp = join(root, 'dist/sandbox/built-from');

function fingerprint() {
  const hash = createHash('sha256');
  const add = (path) => {
    hash.update(path).update(readFileSync(join(root, path)));
  };
  const walk = (folder) => {
    for (const entry of readdirSync(join(root, folder), { withFileTypes: true })) {
      const path = `${folder}/${entry.name}`;
      if (entry.isDirectory()) walk(path);
      else if (!entry.name.endsWith('.spec.ts')) add(path);
    }
  };
  ['angular.json', 'package-lock.json', 'tsconfig.json', 'tsconfig.app.json'].forEach(add);
  walk('src');
  return hash.digest('hex');
}

/** What hosting does once for all visits: the smallest form of each text file lies beside it. */
function compress(folder) {
  for (const name of readdirSync(folder)) {
    if (!/\.(js|css|html|json|svg)$/.test(name)) continue;
    writeFileSync(join(folder, `${name}.br`), brotliCompressSync(readFileSync(join(folder, name))));
  }
}

/** Answers whether a good build lies in `site`. */
export async function buildSite() {
  const wanted = fingerprint();
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return true;
  console.log('Building the app …');
  // Built beside the old one and then swapped: another copy may be serving from there.
  const fresh = `dist/building-${process.pid}`;
  const { code, output } = await buildApp('sandbox', fresh);
  if (code !== 0) console.error(output);
  if (code === 0) {
    compress(join(root, fresh, 'browser'));
    writeFileSync(join(root, fresh, 'built-from'), wanted);
    mkdirSync(join(root, 'dist'), { recursive: true });
    rmSync(join(root, 'dist/sandbox'), { recursive: true, force: true });
    renameSync(join(root, fresh), join(root, 'dist/sandbox'));
  } else {
    rmSync(join(root, fresh), { recursive: true, force: true });
  }
  return code === 0;
}
