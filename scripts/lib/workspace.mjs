// What every command needs first: a fitting Node, the packages, a free port. Node's own modules only.
import { spawn } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** Not by `import.meta.dirname`: an older Node must get as far as being told that it is too old. */
export const root = fileURLToPath(new URL('../..', import.meta.url));

export function fail(sentence) {
  console.error(sentence);
  process.exit(1);
}

export function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if ((major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major >= 24) return;
  fail(`This project needs Node 20.19 or newer (20, 22 or 24); this is ${process.version}.`);
}

/** Installs the packages when they are missing or older than the lock file. */
export async function ensureInstalled() {
  checkNode();
  const lock = join(root, 'package-lock.json');
  const installed = join(root, 'node_modules/.package-lock.json');
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync(lock).mtimeMs) return;
  console.log('Installing packages …');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  const code = await run(npm, ['ci', '--ignore-scripts', '--no-audit', '--no-fund', '--loglevel=error'], {
    shell: process.platform === 'win32',
  });
  if (code !== 0) fail('The packages could not be installed. Is the npm registry reachable?');
}

const children = new Set();

/** Starts a process that ends with this one. */
export function start(command, args, options = {}) {
  const child = spawn(command, args, { cwd: root, stdio: 'inherit', ...options });
  children.add(child);
  child.once('exit', () => children.delete(child));
  return child;
}

const endedBy = (signal, command, args) => `${signal} ended the command "${[command, ...args].join(' ')}".`;

/** Runs a command to its end and answers its exit code. */
export function run(command, args, options) {
  return new Promise((done) => {
    const child = start(command, args, options);
    child.once('error', () => done(127));
    child.once('exit', (code, signal) => {
      if (signal) console.error(endedBy(signal, command, args));
      done(code ?? 1);
    });
  });
}

/** Runs a command and answers its exit code with all that it printed, and the signal if one ended it. */
export function capture(command, args, options = {}) {
  return new Promise((done) => {
    const child = start(command, args, { ...options, stdio: ['ignore', 'pipe', 'pipe'] });
    let output = '';
    child.stdout.on('data', (text) => (output += text));
    child.stderr.on('data', (text) => (output += text));
    child.once('error', (error) => done({ code: 127, output: String(error) }));
    // Not on "exit": what it printed last may still be on its way.
    child.once('close', (code, signal) => {
      if (signal) output += `\n${endedBy(signal, command, args)}`;
      done({ code: code ?? 1, signal, output });
    });
  });
}

export function stopChildren() {
  for (const child of children) child.kill('SIGTERM');
}

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.on(signal, () => {
    stopChildren();
    process.exit(signal === 'SIGINT' ? 130 : 143);
  });
}
process.on('exit', stopChildren);

const isFree = (port) =>
  new Promise((done) => {
    const probe = createServer();
    probe.once('error', () => done(false));
    probe.listen(port, '127.0.0.1', () => probe.close(() => done(true)));
  });

/** The wanted port, or the next free one after it. */
export async function freePort(wanted) {
  for (let port = wanted; port < wanted + 100; port++) if (await isFree(port)) return port;
  return fail(`No free port between ${wanted} and ${wanted + 99}.`);
}

/** Starts the sandbox and answers its address once it is ready. */
export function startSandbox(args) {
  return new Promise((done) => {
    const sandbox = start(process.execPath, ['--import', 'tsx', 'sandbox/server.ts', ...args], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    let output = '';
    sandbox.stdout.on('data', (text) => {
      output += text;
      const address = /(http:\/\/\S+)\s*$/m.exec(output)?.[1];
      if (address) done({ address, sandbox });
    });
    sandbox.once('exit', (code) => fail(`The sandbox ended by itself${code ? ` (exit code ${code})` : ''}.`));
  });
}

export const guests = () => `
  Demo guests (password Sandbox-Pass1):
    dana.rivers@example.com   points, rewards, saved cards and past orders
    new.guest@example.com     a new account
  Card for paying: 4111 1111 1111 1111, any later expiry date, any three digits.
`;

/** The builder keeps a cache that bears no second builder beside it; with `CI` set it goes without. */
export const uncached = () => ({ env: { ...process.env, CI: '1' } });

export const ng = (...args) => ['node_modules/@angular/cli/bin/ng.js', ...args];
