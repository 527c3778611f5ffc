import * as v from 'valibot';
import { predictionMarketPaths } from '@/core/backendPaths';
import { readPlainAnswer, sendRead } from '@/core/predictions/discovery/reads';
import { queryClient } from '@/core/query';
import type { QueryFamily } from '@/core/query/families';
import { FilledText, maybe, validItems } from '@/core/schemas';
import { SERVER_URL } from '@/core/sdk/environment';
import { onSignedOut } from '@/core/signOut';
import { withTimeLimit } from '@/platform/timeLimit';
import { parseStringList } from './formatting';
import { withTokenIds } from './tokenIds';

/** Some of the venue's lists come as text. */
const Texts = v.union([
  v.array(v.string()),
  v.pipe(
    v.string(),
    v.transform((text) => parseStringList(text)),
  ),
]);

/** What the venue's record of a market says that never changes: its result, once it has one. */
const VenueMarket = v.pipe(
  v.unknown(),
  v.transform(withTokenIds),
  v.object({
    conditionId: FilledText,
    question: maybe(FilledText),
    slug: maybe(FilledText),
    eventSlug: maybe(FilledText),
    endDate: maybe(FilledText),
    clobTokenIds: Texts,
    outcomes: v.fallback(Texts, []),
    resolved: maybe(v.boolean()),
    winningOutcome: maybe(FilledText),
  }),
);
export type VenueMarket = v.InferOutput<typeof VenueMarket>;

/** The venue is asked for one market at a time; with more requests than these, others would have to wait. */
const AT_A_TIME = 4;
/** How long a list waits for all that it has left out. What is not known by then is looked up behind its back. */
const LIST_WAIT_MS = 4000;
/** While the venue answers nothing, lists don't wait for it each time. */
const REST_MS = 20_000;
const MISS_MS = 10 * 60_000;
/** The lists that are completed here. */
const COMPLETED = new Set<QueryFamily>([
  'prediction-positions',
  'prediction-combos',
  'polymarket-orders',
  'polymarket-trades',
  'polymarket-activity',
  'polymarket-closed-positions',
]);

// By the condition id in lower case: nobody agrees on its case.
const known = new Map<string, VenueMarket>();
/** Until when a market that the venue does not list is not asked for again. */
const missingUntil = new Map<string, number>();
let restsUntil = 0;
// Whoever comes next holds others.
onSignedOut('markets that lists name', () => {
  known.clear();
  missingUntil.clear();
});
/** Those that lists no longer wait for. */
const late = new Set<string>();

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
    (id) => id && !isKnown(id) && !late.has(id) && (missingUntil.get(id) ?? 0) <= now,
  );
  if (unknown.length > 0 && restsUntil <= now) {
    const left = await lookUp(unknown);
    if (left.length === unknown.length) restsUntil = Date.now() + REST_MS;
    else if (left.length > 0) void goOn(left);
  }
  return (id = '') => known.get(id.toLowerCase());
}

/** Gives those that nobody has answered for yet. */
async function lookUp(ids: readonly string[]): Promise<string[]> {
  const rest = ids.values();
  const answered = new Set<string>();
  /** Ends with the first failure: a service in trouble is not asked for all the others, too. */
  async function askInTurn(signal: AbortSignal) {
    for (const id of rest) {
      const market = await readMarket(id, signal);
      answered.add(id);
      if (market) known.set(id, market);
      else missingUntil.set(id, Date.now() + MISS_MS);
    }
  }
  await withTimeLimit(LIST_WAIT_MS, (signal) =>
    Promise.allSettled(Array.from({ length: AT_A_TIME }, () => askInTurn(signal))),
  );
  return ids.filter((id) => !answered.has(id));
}

/** Looks up what a list has gone without, and has the lists read again: a holding without a name counts nowhere. */
async function goOn(ids: readonly string[]): Promise<void> {
  for (const id of ids) late.add(id);
  let [left, before] = [ids, Number.POSITIVE_INFINITY];
  while (left.length > 0 && left.length < before) {
    before = left.length;
    left = await lookUp(left);
  }
  for (const id of ids) late.delete(id);
  if (left.length === ids.length) return;
  void queryClient.invalidateQueries({ predicate: ({ queryKey }) => COMPLETED.has(queryKey[0]) });
}

async function readMarket(id: string, signal: AbortSignal): Promise<VenueMarket | undefined> {
  const query = { condition_ids: id, limit: 1 };
  const answer = await sendRead(SERVER_URL + predictionMarketPaths.markets, query, { signal });
  // Some lists name a market by what is no condition id.
  if (answer.status === 400 || answer.status === 404) return undefined;
  const markets = v.parse(validItems(VenueMarket), await readPlainAnswer(answer));
  return markets.find(({ conditionId }) => conditionId.toLowerCase() === id);
}
