// Changes to the files that Capacitor's templates bring.
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fail, root } from './workspace.mjs';

/** Replaces what each pattern finds, by a text in which "$&" is the find. A newer template may lack it: that is told. */
export function edit(path, ...changes) {
  let text = readFileSync(join(root, path), 'utf8');
  for (const [pattern, replacement] of changes) {
    if (!text.match(pattern)) fail(`${path} holds nothing like ${pattern}: has Capacitor's template changed?`);
    text = text.replace(pattern, (found) => replacement.split('$&').join(found));
  }
  writeFileSync(join(root, path), text);
}

export const xml = (text) => text.replace(/[<>&"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
