// `npm test`: types, lint, format, what the READMEs list, then all unit and component tests. Words after `--` go to
// Jest.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { runTogether } from './together.mjs';

/**
 * Compiling the tests joins these checks only while `.cache/jest` doesn't exist; otherwise the
 * empty array adds no entry.
 */
const failed = await runTogether([
  ['types', ['node_modules/typescript/bin/tsc', '--noEmit']],
  ['lint and format', ['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings']],
  ['time on the screen', ['lint/drawnTime.mjs']],
  ['what is drawn anew', ['lint/keptDrawing.mjs']],
  ['order of the features', ['tools/featureOrder.mjs']],
  ['texts', ['tools/gatherTexts.mjs', '--check']],
  ['map of the core', ['tools/coreMap.mjs']],
  ['list of settings', ['tools/settings.mjs']],
  ['one name for one thing', ['tools/exportNames.mjs']],
  ...(existsSync('.cache/jest') ? [] : [['compiling the tests', ['jest/compile/run.mjs']]]),
]);
// Jest starts only when no check has failed, so a type error ends the run without the tests.
if (failed.length === 0) {
  console.log('unit and component tests …');
  const { status } = spawnSync(process.execPath, ['tools/jest.mjs', ...process.argv.slice(2)], {
    stdio: 'inherit',
  });
  // When a signal ends Jest, `status` is null, which counts as a failure here, too.
  if (status !== 0) failed.push('tests');
}
// The list names either checks or the tests, never both.
if (failed.length > 0) {
  console.error(`\nFailed: ${failed.join(', ')}`);
  process.exit(1);
}
