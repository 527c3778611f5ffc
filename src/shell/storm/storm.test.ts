import { existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { allowConsole } from '@test/console';
import { JOURNEYS } from './journeys';
import { runStorm } from './storm';

/**
 * Storms in which money once left twice, or could never leave again, and what did it. With another list of mishaps they
 * meet others: then look for new seeds. `npm run storm` has all other storms.
 */
const KNOWN = [
  ['cash send', 6284, 'is lost with the network'],
  ['withdrawal', 1294, 'relay/status/* (3) is lost as the app is closed'],
  ['Solana conversion', 20491, 'bridges (1) is repeated, and the second answer heard'],
  ['send on Base', 26689, 'intents (1) is repeated, and the second answer heard'],
  ['purchase', 3616, 'sign (1) is lost with the network'],
  ['limit purchase', 1766, 'submit (1) works a moment after it is refused'],
  ['send of BNB', 98, 'sendRawTransaction (1) works a moment after it is refused'],
  ['exchange withdrawal', 1781, 'exchange (1) works, and is refused all the same'],
] as const;

/** Set by `npm run storm`: which runs there are to do, and where their reports go. */
const { STORM_FOLDER, STORM_FROM = '1', STORM_RUNS = '1', STORM_AT, STORM_WORDS = '[]' } = process.env;

const HOUR_MS = 3_600_000;
const MOST_MEMORY = 2 ** 31;

/** Words choose journeys; one that is the whole name chooses no other. */
function chooseJourneys(words: readonly string[]): string[] {
  const names = Object.keys(JOURNEYS);
  const chosen = names.filter((name) =>
    words.some((word) => (names.includes(word) ? name === word : name.includes(word))),
  );
  return words.length === 0 ? names : chosen;
}

/** The seed chooses the journey, too, so that many seeds walk all of them. */
async function runSeed(seed: number) {
  const names = chooseJourneys(JSON.parse(STORM_WORDS));
  const journey = names[seed % names.length];
  if (!journey) throw new Error(`No journey is called ${STORM_WORDS}`);
  const crash = (error: Error) => ({ story: [], wrong: [`the run failed: ${error.stack}`] });
  return { journey, ...(await runStorm(journey, seed, STORM_AT).catch(crash)) };
}

beforeEach(() => allowConsole(/./));

if (STORM_FOLDER) {
  const seeds = Array.from({ length: Number(STORM_RUNS) }, (_, index) => Number(STORM_FROM) + index);
  test.each(seeds)(
    'seed %i',
    async (seed) => {
      const report = join(STORM_FOLDER, String(seed));
      // A grown process makes room for a new one.
      if (existsSync(report) || process.memoryUsage().rss > MOST_MEMORY) return;
      try {
        writeFileSync(report, String(process.pid), { flag: 'wx' });
      } catch {
        return;
      }
      writeFileSync(report, JSON.stringify(await runSeed(seed)));
    },
    HOUR_MS,
  );
} else {
  test.each(KNOWN)(
    'money leaves once, whatever the network does: %s, seed %i',
    async (journey, seed, cause) => {
      const { story, wrong } = await runStorm(journey, seed);
      if (!story.some((line) => line.endsWith(cause))) wrong.push(`nothing says any more that ${cause}`);
      if (wrong.length > 0) throw new Error([...story, ...wrong].join('\n'));
    },
  );
}
