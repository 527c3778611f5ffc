/*
 * Answers searches in one pass: the query is read into words and an intent, the entries are
 * matched against the words, then narrowed by scope and filters, ordered and cut to a page. The
 * facet counts come from the same matched entries, narrowed once more per group. Two levers write
 * the mishap state of a sandbox, and the answer reads it to become partial, unavailable or led by
 * foreign markets until it is cleared.
 */
import type { Context } from 'hono';
import { backend, bodyOf, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { leagueById, SPORTS } from '../../world/markets/catalogue/leagues.ts';
import { holderAt, positionsOf } from '../../world/venue/venueAccount.ts';
import { type Entry, FACET_KEYS, type FacetKey, searchEntries } from './entries.ts';
import { entitiesOf, type Intent, readIntent } from './intent.ts';
import { readSearchRequest, type SearchRequest } from './request.ts';

const MISHAPS = ['partial', 'unavailable', 'hyperliquid-first'] as const;
/**
 * Kept per sandbox and changed in place by the levers. No current value means that the search
 * works as usual.
 */
const mishap = defineState((): { current?: (typeof MISHAPS)[number] } => ({}));

/** What people search for most. */
const SUGGESTIONS = [
  ['Elections', 'election'],
  ['NBA games', 'nba'],
  ['Bitcoin rounds', 'bitcoin up or down'],
  ['Ending soon', 'ending soon'],
  ['Premier League', 'premier league game'],
  ['Ethereum', 'ethereum'],
  ['Traders to copy', 'trader'],
  ['Open markets', 'top volume'],
  ['My picks', 'my picks'],
].map(([label, value]) => ({ type: 'query', label, value }));

const SCOPE_LABELS = {
  markets: 'Markets',
  sports: 'Sports',
  up_or_down: 'Up or Down',
  traders: 'Traders',
} as const;
/**
 * Names for facet slugs that are no league of the catalogue, plus the sports. Slugs missing here
 * go through the fallbacks of labelOf.
 */
const LABELS = new Map([
  ['polymarket', 'Polymarket'],
  ['hyperliquid', 'Hyperliquid'],
  ['up_or_down', 'Up or Down'],
  ['futures', 'Futures'],
  ['games', 'Games'],
  ['live', 'Live'],
  ['open', 'Open'],
  ['closed', 'Closed'],
  ['resolved', 'Resolved'],
  ...SPORTS.map(({ id, name }) => [id, name] as const),
]);

/** One search over markets, rounds, games, leagues and traders. The same for everybody but for what they hold. */
export function search(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post('/predictions/search', async (c) => {
      try {
        return c.json(answer(sandbox, readSearchRequest(await bodyOf(c)), c));
      } catch (error) {
        // Only refusals are turned into an answer of this shape. Other errors are passed on, so
        // that a real failure does not look like a bad request.
        if (!(error instanceof Refusal)) throw error;
        // This service tells its errors as plain texts.
        const { message } = error.body.error as { message: string };
        return Response.json({ success: false, error: message }, { status: error.status });
      }
    });
  });

  addLever(sandbox, {
    path: '/search',
    name: 'Disturb the search',
    about:
      'From now on answers of the search are partial, or it is unavailable, or its first page has nothing but Hyperliquid markets.',
    fields: { mishap: field.oneOf('What happens', MISHAPS) },
    run({ mishap: current }) {
      mishap(sandbox).current = current;
      return { message: `The search is disturbed: ${current}.` };
    },
  });
  addLever(sandbox, {
    path: '/search',
    method: 'DELETE',
    name: 'Let the search go as usual',
    about: 'Ends the disturbance.',
    fields: {},
    run() {
      mishap(sandbox).current = undefined;
      return { message: 'The search goes as usual.' };
    },
  });
}

interface Found {
  entry: Entry;
  reason?: 'held' | 'watchlist';
}

function answer(sandbox: Sandbox, request: SearchRequest, c: Context) {
  const { current } = mishap(sandbox);
  const { query, limit, offset } = request;
  const intent = readIntent(query);
  // Shared by the unavailable and the usual answer, so both tell how the query was understood.
  const head = {
    success: true,
    query,
    appliedIntent: {
      originalQuery: query,
      normalizedQuery: intent.words.join(' '),
      detectedEntities: entitiesOf(intent),
      detectedFilters: intent.filters,
      confidence: entitiesOf(intent).length > 0 ? 0.9 : 0.5,
    },
    suggestions: SUGGESTIONS,
  };
  // Leaves before any entry is gathered. The facet groups are still present as empty lists, so a
  // reader can go through them without checking for their absence.
  if (current === 'unavailable') {
    const none = Object.fromEntries(['scopes', ...FACET_KEYS].map((key) => [key, []]));
    const pagination = { total: 0, limit, offset, hasMore: false };
    return {
      ...head,
      facetCounts: none,
      data: [],
      pagination,
      meta: { state: 'unavailable', partial: false },
    };
  }

  const view = { origin: new URL(c.req.url).origin, includeCombos: request.includeCombos };
  const entries = searchEntries(sandbox, view);
  const reasonFor = readReasons(sandbox, request);
  // A word matches anywhere inside the text of an entry, and all words must be found. A query that
  // leaves no words lets all entries through, so an intent or filter alone can make up a search.
  const worded = entries
    .filter(({ text }) => intent.words.every((word) => text.includes(word)))
    // Traders are the part that is missing from a partial answer.
    .filter(({ scope }) => current !== 'partial' || scope !== 'traders')
    .map((entry) => ({ entry, reason: reasonFor(entry) }));
  // Without an argument this gives the results themselves. With a group it gives what that group's
  // counts are made from, so choosing one slug does not bring the counts of its neighbours to
  // zero.
  const wanted = (except?: FacetKey | 'scopes') => narrow(worded, request, intent, except);
  // A sort understood from the words wins over the one in the request.
  const ordered = order(wanted(), intent.sort ?? request.sort, sandbox.now());
  // One whole page that the app has nothing to show of.
  const list = current === 'hyperliquid-first' ? [...foreignPage(entries, limit), ...ordered] : ordered;
  // The score only mirrors the position: offset 40 and index 5 give 55, and from the hundredth row
  // on it stays at 1. hasMore compares the end of the page with the total, so 40 + 40 against 85
  // is true and against 80 is false.
  return {
    ...head,
    facetCounts: {
      scopes: count(
        wanted('scopes'),
        ({ scope }) => scope,
        (scope) => SCOPE_LABELS[scope as Entry['scope']],
      ),
      ...Object.fromEntries(
        FACET_KEYS.map((key) => [key, count(wanted(key), ({ facets }) => facets[key], labelOf)]),
      ),
    },
    data: list.slice(offset, offset + limit).map(({ entry, reason }, index) => ({
      ...entry.row(),
      score: Math.max(100 - offset - index, 1),
      ...(reason && { reason }),
    })),
    pagination: { total: list.length, limit, offset, hasMore: offset + limit < list.length },
    meta: { state: current === 'partial' ? 'partial' : 'ok', partial: current === 'partial' },
  };
}

/** Says of an entry why it matters to whoever asks. */
function readReasons(sandbox: Sandbox, { context }: SearchRequest): (entry: Entry) => Found['reason'] {
  const { polymarketProxyAddress: address, watchlistIds } = context;
  const holder = address && holderAt(sandbox, address);
  // A position that was sold down to no shares no longer counts as held.
  const positions = holder ? positionsOf(sandbox, holder).filter(({ shares }) => shares > 0) : [];
  const held = new Set(positions.map(({ tokenId }) => tokenId));
  return ({ tokenIds, bookmarks }) => {
    // Held comes first, so an entry that is both held and watched is reported as held.
    if (tokenIds.some((tokenId) => held.has(tokenId))) return 'held';
    return bookmarks.some((id) => watchlistIds.includes(id)) ? 'watchlist' : undefined;
  };
}

/** Without the filters of one group: its counts say what choosing another would bring. */
function narrow(
  found: readonly Found[],
  { scope, filters }: SearchRequest,
  intent: Intent,
  except?: FacetKey | 'scopes',
): Found[] {
  return found.filter(({ entry, reason }) => {
    // Picks are the entries with a reason, held or watched. The scope my_positions is settled
    // here, which is why the scope test below lets it through.
    if ((intent.onlyPicks || scope === 'my_positions') && !reason) return false;
    const isInScope =
      except === 'scopes' || scope === 'all' || scope === 'my_positions' || scope === entry.scope;
    return (
      isInScope &&
      FACET_KEYS.every((key) => {
        const value = entry.facets[key] ?? '';
        // What the words meant is applied even for the group in except. Only the filters chosen in
        // the request are lifted, since the query stays the same when another facet is picked.
        const understood = intent.filters[key];
        if (understood.length > 0 && !understood.includes(value)) return false;
        const chosen = filters[key] ?? [];
        // Slugs within one group are alternatives, while the groups must all agree. An entry
        // without this facet fails once a slug such as live is asked for.
        return key === except || chosen.length === 0 || chosen.includes(value);
      })
    );
  });
}

function order(found: readonly Found[], sort: string, now: number): Found[] {
  // Gives one number per entry, and the greater comes first. The 1e12 lifts live or personally
  // relevant entries above the others while volume still orders them among themselves; this holds
  // as long as volumes stay below it.
  const value = ({ entry, reason }: Found): number => {
    switch (sort) {
      case 'volume_desc':
        return entry.volume;
      case 'ending_soon':
        // Negated so that the nearest end is the greatest value. Whatever has already ended sinks
        // to the bottom.
        return entry.endsAt > now ? -entry.endsAt : Number.NEGATIVE_INFINITY;
      case 'new':
        return entry.startsAt;
      case 'live':
        return (entry.facets.statuses === 'live' ? 1e12 : 0) + entry.volume;
      default:
        return (reason ? 1e12 : 0) + entry.volume;
    }
  };
  // Not the difference: two that never end would have none.
  return [...found].sort(
    (one, other) => Number(value(other) > value(one)) - Number(value(other) < value(one)),
  );
}

function foreignPage(entries: readonly Entry[], limit: number): Found[] {
  const foreign = entries.filter(({ facets }) => facets.platforms === 'hyperliquid');
  // Repeats the foreign entries until the page is full: three of them and a limit of 5 give 0, 1,
  // 2, 0, 1. With none at all the index is NaN, the lookup gives undefined, and the filter leaves
  // an empty list.
  return Array.from({ length: limit }, (_, index) => foreign[index % foreign.length])
    .filter((entry) => entry !== undefined)
    .map((entry) => ({ entry }));
}

const labelOf = (slug: string): string => LABELS.get(slug) ?? leagueById(slug)?.name ?? slug;

function count(
  found: readonly Found[],
  slugOf: (entry: Entry) => string | undefined,
  nameOf: (slug: string) => string,
) {
  // Entries without a slug are left out, and a slug that nobody has gets no row instead of a zero.
  // Equal counts stay in the order in which their slugs first turned up.
  const counts = new Map<string, number>();
  for (const { entry } of found) {
    const slug = slugOf(entry);
    if (slug) counts.set(slug, (counts.get(slug) ?? 0) + 1);
  }
  return [...counts]
    .map(([slug, amount]) => ({ slug, label: nameOf(slug), count: amount }))
    .sort((one, other) => other.count - one.count);
}
