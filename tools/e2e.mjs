// `npm run e2e`: builds the web app for tests and walks it in a real browser against the sandbox.
// Words after `--` go to Playwright; `--built` as the first word takes the last build again.
import { spawnSync } from 'node:child_process';
import { findChromium } from './chromium.mjs';

const APP_PORT = 8798;
const SANDBOX_PORT = 8797;
const origin = `http://localhost:${SANDBOX_PORT}`;
const env = {
  ...process.env,
  CI: '1',
  CHROMIUM: findChromium(),
  EXPO_NO_TELEMETRY: '1',
  E2E_APP_PORT: String(APP_PORT),
  SANDBOX_PORT: String(SANDBOX_PORT),
  EXPO_PUBLIC_API_URL: `${origin}/api`,
  EXPO_PUBLIC_MPC_API_URL: origin,
  EXPO_PUBLIC_CDN_URL: `${origin}/cdn`,
  EXPO_PUBLIC_WEB_DOMAIN: origin,
  // The kit's gallery is part of test builds, never of the product.
  EXPO_PUBLIC_GALLERY: '1',
};

function run(file, args, minutes) {
  const { status, error } = spawnSync(process.execPath, [file, ...args], {
    stdio: 'inherit',
    env,
    timeout: minutes * 60_000,
  });
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
}

const words = process.argv.slice(2);
if (words[0] === '--built') words.shift();
else run('node_modules/expo/bin/cli', ['export', '--platform', 'web', '--output-dir', 'dist/e2e'], 15);
run('node_modules/@playwright/test/cli.js', ['test', ...words], 30);
