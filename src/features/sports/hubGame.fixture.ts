import type { HubGame } from './hubGame';

/** Lakers against Celtics, tomorrow. */
export function hubGame(changes: Partial<HubGame> = {}): HubGame {
  return {
    gameId: '7',
    league: 'nba',
    gameTime: new Date(Date.now() + 86_400_000).toISOString(),
    homeTeam: { id: 1, name: 'Los Angeles Lakers', abbreviation: 'LAL', logo: 'lal.png' },
    awayTeam: { id: 2, name: 'Boston Celtics', abbreviation: 'BOS', logo: 'bos.png' },
    live: false,
    score: null,
    markets: [],
    marketsByType: {},
    ...changes,
  };
}
