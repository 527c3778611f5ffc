// `npm start`: the sandbox and the app, one address to open, and everything gone again with Ctrl-C.
import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { createInterface } from 'node:readline';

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

const sandboxPort = await freePort(SANDBOX_PORT);
const appPort = await freePort(APP_PORT);
const origin = `http://localhost:${sandboxPort}`;
const env = {
  ...process.env,
  SANDBOX_PORT: String(sandboxPort),
  EXPO_NO_TELEMETRY: '1',
  EXPO_NO_DEPENDENCY_VALIDATION: '1',
  EXPO_NO_TYPESCRIPT_SETUP: '1',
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

/** Runs a part of the whole in a process group of its own; when one part ends, all end. */
function run(name, command, args, onLine) {
  const child = spawn(command, args, { env, stdio: ['ignore', 'pipe', 'pipe'], detached: true });
  running.push(child);
  for (const stream of [child.stdout, child.stderr]) createInterface({ input: stream }).on('line', onLine);
  child.on('exit', (code) => {
    if (stopping) return;
    console.error(`The ${name} stopped by itself (exit code ${code}).`);
    stop(1);
  });
}

function stop(code) {
  if (stopping) return;
  stopping = true;
  for (const child of running) {
    try {
      process.kill(-child.pid, 'SIGTERM');
    } catch {}
  }
  const ended = Promise.all(
    running.map((child) =>
      child.exitCode === null && child.signalCode === null
        ? new Promise((resolve) => child.once('exit', resolve))
        : undefined,
    ),
  );
  const patience = setTimeout(() => {
    for (const child of running) {
      try {
        process.kill(-child.pid, 'SIGKILL');
      } catch {}
    }
  }, 4000);
  void ended.then(() => {
    clearTimeout(patience);
    process.exit(code);
  });
}
process.on('SIGINT', () => stop(0));
process.on('SIGTERM', () => stop(0));

run(
  'sandbox',
  process.execPath,
  ['--disable-warning=MODULE_TYPELESS_PACKAGE_JSON', 'sandbox/main.ts'],
  (line) => {
    if (!line.includes('listening on')) console.log(line);
  },
);

let ready = false;
const banner =
  /^\s*$|Starting project|Starting Metro|Waiting on|Logs for your project|TypeScript|^.*Bundled|^.*Bundling/;
run('app', process.execPath, ['node_modules/expo/bin/cli', 'start', '--port', String(appPort)], (line) => {
  if (!ready && /Waiting on http/.test(line)) {
    ready = true;
    console.log(`\n  Nuvra is ready. Open  http://localhost:${appPort}\n\n  Ctrl-C stops everything.\n`);
  } else if (!banner.test(line)) {
    console.log(line);
  }
});
