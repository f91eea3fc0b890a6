import { defineConfig } from 'vitest/config';

// With `--coverage` the builder's own list runs src/test-setup.ts once for all spec files of a worker, and they would
// find the settings, the guest and the address of the file before. Named once more as what it is built to, it begins each.
export default defineConfig({
  test: {
    setupFiles: ['setup-test-setup.js'],
    // Newer versions of Node have a `localStorage` of their own, which would stay in the way of the window's.
    execArgv: process.allowedNodeEnvironmentFlags.has('--experimental-webstorage')
      ? ['--no-experimental-webstorage']
      : [],
  },
});
