import { existsSync, readFileSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';

export type System = 'android' | 'ios';

export const ROOT = resolve(import.meta.dirname, '..');

/** How each system's sources declare a plugin, and a method that the app may call. */
const DECLARATIONS = {
  android: {
    plugin: /^@CapacitorPlugin(?:\(\s*name = "(\w+)"|[^]*?class (\w+))/m,
    method: /@PluginMethod[^]*?(?:void|fun) (\w+)\(/g,
  },
  ios: {
    plugin: /jsName = "(\w+)"|^CAP_PLUGIN\(\w+, "(\w+)"/m,
    method: /(?:CAPPluginMethod\(name: "|\.init\(name: "|CAP_PLUGIN_METHOD\()(\w+)/g,
  },
};

/** The plugins that the packages of package.json bring to a phone, with their methods: read from their native sources. */
export function nativePlugins(system: System): Map<string, string[]> {
  const { dependencies } = JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8'));
  const { plugin, method } = DECLARATIONS[system];
  const plugins = new Map<string, string[]>();
  for (const name of Object.keys(dependencies)) {
    const folder = join(ROOT, 'node_modules', name, name === `@capacitor/${system}` ? '' : system);
    if (!existsSync(folder)) continue;
    for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
      if (!/\.(java|kt|swift|m)$/.test(file)) continue;
      const source = readFileSync(join(folder, file), 'utf8');
      const [, named, otherwise] = plugin.exec(source) ?? [];
      if (named ?? otherwise)
        plugins.set(
          named ?? otherwise,
          [...source.matchAll(method)].map(([, found]) => found),
        );
    }
  }
  return plugins;
}
