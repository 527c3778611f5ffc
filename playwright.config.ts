import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';

export default defineConfig({
  testDir: 'e2e',
  outputDir: process.env.E2E_OUTPUT ?? 'test-results/last',
  // Every run has its limits, so that no browser stays open.
  timeout: 180_000,
  globalTimeout: 60 * 60_000,
  expect: { timeout: 20_000 },
  // No test shares anything with another.
  fullyParallel: true,
  // More than a core each: a browser draws without a graphics card here.
  workers: Math.max(3, Math.floor(availableParallelism() * 0.75)),
  forbidOnly: true,
  // What fails once and then passes is a fault to be found, not a reason to turn a change away.
  retries: 1,
  reporter: [['list'], ['./e2e/secondTries.ts']],
  use: {
    viewport: { width: 390, height: 844 },
    // A browser without a graphics card draws four pixels for each point. That is only for pictures.
    deviceScaleFactor: process.env.E2E_PICTURES === 'none' ? 1 : 2,
    hasTouch: true,
    isMobile: true,
    actionTimeout: 30_000,
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: process.env.CHROMIUM,
      args: [
        '--disable-quic',
        '--no-first-run',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        // No page is open for long: compiling its code a second time, to be fast, costs more than it brings.
        '--js-flags=--no-turbofan --no-maglev',
      ],
    },
  },
});
