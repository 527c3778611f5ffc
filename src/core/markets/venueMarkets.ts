import * as v from 'valibot';
import { predictionMarketPaths } from '@/core/backendPaths';
import { readPlainAnswer, sendRead } from '@/core/predictions/discovery/reads';
import { FilledText, maybe, validItems } from '@/core/schemas';
import { SERVER_URL } from '@/core/sdk/environment';
import { withTimeLimit } from '@/platform/timeLimit';
import { parseStringList } from './formatting';

/** Some of the venue's lists come as text. */
const Texts = v.union([
  v.array(v.string()),
  v.pipe(
    v.string(),
    v.transform((text) => parseStringList(text)),
  ),
]);

/** What the venue's record of a market says that never changes: its result, once it has one. */
const VenueMarket = v.object({
  conditionId: FilledText,
  question: maybe(FilledText),
  slug: maybe(FilledText),
  eventSlug: maybe(FilledText),
  clobTokenIds: Texts,
  outcomes: v.fallback(Texts, []),
  resolved: maybe(v.boolean()),
  winningOutcome: maybe(FilledText),
});
export type VenueMarket = v.InferOutput<typeof VenueMarket>;

/** The venue is asked for one market at a time; with more requests than these, others would have to wait. */
const AT_A_TIME = 4;
/** How long a list waits for all that it has left out. What is not known by then can be with its next read. */
const LIST_WAIT_MS = 4000;
/** While the venue answers nothing, lists don't wait for it each time. */
const REST_MS = 20_000;
const MISS_MS = 10 * 60_000;

// By the condition id in lower case: nobody agrees on its case.
const known = new Map<string, VenueMarket>();
/** Until when a market that the venue does not list is not asked for again. */
const missingUntil = new Map<string, number>();
let restsUntil = 0;

/**
 * Finds the markets with these condition ids, for lists that leave out what names an outcome. Those among `decided` are
 * asked for again until their result is known. Never throws: a list that says less is better than none.
 */
export async function findVenueMarkets(
  conditionIds: readonly (string | undefined)[],
  decided: readonly (string | undefined)[] = [],
): Promise<(conditionId: string | undefined) => VenueMarket | undefined> {
  const now = Date.now();
  const idsOf = (list: typeof conditionIds) => new Set(list.map((id = '') => id.toLowerCase()));
  const needResult = idsOf(decided);
  const isKnown = (id: string) => (needResult.has(id) ? known.get(id)?.resolved === true : known.has(id));
  const unknown = [...idsOf([...conditionIds, ...decided])].filter(
    (id) => id && !isKnown(id) && (missingUntil.get(id) ?? 0) <= now,
  );
  if (unknown.length > 0 && restsUntil <= now) await lookUp(unknown);
  return (id = '') => known.get(id.toLowerCase());
}

async function lookUp(ids: string[]): Promise<void> {
  const rest = ids.values();
  let hasAnswered = false;
  /** Ends with the first failure: a service in trouble is not asked for all the others, too. */
  async function askInTurn(signal: AbortSignal) {
    for (const id of rest) {
      const market = await readMarket(id, signal);
      hasAnswered = true;
      if (market) known.set(id, market);
      else missingUntil.set(id, Date.now() + MISS_MS);
    }
  }
  await withTimeLimit(LIST_WAIT_MS, (signal) =>
    Promise.allSettled(Array.from({ length: AT_A_TIME }, () => askInTurn(signal))),
  );
  if (!hasAnswered) restsUntil = Date.now() + REST_MS;
}

async function readMarket(id: string, signal: AbortSignal): Promise<VenueMarket | undefined> {
  const query = { condition_ids: id, limit: 1 };
  const answer = await sendRead(SERVER_URL + predictionMarketPaths.markets, query, { signal });
  // Some lists name a market by what is no condition id.
  if (answer.status === 400 || answer.status === 404) return undefined;
  const markets = v.parse(validItems(VenueMarket), await readPlainAnswer(answer));
  return markets.find(({ conditionId }) => conditionId.toLowerCase() === id);
}
