import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
// Before all that makes a store.
import './savedStores';
import { releaseClock } from './clock';
import { catchStrays } from './drawing';
import { PAGES } from './pages';
import { createSweep, type Fault, type Report } from './sweepPage';
import { createVisitor, type Visitor, type Who } from './visitor';

/** What is wrong on purpose is reported a thousand times, and must not fail the test. */
async function quietly<Result>(work: () => Promise<Result>): Promise<Result> {
  const { error, warn } = console;
  const stop = catchStrays();
  Object.assign(console, { error: () => undefined, warn: () => undefined });
  try {
    return await work();
  } finally {
    Object.assign(console, { error, warn });
    releaseClock();
    stop();
  }
}

export const sweepPage = (name: string, who: Who): Promise<Report> =>
  quietly(async () => {
    const page = PAGES.find((one) => one.name === name);
    if (!page) throw new Error(`There is no page "${name}"`);
    return createSweep(page, await createVisitor(who)).sweepAll();
  });

/** A guest has few sheets, and none with answers of its own. */
const pagesFor = (who: Who) =>
  who === 'guest' ? PAGES.filter(({ name }) => !name.startsWith('sheet ')) : PAGES;

const MOST_MEMORY = 2 ** 31;

/**
 * Sweeps whole pages, as long as there are any that no other process has taken. `folder` has the claims and, in the
 * end, a report for each page.
 */
export const sweepPages = (folder: string, words: readonly string[]) =>
  quietly(async () => {
    let visitor: Visitor | undefined;
    const visits = (['signed in', 'guest'] as const).flatMap((who) =>
      pagesFor(who).map((page) => ({ who, page })),
    );
    for (const [index, { who, page }] of visits.entries()) {
      const isMeant = words.length === 0 || words.some((word) => `${who} ${page.name}`.includes(word));
      const claim = join(folder, String(index));
      if (!isMeant || existsSync(claim)) continue;
      // A grown process makes room for a new one.
      if (process.memoryUsage().rss > MOST_MEMORY) return;
      try {
        mkdirSync(claim);
      } catch {
        continue;
      }
      if (visitor?.who !== who) visitor = await createVisitor(who);
      try {
        const report = await createSweep(page, visitor).sweepAll();
        writeFileSync(join(claim, 'report.json'), JSON.stringify(report));
      } catch (error) {
        // Without a report, the page counts as one that could not be swept.
        process.stderr.write(`${page.name} (${who}): ${error instanceof Error ? error.stack : error}\n`);
      }
    }
    writeFileSync(join(folder, 'done'), '');
  });

const PART = { pages: 6, drawings: 16 };

/** Opens a few pages, a few times each, with something wrong in their answers. The same seed does the same again. */
export async function sweepPart(seed: number): Promise<Fault[]> {
  const chance = startChance(seed);
  const faults: Fault[] = [];
  await quietly(async () => {
    const who = chance() < 0.7 ? 'signed in' : 'guest';
    const visitor = await createVisitor(who);
    const pages = pagesFor(who);
    for (let count = 0; count < PART.pages; count += 1) {
      const page = pages[Math.floor(chance() * pages.length)];
      if (page) faults.push(...(await createSweep(page, visitor).sweepSome(PART.drawings, chance)).faults);
    }
  });
  return faults;
}

/** Numbers from 0 to 1 that look like chance, and are the same for the same seed. */
function startChance(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
