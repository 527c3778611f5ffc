// Runs Jest, and what failed a second time, in a run of its own. Words after it go to Jest.
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { tellSecondTries } from './secondTries.mts';

const folder = mkdtempSync(join(tmpdir(), 'jest-'));
const report = join(folder, 'report.json');

function run(args) {
  const { status } = spawnSync(
    process.execPath,
    ['node_modules/jest/bin/jest.js', '--json', `--outputFile=${report}`, ...args],
    { stdio: 'inherit' },
  );
  return status ?? 1;
}

/** The files with a failed test, and those tests' names; none when Jest itself came to grief. */
function readFailures() {
  try {
    const { testResults } = JSON.parse(readFileSync(report, 'utf8'));
    return testResults
      .filter(({ status }) => status === 'failed')
      .map(({ name, assertionResults }) => {
        const failed = assertionResults.filter(({ status }) => status === 'failed');
        const file = relative('.', name);
        return {
          name,
          tests: failed.length > 0 ? failed.map(({ fullName }) => `${file}: ${fullName}`) : [file],
        };
      });
  } catch {
    return [];
  }
}

const args = process.argv.slice(2);
let status = run(args);
const failures = status === 0 ? [] : readFailures();
if (failures.length > 0) {
  console.error(`\nTrying again what failed: ${failures.length} files`);
  status = run(['--runTestsByPath', ...failures.map(({ name }) => name)]);
  if (status === 0) tellSecondTries(failures.flatMap(({ tests }) => tests));
}
rmSync(folder, { recursive: true });
process.exit(status);
