/*
 * Builds the paged feed of games and other events that can go into combos, and a lever that
 * changes the feed's state. comboReadyPage first looks at that state, then filters games and
 * futures by the wanted sport and by whether they have an eligible market, mixes the two lists and
 * cuts out one page. The list is built anew for each request, so a cursor is merely a position in
 * it.
 */
import type { Context } from 'hono';
import { type Json, numberOf } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { motifArt } from '../../world/markets/artPaths.ts';
import { leagueById } from '../../world/markets/catalogue/leagues.ts';
import type { WorldEvent } from '../../world/markets/catalogue/worldModel.ts';
import { viewOf } from '../../world/markets/eventLists.ts';
import { allGames } from '../../world/markets/scoreboard.ts';
import { comboEligibility, type View } from '../../world/markets/unified.ts';
import { volumeOf } from '../../world/markets/world.ts';
import { futuresOf, hubGame, sportsMarket } from './hubGames.ts';
import { withOddGames } from './oddGames.ts';

const STATES = ['ready', 'warming', 'unavailable'] as const;

/**
 * Kept per sandbox; the lever below writes it and comboReadyPage reads it.
 */
const feed = defineState((): { state: (typeof STATES)[number] } => ({ state: 'ready' }));

/**
 * One eligible market is enough, and an event without markets has none.
 */
const hasPicks = (sandbox: Sandbox, event: WorldEvent): boolean =>
  event.markets.some((market) => comboEligibility(sandbox, market).state === 'eligible');

function catalogEvent(sandbox: Sandbox, event: WorldEvent, view: View) {
  // The first tag that names a league decides. Without one, the league fields stay undefined and
  // the picture falls back to the general sports motif.
  const league = event.tags.map(leagueById).find(Boolean);
  return {
    id: event.id,
    slug: event.slug,
    title: event.title,
    image: `${view.origin}${motifArt(league?.motif ?? 'sports', event.slug)}`,
    leagueId: league?.id,
    leagueName: league?.name,
    volume: volumeOf(event, sandbox.now()),
    markets: event.markets.map((market) => sportsMarket(sandbox, market, view)),
  };
}

/** A page of the games and other events of a sport, a league or "all" whose outcomes combos take. */
export function comboReadyPage(sandbox: Sandbox, c: Context) {
  const { state } = feed(sandbox);
  // An empty page carries the state, so a caller can tell a waiting feed from one that has no
  // matches.
  if (state !== 'ready') return { status: state, items: [], total: 0, hasMore: false, cursor: null };
  const view = { ...viewOf(c), includeCombos: true };
  const sport = c.req.query('sport') ?? 'all';
  // The parameter may name a sport or a single league. An event without a league passes only for
  // "all".
  const isWanted = (league: { id: string; sport: string } | undefined) =>
    sport === 'all' || league?.sport === sport || league?.id === sport;

  // Only a game's first event is examined for picks. A game without events drops out, as some() is
  // false for an empty list.
  const games = allGames(sandbox).filter(
    ({ league, endsAt, events }) =>
      isWanted(league) &&
      sandbox.now() < endsAt &&
      events.slice(0, 1).some((event) => hasPicks(sandbox, event)),
  );
  const events = futuresOf(sandbox).filter(
    (event) => isWanted(event.tags.map(leagueById).find(Boolean)) && hasPicks(sandbox, event),
  );
  // The first event comes early, so that a short list has both kinds.
  const all = [...games.slice(0, 3), ...events, ...games.slice(3)];
  // A missing or unreadable cursor starts at 0. With 30 entries and the default limit of 12, the
  // pages start at 0, 12 and 24, and the last one has no cursor.
  const from = Number(c.req.query('cursor') ?? 0) || 0;
  const until = from + numberOf(c, 'limit', 12);
  const items = all.slice(from, until).flatMap((item): Json[] => {
    // Only games have a plan, which tells the two kinds apart in the mixed list.
    if (!('plan' in item)) {
      return [{ type: 'catalog-event', id: item.id, event: catalogEvent(sandbox, item, view) }];
    }
    const game = hubGame(sandbox, item, view, true);
    // The odd games join only the very first entry of the whole list, so later pages do not repeat
    // them. They are not counted in total, and a page may hold more items than the limit.
    const listed = item === all[0] ? withOddGames(sandbox, [game]) : [game];
    return listed.map((one) => ({ type: 'game', id: one.gameId, game: one }));
  });
  const hasMore = until < all.length;
  return { status: state, items, total: all.length, hasMore, cursor: hasMore ? String(until) : null };
}

export function comboFeedLever(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/sports/combo-feed',
    name: 'Let the combo feed of sports wait',
    about: 'The feed is being prepared, cannot be had, or is ready again.',
    fields: { state: field.oneOf('State', STATES) },
    run({ state }) {
      // Takes effect with the next request, because the state is read anew for each page.
      feed(sandbox).state = state;
      return { message: `The combo feed is ${state}.` };
    },
  });
}
