import { defineConfig } from '@playwright/test';

const appPort = process.env.E2E_APP_PORT ?? '8798';
const sandboxPort = process.env.SANDBOX_PORT ?? '8797';

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results',
  // Every run has its limits, so that no browser stays open.
  timeout: 60_000,
  globalTimeout: 25 * 60_000,
  expect: { timeout: 10_000 },
  workers: 3,
  forbidOnly: true,
  reporter: 'list',
  use: {
    baseURL: `http://localhost:${appPort}`,
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    isMobile: true,
    actionTimeout: 15_000,
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: process.env.CHROMIUM,
      args: [
        '--disable-quic',
        '--no-first-run',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
      ],
    },
  },
  webServer: [
    {
      command: 'node --disable-warning=MODULE_TYPELESS_PACKAGE_JSON sandbox/main.ts',
      url: `http://localhost:${sandboxPort}/`,
      env: { SANDBOX_PORT: sandboxPort },
    },
    { command: 'node e2e/serve.ts', url: `http://localhost:${appPort}/`, env: { E2E_APP_PORT: appPort } },
  ],
});
