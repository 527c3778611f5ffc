// `npm run bench`: measures what must stay fast and prints the figures. Nothing fails on a slow machine.
// Each folder in bench/ is a case; words after `--` choose some. Its `run.mjs` opens the built app, or a page of its
// own that is bundled like it, in a real browser.
import { spawn, spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { cpus, loadavg, tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { chromium } from '@playwright/test';
import { WebSocketServer } from 'ws';
import { serveBuild } from '../e2e/serve.ts';
import { BACKEND, buildWebApp } from './builtApp.mjs';
import { findChromium } from './chromium.mjs';

const LONGEST_RUN_MS = 10 * 60_000;

const cases = readdirSync('bench').filter((name) => !name.includes('.'));
const words = process.argv.slice(2);
const chosen = words.length > 0 ? cases.filter((name) => words.includes(name)) : cases;
if (chosen.length === 0) throw new Error(`There is no such case. These are: ${cases.join(', ')}`);

const folder = mkdtempSync(join(tmpdir(), 'nuvra-bench-'));
const bundles = new Map();

/** The page's script, built once. */
function bundle(entry) {
  const known = bundles.get(entry);
  if (known) return known;
  const file = join(folder, `${bundles.size}.js`);
  const options = ['--platform', 'web', '--dev', 'false', '--entry-file', entry, '--bundle-output', file];
  const { status, output } = spawnSync(
    process.execPath,
    ['node_modules/expo/bin/cli', 'export:embed', ...options],
    { env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' }, timeout: LONGEST_RUN_MS },
  );
  if (status !== 0) throw new Error(`${entry} cannot be built:\n${output?.join('')}`);
  const script = readFileSync(file);
  bundles.set(entry, script);
  return script;
}

// Every socket that the page opens, to whatever address, is the case's own.
const PAGE = `<!doctype html><meta charset="utf-8"><title>bench</title><body><script>
  const Socket = WebSocket;
  WebSocket = class extends Socket { constructor() { super('ws://' + location.host); } };
</script><script src="/page.js"></script>`;

/** A sandbox on a free port, in a process of its own, so that its work delays nothing that is measured here. */
async function startSandbox() {
  const args = ['--disable-warning=MODULE_TYPELESS_PACKAGE_JSON', 'bench/sandbox.mjs'];
  const running = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] });
  process.once('exit', () => running.kill());
  const origin = await new Promise((resolve, reject) => {
    running.once('exit', () => reject(new Error('The sandbox does not start.')));
    createInterface({ input: running.stdout }).on('line', (line) => {
      const [, found] = /listening on (http:\S+)/.exec(line) ?? [];
      if (found) resolve(found);
    });
  });
  return { origin, stop: () => running.kill() };
}

const sandbox = await startSandbox();
// The browser finds the sandbox where the app looks for its backend. A proxy would be measured too.
const browserArgs = [
  `--host-resolver-rules=MAP ${new URL(BACKEND).host} 127.0.0.1:${new URL(sandbox.origin).port}`,
];
const browser = await chromium.launch({ executablePath: findChromium(), args: browserArgs });
const servers = [];
const deadline = setTimeout(() => {
  console.error('The measurements take too long.');
  process.exit(1);
}, LONGEST_RUN_MS);

async function listen(server) {
  servers.push(server);
  await new Promise((resolve) => server.listen(0, resolve));
  return `http://localhost:${server.address().port}`;
}

/** Opens a page of a case. `onSocket` gets the other end of every socket that it opens. */
async function openPage(entry, { query = '', onSocket = () => {} } = {}) {
  const script = bundle(entry);
  const server = createServer((request, response) => {
    const isScript = request.url === '/page.js';
    response.writeHead(200, {
      'content-type': isScript ? 'text/javascript' : 'text/html',
      // An isolated page has the finer clock.
      'cross-origin-opener-policy': 'same-origin',
      'cross-origin-embedder-policy': 'require-corp',
    });
    response.end(isScript ? script : PAGE);
  });
  new WebSocketServer({ server }).on('connection', onSocket);
  const address = await listen(server);
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  page.on('pageerror', (error) => console.error(error));
  await page.goto(`${address}/?${query}`);
  return page;
}

let app;

/** The built app's address, with a sandbox behind it. */
async function serveApp() {
  if (!app) {
    const build = join(folder, 'app');
    buildWebApp(build);
    app = await listen(createServer((request, response) => serveBuild(build, request, response)));
  }
  return { app, sandbox: sandbox.origin };
}

try {
  for (const name of chosen) {
    deadline.refresh();
    console.log(`\n${name}`);
    const { default: run } = await import(`../bench/${name}/run.mjs`);
    await run({
      openPage: (entry, options) => openPage(`bench/${name}/${entry}`, options),
      serveApp,
      browser,
      browserArgs,
      print: (line) => console.log(`  ${line}`),
    });
  }
  const [load = 0] = loadavg();
  if (load > cpus().length) {
    console.log(
      `\nThe machine was busy (load ${load.toFixed(0)} on ${cpus().length} cores): expect less on a quiet one.`,
    );
  }
} finally {
  clearTimeout(deadline);
  await browser.close();
  sandbox.stop();
  for (const server of servers) {
    server.closeAllConnections();
    server.close();
  }
  rmSync(folder, { recursive: true, force: true });
}
