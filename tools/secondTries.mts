import { appendFileSync } from 'node:fs';

/**
 * Tells which tests passed only when they were tried again. They don't fail the run, but each one is a fault, of the
 * app or of the test. `SECOND_TRIES` names the file in which a longer run gathers them for its end.
 */
export function tellSecondTries(names: readonly string[]): void {
  if (names.length === 0) return;
  const list = names.map((name) => `  ${name}\n`).join('');
  console.log(`\nPassed only on the second try:\n${list}`);
  if (process.env.SECOND_TRIES) appendFileSync(process.env.SECOND_TRIES, list);
}
