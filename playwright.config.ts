import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';

export default defineConfig({
  testDir: 'journeys',
  testMatch: '**/*.spec.ts',
  fullyParallel: true,
  workers: Math.min(availableParallelism(), 4), // a browser without a core of its own is too slow for its journey
  forbidOnly: !!process.env.CI,
  timeout: 120_000,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    launchOptions: {
      executablePath: process.env.CHROMIUM_PATH,
      // Whatever a journey forgets to answer, no request leaves the machine.
      args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE *.localhost, EXCLUDE 127.0.0.1'],
    },
    contextOptions: { reducedMotion: 'reduce' },
    timezoneId: 'America/New_York', // the demo stores' zone, so that a journey reads like a guest's day
    trace: 'retain-on-failure',
  },
});
