/**
 * `npm run sweep`: opens every screen with something wrong in an answer, once for each field and each way in which it
 * can be wrong, and tells what takes a screen down. It uses all cores. Words after `--` choose screens: "sports/home",
 * "guest", "sheet". `SWEEP_WORKERS=2` leaves the other cores to others.
 */
import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, openSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { tellFaults } from './sweepFaults.mts';
import { countWorkers } from './workers.js';

const MOST_CRASHES = 5;

const words = process.argv.slice(2);
const folder = mkdtempSync(join(tmpdir(), 'sweep-'));
const log = join(folder, 'log');
const begunAt = Date.now();

const runProcess = () =>
  new Promise((resolve) => {
    const test = 'jest/android/sweep/sweep.test.ts';
    const args = ['node_modules/jest/bin/jest.js', '--runInBand', '--runTestsByPath', test];
    const env = { ...process.env, SWEEP_FOLDER: folder, SWEEP_WORDS: JSON.stringify(words) };
    const output = openSync(log, 'a');
    spawn(process.execPath, args, { env, stdio: ['ignore', output, output] }).on('exit', resolve);
  });

let crashes = 0;
async function work() {
  // A process that has grown too big ends before all is done.
  while (!existsSync(join(folder, 'done')) && crashes < MOST_CRASHES)
    if ((await runProcess()) !== 0) crashes += 1;
}

const reports = new Map();
const claims = () => readdirSync(folder).filter((name) => /^\d+$/.test(name));

function readReports() {
  for (const claim of claims()) {
    const file = join(folder, claim, 'report.json');
    if (reports.has(claim) || !existsSync(file)) continue;
    const report = JSON.parse(readFileSync(file, 'utf8'));
    reports.set(claim, report);
    const { page, who, alterations, drawings, faults } = report;
    console.log(
      `${page} (${who}): ${alterations} alterations, ${drawings} drawings, ${faults.length} faults`,
    );
  }
}

const watch = setInterval(readReports, 1000);
const workers = Number(process.env.SWEEP_WORKERS) || countWorkers();
await Promise.all(Array.from({ length: workers }, work));
clearInterval(watch);
readReports();

const all = [...reports.values()];
const faults = all.flatMap((report) => report.faults);
const sum = (name) => all.reduce((total, report) => total + report[name], 0);
const unfinished = claims().length - all.length;
tellFaults(faults);
console.log(
  `\n${all.length} screens, ${sum('alterations')} alterations in ${sum('drawings')} drawings and ` +
    `${Math.round((Date.now() - begunAt) / 60_000)} minutes: ${faults.length} faults.`,
);
if (sum('missed') > 0) console.log(`${sum('missed')} alterations were in answers that came only once.`);
if (unfinished > 0 || all.length === 0) console.log(`${unfinished} screens could not be swept: see ${log}`);
else rmSync(folder, { recursive: true });
process.exit(faults.length + unfinished > 0 || all.length === 0 ? 1 : 0);
