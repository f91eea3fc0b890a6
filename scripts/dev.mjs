// npm run dev: the app from its sources, so that a change shows at once, with a sandbox of its own.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { ensureInstalled, freePort, guests, ng, root, start, startSandbox } from './lib/workspace.mjs';

await ensureInstalled();
const port = await freePort(4200);
const { address, sandbox } = await startSandbox(['--port', '0']);

const proxy = join(root, `.cache/proxy-${port}.json`);
mkdirSync(join(root, '.cache'), { recursive: true });
const forwarded = ['/api', '/radar', '/webhook', '/pay', '/media', '/sandbox'];
// The Host header stays the page's own: addresses in answers are built from it.
writeFileSync(proxy, JSON.stringify(Object.fromEntries(forwarded.map((path) => [path, { target: address }]))));

console.log(`\n  App: http://localhost:${port}   Sandbox: ${address}\n${guests()}`);
const app = start(process.execPath, ng('serve', '--port', String(port), '--proxy-config', proxy));
app.once('exit', (code) => {
  sandbox.kill('SIGTERM');
  process.exit(code ?? 0);
});
