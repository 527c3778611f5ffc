import type { ExploreGame, ExploreLeague, ExploreSports } from './exploreSports';

export interface SportsChoice {
  esportsOnly: boolean;
  showTopLeagues: boolean;
  /** Titles that count as esports whatever their ids say. */
  esportsSlugs: readonly string[];
}

/** The category's own feed follows below. */
const MOST_GAMES = 4;

/** The games and leagues of one category: the ones with the most markets first. */
export function selectExploreSports(
  { games, leagues }: ExploreSports,
  { esportsOnly, showTopLeagues, esportsSlugs }: SportsChoice,
): ExploreSports {
  const titles = new Set(esportsSlugs.map((slug) => slug.toLowerCase()));
  const isWanted = (id: string, slug: string) =>
    !esportsOnly || /esport/i.test(id) || titles.has(slug.toLowerCase());
  return {
    games: games.filter(({ id, leagueSlug }: ExploreGame) => isWanted(id, leagueSlug)).slice(0, MOST_GAMES),
    leagues: showTopLeagues
      ? leagues
          .filter(({ id, slug }: ExploreLeague) => isWanted(id, slug))
          .sort((one, other) => other.marketCount - one.marketCount)
      : [],
  };
}
