// `npm start`: the sandbox and the app, one address to open, and everything gone again with Ctrl-C.
import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { createInterface } from 'node:readline';
import { copyCanvasKit } from './canvasKit.mjs';
import { bundleFirst, createProgressLine } from './firstBundle.mjs';

const APP_PORT = 8081;
const SANDBOX_PORT = 8787;

async function freePort(wanted) {
  for (let port = wanted; port < wanted + 50; port += 1) {
    const free = await new Promise((resolve) => {
      const probe = createServer();
      probe.once('error', () => resolve(false));
      probe.listen(port, () => probe.close(() => resolve(true)));
    });
    if (free) return port;
  }
  throw new Error(`No free port from ${wanted} on`);
}

copyCanvasKit();

const sandboxPort = await freePort(SANDBOX_PORT);
const appPort = await freePort(APP_PORT);
const origin = `http://localhost:${sandboxPort}`;
const env = {
  ...process.env,
  SANDBOX_PORT: String(sandboxPort),
  SANDBOX_APP_ORIGIN: `http://localhost:${appPort}`,
  EXPO_NO_TELEMETRY: '1',
  EXPO_NO_DEPENDENCY_VALIDATION: '1',
  EXPO_NO_TYPESCRIPT_SETUP: '1',
  // One bundle for all. Otherwise every screen and sheet is bundled when it is first opened, which takes seconds.
  EXPO_NO_METRO_LAZY: '1',
  EXPO_PUBLIC_ENVIRONMENT: process.env.EXPO_PUBLIC_ENVIRONMENT ?? 'development',
  // What `npm start` was not told to use otherwise plays in the sandbox.
  EXPO_PUBLIC_API_URL: process.env.EXPO_PUBLIC_API_URL ?? `${origin}/api`,
  EXPO_PUBLIC_MPC_API_URL: process.env.EXPO_PUBLIC_MPC_API_URL ?? origin,
  EXPO_PUBLIC_CDN_URL: process.env.EXPO_PUBLIC_CDN_URL ?? origin,
  EXPO_PUBLIC_WEB_DOMAIN: process.env.EXPO_PUBLIC_WEB_DOMAIN ?? origin,
  EXPO_PUBLIC_ANALYTICS_ORIGIN: process.env.EXPO_PUBLIC_ANALYTICS_ORIGIN ?? origin,
  EXPO_PUBLIC_ANALYTICS_KEY: process.env.EXPO_PUBLIC_ANALYTICS_KEY ?? `dev_${'0'.repeat(44)}`,
};

let stopping = false;
const running = [];
const isWindows = process.platform === 'win32';

/** Runs a part of the whole in a process group of its own; when one part ends, all end. */
function run(name, command, args, onLine) {
  // Windows has no such groups: there, whatever a part has started ends with it, and Ctrl-C reaches no hidden window.
  const apart = { detached: !isWindows, windowsHide: true };
  const child = spawn(command, args, { env, stdio: ['ignore', 'pipe', 'pipe'], ...apart });
  running.push(child);
  for (const stream of [child.stdout, child.stderr]) createInterface({ input: stream }).on('line', onLine);
  child.on('exit', (code) => {
    if (stopping) return;
    console.error(`The ${name} stopped by itself (exit code ${code}).`);
    stop(1);
  });
}

function end(signal) {
  for (const child of running) {
    try {
      if (isWindows) child.kill();
      else process.kill(-child.pid, signal);
    } catch {}
  }
}

function stop(code) {
  if (stopping) return;
  stopping = true;
  end('SIGTERM');
  const ended = Promise.all(
    running.map((child) =>
      child.exitCode === null && child.signalCode === null
        ? new Promise((resolve) => child.once('exit', resolve))
        : undefined,
    ),
  );
  const patience = new Promise((resolve) => setTimeout(resolve, 4000));
  void Promise.race([ended, patience]).then(() => process.exit(code));
}
// Whatever it ends by, nothing stays behind.
process.on('exit', () => end('SIGKILL'));
// SIGHUP comes when the terminal is closed.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => stop(0));
// Where somebody ends npm by its id, no signal comes from there.
const { ppid } = process;
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid !== ppid && stop(0), 1000).unref();

run(
  'sandbox',
  process.execPath,
  ['--disable-warning=MODULE_TYPELESS_PACKAGE_JSON', 'sandbox/main.ts'],
  (line) => {
    if (!line.includes('listening on')) console.log(line);
  },
);

const progress = createProgressLine();

async function announce() {
  const address = `http://localhost:${appPort}`;
  const isBundled = await bundleFirst(address, progress.show).catch(() => false);
  progress.clear();
  if (stopping) return;
  // The server stays up: it bundles again as soon as the fault is mended.
  const state = isBundled ? 'Nuvra is ready. Open' : 'The app could not be bundled. Mend that, then open';
  // The README names the usual one.
  const sandboxPage =
    sandboxPort === SANDBOX_PORT
      ? ''
      : `  Port ${SANDBOX_PORT} is taken: the sandbox’s page is at  ${origin}\n\n`;
  console.log(`\n  ${state}  ${address}\n\n${sandboxPage}  Ctrl-C stops everything.\n`);
}

console.log('\n  Starting Nuvra. The first time, this takes a minute or two.\n');
let isListening = false;
const banner =
  /^\s*$|Starting project|Starting Metro|Waiting on|Logs for your project|TypeScript|^.*Bundled|^.*Bundling/;
/** What the bundler remarks on other people's packages, and resolves by itself. */
const packageRemarks =
  /node_modules.*(invalid package\.json configuration|defined in "exports"|not listed in the "exports")/;
run('app', process.execPath, ['node_modules/expo/bin/cli', 'start', '--port', String(appPort)], (line) => {
  if (!isListening && /Waiting on http/.test(line)) {
    isListening = true;
    void announce();
  } else if (!banner.test(line) && !packageRemarks.test(line)) {
    progress.clear();
    console.log(line);
  }
});
