/** Gives the screens wrong answers: a part of them with all other tests, every one in `npm run sweep`. */
import { sweepPages, sweepPart } from './runs';

const { SWEEP_FOLDER, SWEEP_WORDS = '[]', SWEEP_SEED = String(Date.now() % 1e6) } = process.env;

const HOURS = 3_600_000;

if (SWEEP_FOLDER) {
  test('the sweep', () => sweepPages(SWEEP_FOLDER, JSON.parse(SWEEP_WORDS)), 12 * HOURS);
} else {
  test('no wrong answer takes a screen down', async () => {
    process.stderr.write(`A part of the sweep: SWEEP_SEED=${SWEEP_SEED}\n`);
    const lines = (await sweepPart(Number(SWEEP_SEED))).map(
      ({ page, who, answer, field, how, thrown, at }) =>
        `${page} (${who}): ${answer}, ${field} ${how}\n    ${thrown} ${at}`,
    );
    if (lines.length > 0) throw new Error(`SWEEP_SEED=${SWEEP_SEED}\n${lines.join('\n')}`);
  });
}
