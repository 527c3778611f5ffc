// The web app as people get it, beside a sandbox: what browser tests walk and measurements open.
import { spawn, spawnSync } from 'node:child_process';
import { setTimeout as wait } from 'node:timers/promises';
import { findChromium } from './chromium.mjs';

const APP_PORT = 8798;
const SANDBOX_PORT = 8797;
export const APP_ADDRESS = `http://localhost:${APP_PORT}`;
export const SANDBOX_ADDRESS = `http://localhost:${SANDBOX_PORT}`;

export const environment = {
  ...process.env,
  CI: '1',
  CHROMIUM: findChromium(),
  EXPO_NO_TELEMETRY: '1',
  E2E_APP_PORT: String(APP_PORT),
  SANDBOX_PORT: String(SANDBOX_PORT),
  EXPO_PUBLIC_API_URL: `${SANDBOX_ADDRESS}/api`,
  EXPO_PUBLIC_MPC_API_URL: SANDBOX_ADDRESS,
  EXPO_PUBLIC_CDN_URL: SANDBOX_ADDRESS,
  EXPO_PUBLIC_WEB_DOMAIN: SANDBOX_ADDRESS,
};

/** Runs one of the project's programs; when it fails, so does this one. */
export function run(file, args, { minutes, env = environment, stdio = 'inherit' }) {
  const { status, error, output } = spawnSync(process.execPath, [file, ...args], {
    stdio,
    env,
    timeout: minutes * 60_000,
  });
  if (status === 0) return;
  console.error(error?.message ?? output?.join('') ?? '');
  process.exit(status ?? 1);
}

export function buildWebApp(folder, { settings = {}, stdio } = {}) {
  const args = ['export', '--platform', 'web', '--output-dir', folder];
  run('node_modules/expo/bin/cli', args, { minutes: 15, env: { ...environment, ...settings }, stdio });
}

/** Serves a build and its sandbox; returns how to end both. */
export async function serveWebApp(folder) {
  const env = { ...environment, E2E_BUILD: folder };
  const servers = ['sandbox/main.ts', 'e2e/serve.ts'].map((file) =>
    spawn(process.execPath, ['--disable-warning=MODULE_TYPELESS_PACKAGE_JSON', file], {
      env,
      stdio: 'ignore',
    }),
  );
  const stop = () => servers.forEach((server) => void server.kill());
  for (const address of [SANDBOX_ADDRESS, APP_ADDRESS]) {
    const isThere = () =>
      fetch(address).then(
        ({ ok }) => ok,
        () => false,
      );
    for (let tries = 0; !(await isThere()); tries += 1) {
      if (tries > 150 || servers.some(({ exitCode }) => exitCode !== null)) {
        stop();
        throw new Error(`${address} does not answer.`);
      }
      await wait(200);
    }
  }
  return stop;
}
