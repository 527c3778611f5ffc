// Installs the packages when they are missing, or others than the lock file and the mends ask for. Runs on any Node from
// 20 on, and as a script of its own before the others: a shell that has found the machine's Node once keeps it, and the
// others need the project's own.
import { spawn } from 'node:child_process';
import { mkdirSync, renameSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { areInstalled } from './packages.mjs';

/** Whoever installs touches this file all the time: two scripts at once would delete each other's packages. */
const turn = '.cache/installing';
const TOUCHED_MS = 1000;
const BROKEN_OFF_MS = 6000;

async function takeTurn() {
  mkdirSync('.cache', { recursive: true });
  let lastTouch;
  let seenAt = 0;
  for (;;) {
    try {
      writeFileSync(turn, '', { flag: 'wx' });
      return;
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
    }
    if (!seenAt) console.log('The packages are being installed already. Waiting …');
    const touch = statSync(turn, { throwIfNoEntry: false })?.mtimeMs;
    if (touch !== lastTouch || !seenAt) [lastTouch, seenAt] = [touch, performance.now()];
    else if (performance.now() - seenAt > BROKEN_OFF_MS) rmSync(turn, { force: true });
    await wait(500);
  }
}

/** Ends with the exit code. */
function runNpm(args) {
  const { npm_execpath: npm, npm_node_execpath: node = process.execPath } = process.env;
  // Without a shell in between, it ends when it is told to.
  const running = npm?.endsWith('npm-cli.js')
    ? spawn(node, [npm, ...args], { stdio: 'inherit' })
    : spawn('npm', args, { stdio: 'inherit', shell: process.platform === 'win32' });
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => running.kill('SIGKILL'));
  return new Promise((resolve, reject) => {
    running.once('error', reject);
    running.once('exit', resolve);
  });
}

async function install() {
  console.log('Installing packages (once; takes a minute or two) …');
  // Windows deletes no program that runs, but it moves one.
  if (process.platform === 'win32' && process.execPath.includes('node_modules')) {
    renameSync(process.execPath, `.cache/node-${process.pid}.exe`);
  }
  // All packages are needed, whatever a person's settings leave out, and none needs a script of its own.
  const all = [
    '--include=dev',
    '--include=optional',
    '--include=peer',
    '--legacy-peer-deps=false',
    '--engine-strict=false',
  ];
  const quietly = ['--ignore-scripts', '--no-audit', '--no-fund', '--loglevel=error'];
  const status = await runNpm(['ci', ...all, ...quietly]);
  if (status !== 0) process.exit(status ?? 1);
  await import('./finishInstall.mjs');
}

if (!areInstalled()) {
  await takeTurn();
  const touching = setInterval(() => utimesSync(turn, new Date(), new Date()), TOUCHED_MS);
  process.on('exit', () => rmSync(turn, { force: true }));
  if (!areInstalled()) await install();
  clearInterval(touching);
}
