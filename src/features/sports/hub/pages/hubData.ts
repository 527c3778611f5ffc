import { uniqueBy } from '@/core/assets/selector/selectorList';
import { serverNow } from '@/core/serverClock';
import type {
  LeagueEntry,
  SportEntry,
  SportsHomePayload,
  SportsHotEvent,
  SportsPagePayload,
} from '@/core/sports/data/sportsViews';
import { toSportsHomeView } from '@/core/sports/data/sportsViews';
import { getSportsGameState, isOver, mayBeOver } from '@/core/sports/gameState';
import type { HubGame } from '@/core/sports/hubGame';
import {
  excludeRetiredSportsCatalog,
  excludeRetiredSportsEntities,
  excludeRetiredSportsGames,
  isRetiredSportsLeague,
} from '@/core/sports/retiredLeagues';
import { dedupeSportsFixtures, getSportsFixtureKey } from '../list/fixtures';

/** What the pages of the sports tab are made of. */
export interface SportsHubData {
  sports: readonly SportEntry[];
  leagues: readonly LeagueEntry[];
  liveGames: readonly HubGame[];
  startingSoonGames: readonly HubGame[];
  upcomingGames: readonly HubGame[];
  hotEvents: readonly SportsHotEvent[];
  /** The moment by which they were put there. */
  now: Date;
}

export const isStillToCome = (game: HubGame): boolean =>
  ['scheduled', 'postponed'].includes(getSportsGameState(game));

/**
 * The home with its games where they belong now: live scores may have begun or ended one since the lists were made.
 * `later` are upcoming games beyond the few that the home has.
 */
export function gatherSportsHub(
  home: SportsHomePayload,
  later?: readonly HubGame[],
  now = serverNow(),
): SportsHubData {
  const { discovery, startingSoonGames, hotEvents, upcomingData } = toSportsHomeView(home, now);
  const soon = excludeRetiredSportsGames(startingSoonGames);
  const upcoming = excludeRetiredSportsGames(later ?? upcomingData.games);
  const live = excludeRetiredSportsGames(discovery.liveGames);
  const liveGames = uniqueBy(
    [...live, ...soon, ...upcoming].filter((game) => getSportsGameState(game) === 'live'),
    ({ gameId }) => gameId,
  );
  // The lists are of different ages: a game that is on in one of them may be still to come in another.
  const begun = new Set(liveGames.map(({ gameId }) => gameId));
  const isToCome = (game: HubGame) => isStillToCome(game) && !begun.has(game.gameId);
  const gone = new Set(
    [...discovery.liveGames, ...startingSoonGames, ...upcomingData.games]
      .filter((game) => isRetiredSportsLeague(game.league) || isOver(game) || mayBeOver(game, now))
      .map(({ gameId }) => gameId),
  );
  return {
    sports: excludeRetiredSportsCatalog(discovery.sports),
    leagues: excludeRetiredSportsEntities(discovery.leagues),
    liveGames,
    startingSoonGames: soon.filter(isToCome),
    upcomingGames: upcoming.filter(isToCome),
    hotEvents: hotEvents.filter(({ gameId }) => !gameId || !gone.has(gameId)),
    now: new Date(now),
  };
}

/** The pages without retired leagues, and with each fixture once: where it first stands, by its best record. */
export function tidySportsPages(pages: readonly SportsPagePayload[]): readonly SportsPagePayload[] {
  const games = pages.flatMap(({ gamesById }) => Object.values(gamesById));
  const best = new Map(
    dedupeSportsFixtures(excludeRetiredSportsGames(games)).map((game) => [getSportsFixtureKey(game), game]),
  );
  return pages.map((page) => {
    const kept = Object.entries(page.gamesById).flatMap(([id, game]) => {
      const key = getSportsFixtureKey(game);
      const record = best.get(key);
      best.delete(key);
      return record ? [[id, record]] : [];
    });
    return { ...page, gamesById: Object.fromEntries(kept) };
  });
}
