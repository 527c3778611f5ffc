/**
 * `npm run storm -- --from 1 --runs 1000`: moves money through the app while the network does its worst, once for each
 * of these seeds, on all cores, and tells which runs went wrong. Words choose journeys: `withdrawal`, "cash send". The
 * same seed and journey meet the same faults again, and with `--at` the same prices. `STORM_WORKERS=2` leaves the other
 * cores to others.
 */
import { spawn } from 'node:child_process';
import { mkdtempSync, openSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { countWorkers } from './workers.js';

/** A run takes some seconds. */
const LONGEST_RUN_MS = 5 * 60_000;

const { values, positionals: words } = parseArgs({
  allowPositionals: true,
  options: {
    from: { type: 'string', default: '1' },
    runs: { type: 'string', default: '100' },
    at: { type: 'string', default: '' },
  },
});
const runs = Number(values.runs);
const folder = mkdtempSync(join(tmpdir(), 'storm-'));
const log = join(folder, 'log');
const begunAt = Date.now();

/** Each run has a file: the id of the process that does it, and then its report. */
const files = () => readdirSync(folder).filter((name) => name !== 'log');
function readRun(seed) {
  try {
    return JSON.parse(readFileSync(join(folder, seed), 'utf8'));
  } catch {
    // It is just being written.
    return 0;
  }
}

const told = new Set();
let failures = 0;
function tellRuns() {
  for (const seed of files()) {
    if (told.has(seed)) continue;
    const run = readRun(seed);
    if (typeof run === 'number') {
      const isHanging = Date.now() - statSync(join(folder, seed)).mtimeMs > LONGEST_RUN_MS;
      if (isHanging) workers.get(run)?.kill('SIGKILL');
      continue;
    }
    told.add(seed);
    if (run.wrong.length > 0) failures += 1;
    else if (runs > 1) continue;
    const { journey = words.join(' '), begunAt, story, wrong } = run;
    const at = begunAt ? ` --at ${begunAt}` : '';
    console.log(`\nSeed ${seed}, ${journey}: npm run storm -- --from ${seed} --runs 1${at} "${journey}"`);
    // Each page that the person saw has a line, too: too many, unless this run is the only one.
    const isTold = (line) => runs === 1 || !/^\d+ s: \|/.test(line);
    for (const line of story.filter(isTold)) console.log(`    ${line}`);
    for (const line of wrong) console.log(`  - ${line}`);
    if (runs > 1) console.log(`    All pages: ${join(folder, seed)}`);
  }
}

/** The processes at work, by their id. */
const workers = new Map();

const runProcess = () =>
  new Promise((resolve) => {
    const test = 'src/shell/storm/storm.test.ts';
    const args = ['node_modules/jest/bin/jest.js', '--runInBand', '--runTestsByPath', test];
    const env = {
      ...process.env,
      STORM_FOLDER: folder,
      STORM_FROM: values.from,
      STORM_RUNS: values.runs,
      STORM_AT: values.at,
      STORM_WORDS: JSON.stringify(words),
    };
    const output = openSync(log, 'a');
    const worker = spawn(process.execPath, args, { env, stdio: ['ignore', output, output] });
    workers.set(worker.pid, worker);
    worker.on('exit', () => {
      workers.delete(worker.pid);
      // What it has not finished took it down.
      for (const seed of files().filter((one) => readRun(one) === worker.pid)) {
        const wrong = [`the run crashed or did not end: see ${log}`];
        writeFileSync(join(folder, seed), JSON.stringify({ story: [], wrong }));
      }
      resolve();
    });
  });

async function work() {
  // A process that has grown too big ends before all is done; one that does nothing would never.
  for (let before = -1; before < files().length && files().length < runs; ) {
    before = files().length;
    await runProcess();
  }
}

const watch = setInterval(tellRuns, 1000);
const most = Number(process.env.STORM_WORKERS) || countWorkers();
await Promise.all(Array.from({ length: Math.min(most, runs) }, work));
clearInterval(watch);
tellRuns();

const minutes = Math.round((Date.now() - begunAt) / 60_000);
console.log(`\n${told.size} runs in ${minutes} minutes: ${failures} went wrong.`);
const isWhole = told.size === runs;
if (!isWhole) console.log(`${runs - told.size} could not be made: see ${log}`);
else if (failures === 0) rmSync(folder, { recursive: true });
process.exit(failures > 0 || !isWhole ? 1 : 0);
