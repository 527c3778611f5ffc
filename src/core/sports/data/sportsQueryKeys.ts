/** How often the long lists of the hub are asked for while somebody looks at them. */
export const SPORTS_LIST_POLL_MS = 600_000;

/**
 * The families of sports data in the cache. A query adds its parameters as the last element, so that live scores reach
 * every form of a list by the family alone.
 */
export const SPORTS_QUERY_KEYS = {
  home: ['sports', 'home'],
  discover: ['sports', 'discover'],
  hierarchy: ['sports', 'hierarchy'],
  liveGames: ['sports', 'live'],
  upcomingGames: ['sports', 'upcoming'],
  page: (pageId: string) => ['sports', 'page', pageId] as const,
  startingSoonGames: ['sports', 'starting-soon'],
  game: (gameId: string) => ['sports', 'game', gameId] as const,
  leagueDetail: (leagueId: string) => ['sports', 'league', leagueId] as const,
  leagueMarkets: (leagueId: string, kind: string) => ['sports', 'league', leagueId, 'markets', kind] as const,
  leagueFutures: (leagueId: string) => ['sports', 'league', leagueId, 'futures'] as const,
  trending: ['sports', 'trending'],
  trendingEvents: ['sports', 'trending-events'],
  comboReady: (sport: string) => ['sports', 'combo-ready', sport] as const,
  futures: ['sports', 'futures'],
} as const;

/** The short form of games, with what combos need to know. */
export const CARDS = { includeCombos: true, view: 'cards' } as const;
