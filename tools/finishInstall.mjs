// Runs after every installation: puts the project's own Node before the machine's, gives the packages the mends in
// `patches`, and notes what they are made of.
import { execFileSync } from 'node:child_process';
import { existsSync, linkSync, readFileSync, rmSync } from 'node:fs';
import { resolve } from 'node:path';
import { noteInstalled } from './packages.mjs';

const OLDEST_NODE = 24;
const program = process.platform === 'win32' ? 'node.exe' : 'node';

function canRun(path) {
  try {
    execFileSync(resolve(path), ['--version'], { stdio: 'ignore' });
    return true;
  } catch {
    return false;
  }
}

/** npm's scripts look here first. Some versions of npm leave this link out. */
const link = `node_modules/.bin/${program}`;
rmSync(link, { force: true });
const { optionalDependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
const ownNode = Object.keys(optionalDependencies)
  .map((name) => `node_modules/${name}/bin/${program}`)
  .find(canRun);
if (ownNode) {
  linkSync(ownNode, link);
} else if (Number.parseInt(process.versions.node, 10) < OLDEST_NODE) {
  console.error(`The packages hold no Node for this machine. Install Node ${OLDEST_NODE} or newer.`);
  process.exit(1);
}

try {
  const node = existsSync(link) ? resolve(link) : process.execPath;
  execFileSync(node, ['node_modules/patch-package/index.js', '--error-on-fail'], { stdio: 'pipe' });
} catch ({ stdout, stderr }) {
  console.error(`${stdout}${stderr}`);
  process.exit(1);
}
noteInstalled();
