import { getSportsGameState } from '@/core/sports/gameState';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { findHomePlace, type TeamSide } from '@/core/sports/teamWords';

/**
 * What esports markets are about: the whole series, or one game or map of it. The labels are the scene's own words,
 * the same in every language.
 */

type Scoped = Pick<SportsMarket, 'esports'>;

const SERIES = 'series';
const UNKNOWN = 'unknown';

/** One text for everything that a market can be about: "series", "game-2", "map-3", "unknown". */
export function esportsScopeKey({ esports }: Scoped): string {
  const { kind, number } = esports?.scope ?? { kind: UNKNOWN };
  return kind === UNKNOWN || number == null ? kind : `${kind}-${number}`;
}

export function esportsScopeLabel(key: string): string {
  if (key === SERIES) return 'Series';
  if (key === UNKNOWN) return 'Other markets';
  return key.replace(/^game-/, 'Game ').replace(/^map-/, 'Map ');
}

/** The series comes first, then its games and maps as they are played; what nothing is known of comes last. */
const rankOf = (key: string): number => (key === SERIES ? 0 : key === UNKNOWN ? 2 : 1);

export const esportsScopes = (markets: readonly Scoped[]): string[] =>
  [...new Set(markets.map(esportsScopeKey))].sort(
    (one, other) => rankOf(one) - rankOf(other) || one.localeCompare(other, undefined, { numeric: true }),
  );

/** The market on who wins the whole series. */
export const seriesWinner = ({ markets }: Pick<HubGame, 'markets'>): SportsMarket | undefined =>
  markets.find(({ esports }) => esports?.scope?.kind === SERIES && esports.family === 'winner');

/** Which outcome stands for a team; -1 when none does. */
export function esportsTeamOutcomeIndex(
  market: Pick<SportsMarket, 'outcomes'> | undefined,
  teamName: string,
): number {
  const name = teamName.trim().toLowerCase();
  return market?.outcomes.findIndex((outcome) => outcome.trim().toLowerCase() === name) ?? -1;
}

/** Which outcome backs a side of the match, also where the market shortens the teams' names; -1 when none does. */
export function esportsSideIndex(
  market: Pick<SportsMarket, 'outcomes'> | undefined,
  side: TeamSide,
  game: HubGame,
): number {
  const homePlace = market && findHomePlace(market.outcomes, game);
  if (homePlace === undefined) return -1;
  return side === 'home' ? homePlace : 1 - homePlace;
}

const SHORT_TITLES: Partial<Record<string, string>> = {
  'League of Legends': 'LoL',
  'Counter-Strike 2': 'CS2',
};

/** A title's name as players say it. */
export const esportsGameLabel = (gameTitle: string | undefined): string | undefined =>
  gameTitle && (SHORT_TITLES[gameTitle] ?? gameTitle);

/** Whatever is no status here ("all") keeps every game. */
function hasStatus(game: HubGame, status: string, isSaved: (gameId: string) => boolean): boolean {
  // A game that has just ended is neither live nor still to come.
  const state = getSportsGameState(game);
  if (status === 'live') return state === 'live';
  if (status === 'saved') return isSaved(game.gameId);
  return status !== 'upcoming' || ['scheduled', 'postponed'].includes(state);
}

/** The games that all filters let through, in their order. */
export function filterEsportsGames(
  games: readonly HubGame[],
  status: string,
  gameTitle: string,
  search: string,
  isSaved: (gameId: string) => boolean,
): HubGame[] {
  const sought = search.trim().toLowerCase();
  return games.filter((game) => {
    const { homeTeam, awayTeam, esports, league } = game;
    const text = [homeTeam.name, awayTeam.name, esports?.tournament ?? '', league ?? ''].join(' ');
    return (
      hasStatus(game, status, isSaved) &&
      (gameTitle === 'all' || esports?.gameTitle === gameTitle) &&
      text.toLowerCase().includes(sought)
    );
  });
}
