// Builds a deployment, unless its last build is still good.
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { bundleScripts } from './script-files.mjs';
import { capture, ng, root, uncached } from './workspace.mjs';

/** What goes to guests. The one other build, "sandbox", stands in for each of them on a developer's machine. */
export const shipped = ['web', 'catering', 'phone', 'kiosk'];

export const site = join(root, 'dist/sandbox/browser');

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
  add('scripts/lib/script-files.mjs');
  walk('src');
  return hash.digest('hex');
}

/** What hosting does once for all visits: the smallest form of each text file lies beside it. */
export function compress(folder) {
  for (const name of readdirSync(folder)) {
    if (!/\.(js|css|html|json|svg)$/.test(name)) continue;
    writeFileSync(join(folder, `${name}.br`), brotliCompressSync(readFileSync(join(folder, name))));
  }
}

/** Answers whether a good build lies in dist/<deployment>/browser. */
export async function buildSite(deployment = 'sandbox') {
  const folder = join(root, 'dist', deployment);
  const stamp = join(folder, 'built-from');
  const wanted = fingerprint();
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return true;
  console.log(`Building the app (${deployment}) …`);
  // Built beside the old one and then swapped: another copy may be serving from there.
  const fresh = `dist/building-${deployment}-${process.pid}`;
  const options = ['-c', `production,${deployment}`, '--progress=false', '--stats-json', '--output-path', fresh];
  const build = () => capture(process.execPath, ng('build', ...options), uncached());
  let ended = await build();
  if (ended.signal) {
    // The builder's native parts can crash, even when all is written; an error of ours is never tried again.
    console.log(`${ended.signal} ended the build (${deployment}); it is made once more.`);
    ended = await build();
  }
  const { code, output } = ended;
  if (code !== 0) console.error(output);
  if (code === 0) {
    await bundleScripts(join(root, fresh));
    if (deployment === 'sandbox') compress(join(root, fresh, 'browser'));
    writeFileSync(join(root, fresh, 'built-from'), wanted);
    rmSync(folder, { recursive: true, force: true });
    renameSync(join(root, fresh), folder);
  } else {
    rmSync(join(root, fresh), { recursive: true, force: true });
  }
  return code === 0;
}

/** The same for several, two at a time: a build needs much memory. */
export async function buildSites(deployments) {
  const waiting = [...deployments];
  let good = true;
  const work = async () => {
    while (good && waiting.length) if (!(await buildSite(waiting.shift()))) good = false;
  };
  await Promise.all([work(), work()]);
  return good;
}
