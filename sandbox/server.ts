import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { createSandbox } from './app.ts';

const DEFAULT_PORT = 4300;

function stop(sentence: string): never {
  console.error(sentence);
  process.exit(1);
}

function options() {
  try {
    const { values } = parseArgs({
      options: { port: { type: 'string' }, site: { type: 'string' }, home: { type: 'string' } },
    });
    const port = Number(values.port ?? DEFAULT_PORT);
    if (Number.isInteger(port) && port >= 0 && port < 65_536) {
      return { port, home: values.home, ...(values.site && { site: resolve(values.site) }) };
    }
  } catch {
    // An unknown flag gets the same answer as a port that is none.
  }
  return stop('Usage: sandbox/server.ts [--port NUMBER] [--site FOLDER] [--home HOST]');
}

for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => process.exit(0));
// A spec that broke off can't stop its sandbox any more, and the test run would wait for it forever.
process.once('disconnect', () => process.exit(0));
if (process.connected === false) process.exit(0);

const chosen = options();
try {
  const { address } = await createSandbox(chosen);
  console.log(`Sandbox ready at ${address}`);
} catch (failure) {
  const { code, message } = failure as NodeJS.ErrnoException;
  stop(
    code === 'EADDRINUSE'
      ? `Port ${chosen.port} is taken: end the program that uses it, or choose another port with --port.`
      : `The sandbox could not start: ${message}`,
  );
}
