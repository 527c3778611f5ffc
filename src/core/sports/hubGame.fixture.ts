import { type HubGame, type SportsMarket, toHubGame } from './hubGame';

/** Lakers against Celtics, tomorrow. */
export function hubGame(changes: Partial<HubGame> = {}): HubGame {
  const game = toHubGame({
    gameId: '7',
    league: 'nba',
    gameTime: new Date(Date.now() + 86_400_000).toISOString(),
    homeTeam: { id: 1, name: 'Los Angeles Lakers', abbreviation: 'LAL', logo: 'lal.png' },
    awayTeam: { id: 2, name: 'Boston Celtics', abbreviation: 'BOS', logo: 'bos.png' },
    live: false,
    score: null,
    markets: [],
    ...changes,
  });
  return changes.marketsByType ? { ...game, marketsByType: changes.marketsByType } : game;
}

/** An open market that asks who wins. Its tokens are named after it: "m-yes" and "m-no". */
export function sportsMarket(id: string, changes: Partial<SportsMarket> = {}): SportsMarket {
  return {
    id,
    conditionId: `0x${id}`,
    question: 'Los Angeles Lakers vs. Boston Celtics',
    outcomes: ['Los Angeles Lakers', 'Boston Celtics'],
    outcomePrices: [0.6, 0.4],
    clobTokenIds: [`${id}-yes`, `${id}-no`],
    negRisk: false,
    sportsMarketType: 'moneyline',
    active: true,
    ...changes,
  };
}

/** A game with a market for each result, in the order of the feed. */
export function soccerGame(home: string, away: string, questions?: readonly string[]): HubGame {
  const asked = questions ?? [
    `Will ${home} win?`,
    `Will ${home} vs. ${away} end in a draw?`,
    `Will ${away} win?`,
  ];
  return hubGame({
    league: 'epl',
    homeTeam: { id: 1, name: home, logo: 'home.png' },
    awayTeam: { id: 2, name: away, logo: 'away.png' },
    markets: asked.map((question, index) =>
      sportsMarket(`m${index}`, { question, outcomes: ['Yes', 'No'], negRisk: true }),
    ),
  });
}
