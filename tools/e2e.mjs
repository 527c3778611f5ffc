// `npm run e2e`: walks the built web app in a real browser. Any number of runs can go side by side.
// Words after `--` choose tests: a file by its name, else tests by their titles. From the first option on (`-g`,
// `--workers`) everything goes to Playwright. `--built` takes the last build, whatever has been edited since.
import { spawnSync } from 'node:child_process';
import { removeOlderThan, takeTestBuild } from './builtApp.mjs';
import { findChromium } from './chromium.mjs';
import { findFiles } from './findFiles.mjs';

const RESULTS = 'test-results';

const given = process.argv.slice(2);
const args = given.filter((word) => word !== '--built');
const firstOption = args.findIndex((word) => word.startsWith('-'));
const words = firstOption < 0 ? args : args.slice(0, firstOption);
const specs = findFiles('e2e/**/*.spec.ts');
const namesFile = (word) => specs.some((file) => file.includes(word.replace(/:\d+$/, '')));
// Playwright looks for `--grep` in the file's name and the title, so it serves for words of both kinds.
const choice = words.every(namesFile) ? words : ['--grep', words.join('|')];

// Pictures are for whoever works on a screen. All of them would take a quarter of the whole run.
const E2E_PICTURES = process.env.E2E_PICTURES ?? (words.length === 0 ? 'none' : undefined);
const CHROMIUM = findChromium();
const E2E_BUILD = await takeTestBuild({ takeLast: given.includes('--built') });
removeOlderThan(RESULTS, 24);
const E2E_OUTPUT = `${RESULTS}/${new Date().toISOString().slice(0, 19).replaceAll(':', '-')}-${process.pid}`;
const { status, error } = spawnSync(
  process.execPath,
  ['node_modules/@playwright/test/cli.js', 'test', ...choice, ...args.slice(words.length)],
  {
    stdio: 'inherit',
    env: { ...process.env, CI: '1', CHROMIUM, E2E_BUILD, E2E_OUTPUT, ...(E2E_PICTURES && { E2E_PICTURES }) },
    timeout: 60 * 60_000,
  },
);
console.log(error?.message ?? `Pictures and traces of this run: ${E2E_OUTPUT}`);
process.exit(status ?? 1);
