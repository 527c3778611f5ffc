/*
 * Selects, orders and sums up the world's events for the event list, the search and the explore
 * screens. Everything starts from one filter that drops side bets and short rounds, then narrows
 * by tag, status, dates or words. Paging relies on a strict order of place and id, which the
 * cursor records, so that a page can resume without the server remembering anything. Tag and
 * category totals count active events only, and an event adds to the totals of each tag it
 * carries.
 */
import type { Context } from 'hono';
import { numberOf } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { motifArt } from './artPaths.ts';
import { LEAGUES } from './catalogue/leagues.ts';
import { EXPLORE_CATEGORIES, tagLabel } from './catalogue/tags.ts';
import { HOUR, type WorldEvent } from './catalogue/worldModel.ts';
import { eventStatus, type View } from './unified.ts';
import { allEvents, opensAt, volumeOf } from './world.ts';

/**
 * Combos are included only when the query holds exactly the text true; a value such as 1 leaves
 * them out.
 */
export const viewOf = (c: Context): View => ({
  origin: new URL(c.req.url).origin,
  includeCombos: c.req.query('includeCombos') === 'true',
});

/** Rounds of a few minutes and the side bets of games have screens of their own; lists leave them out. */
function isListed(event: WorldEvent, now: number): boolean {
  // A game is split over several events, and the one whose first market is the moneyline stands
  // for it. An event without markets, or without sports data on the first, is left out.
  if (event.odds.kind === 'game') return event.markets[0]?.sports?.marketType === 'moneyline';
  if (event.odds.kind !== 'round') return true;
  // Rounds of an hour or more appear only while they run: the start counts as running, the end no
  // longer does.
  return event.endsAt - event.startsAt >= HOUR && event.startsAt <= now && event.endsAt > now;
}

/**
 * Only the event's own tags are lowered here, so callers must pass the tag in lower case. The two
 * words all and trending match every event, even one without tags.
 */
export function matchesTag(event: WorldEvent, tag: string): boolean {
  return tag === 'all' || tag === 'trending' || event.tags.some((own) => own.toLowerCase() === tag);
}

/** Events of every venue that the lists show, or only those of the platforms asked for. */
export function listedEvents(sandbox: Sandbox, platforms: readonly string[] = []): WorldEvent[] {
  const now = sandbox.now();
  // An empty list of platforms means these two venues, so events of another platform appear only
  // when it is named.
  const wanted = platforms.length > 0 ? platforms : ['polymarket', 'kalshi'];
  return allEvents(sandbox).filter((event) => wanted.includes(event.platform) && isListed(event, now));
}

/**
 * The direction is multiplied into the value, so that one ascending sort serves every order: with
 * -1, volumes 500 and 200 become -500 and -200, and the larger comes first.
 */
type Order = { value(event: WorldEvent, now: number): number; direction: 1 | -1 };

/** Values by which lists are ordered. None changes while somebody pages through a list. */
const ORDERS: Record<string, Order> = {
  volume24h: { value: (event) => event.volume24h, direction: -1 },
  volume: { value: (event) => volumeOf(event, event.endsAt), direction: -1 },
  liquidity: { value: (event) => event.liquidity, direction: -1 },
  newest: { value: (event) => opensAt(event), direction: -1 },
  endDate: { value: (event) => event.endsAt, direction: 1 },
};

interface EventsPageOf<Item> {
  data: Item[];
  cursor: string | null;
  hasMore: boolean;
}

/** One page of events, by the query that the event list takes. The cursor names the last event shown. */
export function pageOfEvents(sandbox: Sandbox, c: Context): EventsPageOf<WorldEvent> {
  const now = sandbox.now();
  const platforms = (c.req.query('platform') ?? '').split(',').filter(Boolean);
  const category = (c.req.query('category') ?? 'all').toLowerCase();
  const status = c.req.query('status');
  // A missing or unreadable date parses to NaN, which falls back to a bound that excludes nothing
  // after 1970. Both bounds are inclusive.
  const earliest = Date.parse(c.req.query('endDateMin') ?? '') || 0;
  const latest = Date.parse(c.req.query('endDateMax') ?? '') || Number.POSITIVE_INFINITY;
  const order = ORDERS[c.req.query('sort') ?? 'volume24h'] ?? ORDERS.volume24h;
  const place = (event: WorldEvent) => (order ? order.value(event, now) * order.direction : 0);
  // Ties are broken by id because the cursor needs a strict order; without it, events of equal
  // value could be skipped or repeated between pages.
  const found = listedEvents(sandbox, platforms)
    .filter((event) => matchesTag(event, category))
    .filter((event) => event.endsAt >= earliest && event.endsAt <= latest)
    .filter((event) => !status || eventStatus(sandbox, event) === status)
    .sort((one, other) => place(one) - place(other) || one.id.localeCompare(other.id));
  const limit = numberOf(c, 'limit', 20);
  const cursor = c.req.query('cursor');
  // A cursor takes precedence over an offset, which is read only when no cursor is given.
  const from = cursor ? afterCursor(found, place, cursor) : numberOf(c, 'offset', 0, 100_000);
  const data = found.slice(from, from + limit);
  const last = data.at(-1);
  const hasMore = from + limit < found.length;
  // The cursor holds the signed place, not the raw value, together with the id. It therefore fits
  // only the sort order it was made under.
  const next = Buffer.from(JSON.stringify([last ? place(last) : 0, last?.id ?? ''])).toString('base64url');
  return { data, hasMore, cursor: hasMore ? next : null };
}

/**
 * Finds the first event after the cursor's position by comparing, not by looking up the id, so
 * paging goes on even if the last event shown has left the list. After [-500, "b"], an event at
 * -500 with id "c" qualifies, and so does one at -200.
 */
function afterCursor(events: WorldEvent[], place: (event: WorldEvent) => number, cursor: string): number {
  try {
    const [value, id] = JSON.parse(Buffer.from(cursor, 'base64url').toString()) as [number, string];
    const index = events.findIndex(
      (event) => place(event) > value || (place(event) === value && event.id.localeCompare(id) > 0),
    );
    // When nothing comes after the cursor, the index is the list's length, which gives an empty
    // page and ends the paging.
    return index < 0 ? events.length : index;
  } catch {
    // A cursor that cannot be decoded starts again from the first page instead of failing the
    // request.
    return 0;
  }
}

/** Events whose texts hold every word of the query, best first. */
export function searchEvents(sandbox: Sandbox, query: string, platforms: readonly string[]): WorldEvent[] {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  const textOf = (event: WorldEvent) =>
    [event.title, ...event.tags.map(tagLabel), ...event.markets.map(({ question }) => question)]
      .join(' ')
      .toLowerCase();
  return listedEvents(sandbox, platforms.length > 0 ? platforms : ['polymarket', 'hyperliquid'])
    .filter((event) => {
      const text = textOf(event);
      // Words match anywhere in the text, also inside longer words: over finds governor. A query
      // without words matches every listed event.
      return words.every((word) => text.includes(word));
    })
    .sort((one, other) => {
      const open = (event: WorldEvent) => Number(eventStatus(sandbox, event) === 'active');
      // Active events come before all others, whatever their volume; volume decides only within
      // each group.
      return open(other) - open(one) || other.volume24h - one.volume24h;
    });
}

/** Every tag with what is open under it, busiest first. */
export function tagCounts(sandbox: Sandbox) {
  const counts = new Map<string, { eventCount: number; marketCount: number; volume24h: number }>();
  for (const event of listedEvents(sandbox)) {
    if (eventStatus(sandbox, event) !== 'active') continue;
    // The set keeps an event that repeats a tag from being counted twice under it.
    for (const tag of new Set(event.tags)) {
      const count = counts.get(tag) ?? { eventCount: 0, marketCount: 0, volume24h: 0 };
      count.eventCount += 1;
      count.marketCount += event.markets.length;
      count.volume24h += event.volume24h;
      counts.set(tag, count);
    }
  }
  return [...counts]
    .map(([slug, count]) => ({ slug, label: tagLabel(slug), ...count }))
    .sort((one, other) => other.volume24h - one.volume24h);
}

/** The titles of esports in which something is open. */
export function exploreGames(sandbox: Sandbox, origin: string) {
  // A league's id doubles as the tag of its events, which is how a title finds them.
  return LEAGUES.filter(
    ({ id, sport }) => sport === 'esports' && listedEvents(sandbox).some((event) => matchesTag(event, id)),
  ).map(({ id, name, motif }) => ({ slug: id, label: name, image: `${origin}${motifArt(motif, name)}` }));
}

/** The explore taxonomy: each category with the tags that its events carry besides it. */
export function exploreCategories(sandbox: Sandbox) {
  const active = listedEvents(sandbox).filter((event) => eventStatus(sandbox, event) === 'active');
  const categorySlugs: readonly string[] = EXPLORE_CATEGORIES.map(({ slug }) => slug);
  const sum = (events: WorldEvent[]) => ({
    eventCount: events.length,
    marketCount: events.reduce((total, event) => total + event.markets.length, 0),
    volume24h: events.reduce((total, event) => total + event.volume24h, 0),
  });
  return EXPLORE_CATEGORIES.map((category) => {
    const own = active.filter((event) => matchesTag(event, category.slug));
    // Slugs of categories are removed, so that no category turns up as a subtopic of another.
    const tags = new Set(own.flatMap((event) => event.tags).filter((tag) => !categorySlugs.includes(tag)));
    // Sorting must come before the cut to eight, and the cut before the ranks, so that rank 1 is
    // the busiest subtopic. An event with two of these tags counts in both, so subtopics can add
    // up to more than their category.
    const subtopics = [...tags]
      .map((slug) => ({
        id: slug,
        slug,
        label: tagLabel(slug),
        ...sum(own.filter((event) => matchesTag(event, slug))),
      }))
      .sort((one, other) => other.volume24h - one.volume24h)
      .slice(0, 8)
      .map((subtopic, index) => ({ ...subtopic, rank: index + 1 }));
    return {
      ...category,
      label: tagLabel(category.slug),
      sourceTagSlug: category.slug,
      ...sum(own),
      subtopics,
    };
  });
}
