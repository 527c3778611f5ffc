import type { HubGame, SportsMarket } from '@/core/sports/hubGame';

/** Games for looking at designs: one with a market of two outcomes, one with a market for each result. */

const market: SportsMarket = {
  id: 'sports-preview-market',
  conditionId: 'sports-preview-condition',
  question: 'Match result',
  sportsMarketType: 'moneyline',
  negRisk: false,
  outcomes: ['Home', 'Away'],
  outcomePrices: [0.58, 0.44],
  clobTokenIds: ['sports-preview-home', 'sports-preview-away'],
  active: true,
  volume: 12_000,
  bestBid: 0.56,
  bestAsk: 0.58,
};

export const sportsPreviewGame: HubGame = {
  gameId: 'sports-design-preview',
  league: 'epl',
  homeTeam: { id: 1, name: 'Wolverhampton Wanderers', abbreviation: 'WOL' },
  awayTeam: { id: 2, name: 'Brighton & Hove Albion', abbreviation: 'BHA' },
  gameTime: '2026-09-03T18:30:00Z',
  live: false,
  score: null,
  volume: 12_000,
  markets: [market],
  marketsByType: { moneyline: [market] },
};

const resultMarket = (side: string, question: string, price: number): SportsMarket => ({
  ...market,
  id: `sports-preview-${side}-market`,
  conditionId: `sports-preview-${side}-condition`,
  question,
  negRisk: true,
  outcomes: ['Yes', 'No'],
  outcomePrices: [price, 1 - price],
  bestAsk: price,
  clobTokenIds: [`sports-preview-three-${side}`, `sports-preview-three-${side}-no`],
});

const results = [
  resultMarket('home', 'Will Wolverhampton Wanderers win?', 0.58),
  resultMarket('draw', 'Will the match end in a draw?', 0.06),
  resultMarket('away', 'Will Brighton & Hove Albion win?', 0.38),
];

export const sportsPreviewThreeWayGame: HubGame = {
  ...sportsPreviewGame,
  gameId: 'sports-design-preview-three-way',
  markets: results,
  marketsByType: { moneyline: results },
};
