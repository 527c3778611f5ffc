// `npm test`: types, lint, format, the order of the features, then all unit and component tests. Words after `--` go to Jest.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';

const steps = [
  ['types', 'node_modules/typescript/bin/tsc', ['--noEmit']],
  ['lint and format', 'node_modules/@biomejs/biome/bin/biome', ['check', '--error-on-warnings']],
  ['order of the features', 'tools/featureOrder.mjs', []],
  ...(existsSync('.cache/jest') ? [] : [['compiling the tests', 'jest/compile/run.mjs', []]]),
  ['tests', 'tools/jest.mjs', process.argv.slice(2)],
];
for (const [name, file, args] of steps) {
  const { status } = spawnSync(process.execPath, [file, ...args], { stdio: 'inherit' });
  if (status !== 0) {
    console.error(`\nFailed: ${name}`);
    process.exit(status ?? 1);
  }
}
