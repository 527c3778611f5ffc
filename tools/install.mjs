// Installs the packages when they are missing or the lock file has changed. Runs on any Node from 20 on, and as a
// script of its own before the others: a shell that has found the machine's Node once keeps it, and the others need
// the project's own.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';

const stamp = 'node_modules/.installed-lock';
const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
const isInstalled = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted;

const turn = '.cache/installing';

/** Says who is installing in this folder; one that was broken off is no longer there. */
function isTaken() {
  try {
    process.kill(Number(readFileSync(turn, 'utf8')), 0);
    return true;
  } catch {
    rmSync(turn, { force: true });
    return false;
  }
}

/** Two scripts that are started together would delete each other's packages. */
async function takeTurn() {
  mkdirSync('.cache', { recursive: true });
  for (;;) {
    try {
      writeFileSync(turn, String(process.pid), { flag: 'wx' });
      return;
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
      if (isTaken()) await wait(500);
    }
  }
}

if (!isInstalled()) {
  await takeTurn();
  try {
    if (!isInstalled()) install();
  } finally {
    rmSync(turn, { force: true });
  }
} else {
  // A mend may be newer than the packages.
  await import('./patchPackages.mjs');
}

function install() {
  console.log('Installing packages (once; takes a minute or two) …');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  execFileSync(npm, ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  writeFileSync(stamp, wanted);
}
