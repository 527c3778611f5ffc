import * as v from 'valibot';
import {
  anyItems,
  Figure,
  Flag,
  IdText,
  KnownFigure,
  maybe,
  plainObject,
  validItems,
  validValues,
} from '@/core/schemas';
import { HubGame, SportsMarket } from '../hubGame';

/**
 * What the backend's sports answers hold, and the forms in which screens take them. A record that no card could draw is
 * left out, and takes no list with it. An answer without the list that it is about can't be read.
 */

const MaybeText = maybe(v.string());
const list = <Item>(item: v.GenericSchema<unknown, Item>) => v.pipe(validItems(item), v.readonly());
const anyList = <Item>(item: v.GenericSchema<unknown, Item>) => v.pipe(anyItems(item), v.readonly());

/** When the device kept this copy. */
const stamp = { __sportsSavedAt: Figure };

/** What has no name is called by its id. */
const withName = <Entry extends { id: string; name?: string }>(entry: Entry) => ({
  ...entry,
  name: entry.name || entry.id,
});

const LeagueEntry = v.pipe(
  v.object({
    id: IdText,
    name: MaybeText,
    image: MaybeText,
    marketCount: Figure,
    /** The id of its sport. */
    sport: MaybeText,
  }),
  v.transform(withName),
);

const SportEntry = v.pipe(
  v.object({
    id: IdText,
    name: MaybeText,
    /** The keys of its leagues. */
    leagues: anyList(IdText),
  }),
  v.transform(withName),
);

/** Every sport with the records of its leagues. */
export const SportsHierarchy = plainObject({
  ...stamp,
  sports: list(
    v.pipe(v.object({ id: IdText, name: MaybeText, leagues: anyList(LeagueEntry) }), v.transform(withName)),
  ),
});

export const SportsGameList = v.pipe(
  plainObject({ ...stamp, games: list(HubGame) }),
  v.transform((answer) => ({ ...answer, count: answer.games.length })),
);

export const SportsDiscoveryData = v.pipe(
  plainObject({
    ...stamp,
    sports: anyList(SportEntry),
    leagues: anyList(LeagueEntry),
    liveGames: list(HubGame),
    upcomingGames: anyList(HubGame),
    timestamp: Figure,
  }),
  v.transform(({ timestamp = Date.now(), ...lists }) => ({ ...lists, ...UNUSED_LISTS, timestamp })),
);

const UNUSED_LISTS: { competitiveGames: readonly HubGame[]; trendingMarkets: readonly unknown[] } = {
  competitiveGames: [],
  trendingMarkets: [],
};

/** A question about a league or a player that several markets answer. */
const SportsPropsEvent = v.object({
  id: IdText,
  title: v.string(),
  image: MaybeText,
  markets: anyList(SportsMarket),
});

/** An event that many people trade on now, with markets in the form of a game's. */
const SportsHotEvent = v.object({
  ...SportsPropsEvent.entries,
  slug: MaybeText,
  gameId: maybe(IdText),
  icon: MaybeText,
  volume: Figure,
  volume24h: Figure,
  marketCount: Figure,
  live: maybe(v.boolean()),
});

export const SportsHomePayload = plainObject({
  ...stamp,
  /** Names this state of the home; sent back, it saves an answer that would say the same. */
  revision: MaybeText,
  generatedAt: MaybeText,
  sports: anyList(SportEntry),
  leagues: anyList(LeagueEntry),
  live: anyList(HubGame),
  upcoming: anyList(HubGame),
  startingSoon: anyList(HubGame),
  hotEvents: anyList(SportsHotEvent),
});

/** One page of a sport, a league or all of sports. */
export const SportsPagePayload = plainObject({
  ...stamp,
  gamesById: validValues(HubGame),
  /** Ids of games. The keys of `dates` are days such as "2026-03-05". */
  sections: v.object({
    live: anyList(IdText),
    soon: anyList(IdText),
    dates: v.fallback(validValues(list(IdText)), {}),
  }),
  nextCursor: maybe(v.nullable(IdText)),
});

export const LeagueDetailPayload = plainObject({
  ...stamp,
  league: LeagueEntry,
  games: list(HubGame),
  total: maybe(v.nullable(KnownFigure)),
  propsEvents: maybe(list(SportsPropsEvent)),
  futuresMarkets: maybe(list(SportsMarket)),
});

/** An event whose outcomes can be picked for combos, though it is no game. */
const ComboReadyEvent = v.object({
  ...SportsPropsEvent.entries,
  slug: MaybeText,
  leagueId: MaybeText,
  leagueName: MaybeText,
  volume: Figure,
});

const ComboReadyItem = v.variant('type', [
  v.object({ type: v.literal('game'), id: IdText, game: HubGame }),
  v.object({ type: v.literal('catalog-event'), id: IdText, event: ComboReadyEvent }),
]);

export const ComboReadyAnswer = plainObject({
  ...stamp,
  /** "warming" while the server prepares the feed, "ready", or "unavailable". */
  status: v.string(),
  items: anyList(ComboReadyItem),
  /** How many items there are on all pages. */
  total: Figure,
  hasMore: Flag,
  cursor: maybe(v.nullable(IdText)),
});

export type SportEntry = v.InferOutput<typeof SportEntry>;
export type LeagueEntry = v.InferOutput<typeof LeagueEntry>;
export type SportsGameList = v.InferOutput<typeof SportsGameList>;
export type SportsDiscoveryData = v.InferOutput<typeof SportsDiscoveryData>;
export type SportsHotEvent = v.InferOutput<typeof SportsHotEvent>;
export type SportsPropsEvent = v.InferOutput<typeof SportsPropsEvent>;
export type SportsHomePayload = v.InferOutput<typeof SportsHomePayload>;
export type SportsPagePayload = v.InferOutput<typeof SportsPagePayload>;
export type LeagueDetailPayload = v.InferOutput<typeof LeagueDetailPayload>;
export type ComboReadyEvent = v.InferOutput<typeof ComboReadyEvent>;
export type ComboReadyItem = v.InferOutput<typeof ComboReadyItem>;
export type ComboReadyAnswer = v.InferOutput<typeof ComboReadyAnswer>;

export interface SportsHomeView {
  discovery: SportsDiscoveryData;
  startingSoonGames: readonly HubGame[];
  hotEvents: readonly SportsHotEvent[];
  upcomingData: SportsGameList;
}

export function toSportsHomeView(payload: SportsHomePayload, now = Date.now()): SportsHomeView {
  const upcomingGames = payload.upcoming;
  const generatedAt = Date.parse(payload.generatedAt ?? '');
  return {
    discovery: {
      sports: payload.sports,
      leagues: payload.leagues,
      liveGames: payload.live,
      upcomingGames,
      competitiveGames: [],
      trendingMarkets: [],
      timestamp: Number.isNaN(generatedAt) ? now : generatedAt,
    },
    startingSoonGames: payload.startingSoon,
    hotEvents: payload.hotEvents,
    upcomingData: { games: upcomingGames, count: upcomingGames.length },
  };
}

export interface LeagueBoard extends Omit<LeagueDetailPayload, 'total'> {
  /** How many games the league has; null when the server does not know. */
  total: number | null | undefined;
}

export function toLeagueBoard(payload: LeagueDetailPayload): LeagueBoard {
  const { league, games, propsEvents, futuresMarkets } = payload;
  return {
    league,
    games,
    total: 'total' in payload ? payload.total : games.length,
    ...('propsEvents' in payload && { propsEvents, futuresMarkets }),
  };
}
