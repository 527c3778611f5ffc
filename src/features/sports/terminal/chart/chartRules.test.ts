import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { buildOutcomesFromMarkets, resolveOutcomeProbabilities } from './outcomes';
import {
  formatTradeAmount,
  getVisibleTrades,
  mergeTickerTrades,
  toLiveTrade,
  toSeededTrades,
} from './tradeTicker';

const t = (_key: string, english: unknown) => String(english);
const palette = { homeColor: 'home', awayColor: 'away', drawColor: 'draw' };

const chart = (game: HubGame, selected?: SportsMarket) =>
  buildOutcomesFromMarkets(game, selected, t, palette).map(
    ({ tokenId, label, color, probability }) => `${tokenId} ${label} ${color} ${probability}`,
  );

test('a market of two teams gives both its outcomes', () => {
  const market = sportsMarket('m', {
    outcomes: ['los angeles lakers ', 'Boston Celtics'],
    outcomePrices: [0.4],
  });
  expect(chart(hubGame({ markets: [market] }))).toEqual([
    'm-yes Los Angeles Lakers home 0.4',
    'm-no Boston Celtics away null',
  ]);
});

test('three results give an outcome each, under their own teams’ names', () => {
  const game = soccerGame('Dundee', 'Dundee United');
  expect(chart(game)).toEqual([
    'm0-yes Dundee home 0.6',
    'm1-yes Draw draw 0.6',
    'm2-yes Dundee United away 0.6',
  ]);
  const [home, draw, away] = game.markets as [SportsMarket, SportsMarket, SportsMarket];
  const withoutTokens = { ...home, clobTokenIds: ['m0-yes'] };
  expect(chart({ ...game, marketsByType: { moneyline: [withoutTokens, draw, away] } })).toHaveLength(2);
  expect(chart(game, withoutTokens)).toEqual([]);
});

test('the draw has its own colour and chance in every language', () => {
  const game = soccerGame('Empoli', 'Chelsea');
  game.homeTeam.abbreviation = 'EMP';
  const inSpanish = (key: string, english: unknown) =>
    key === 'sports.common.draw' ? 'Empate' : String(english);
  const outcomes = buildOutcomesFromMarkets(game, null, inSpanish, palette);
  expect(outcomes.map(({ label, color }) => `${label} ${color}`)).toEqual([
    'Empoli home',
    'Empate draw',
    'Chelsea away',
  ]);
  expect(resolveOutcomeProbabilities(game, outcomes).drawPrice).toBe(0.6);
});

test('a selected market is charted alone', () => {
  const total = sportsMarket('total', { outcomes: ['Over', 'Under'], sportsMarketType: 'totals' });
  const game = hubGame({ markets: [sportsMarket('m'), total] });
  expect(chart(game, total)).toEqual(['total-yes Over home 0.6', 'total-no Under away 0.4']);
  expect(chart(hubGame())).toEqual([]);
});

test.each([
  ['LAL', 'homePrice'],
  ['LAL -3.5', undefined],
  ['Boston Celtics vs. Los Angeles Lakers', 'homePrice'],
  ['The Boston Celtics', 'awayPrice'],
  ['Draw (Boston Celtics)', 'drawPrice'],
  ['No', undefined],
])('the chance of "%s" counts for %s', (name, side) => {
  const none = { homePrice: null, awayPrice: null, drawPrice: null };
  expect(resolveOutcomeProbabilities(hubGame(), [{ name, probability: 0.3 }])).toEqual(
    side ? { ...none, [side]: 0.3 } : none,
  );
});

test('a team whose name contains the other’s has a chance of its own', () => {
  const game = soccerGame('Dundee', 'Dundee United');
  const outcomes = [
    { name: 'Dundee', probability: 0.5 },
    { name: 'Dundee United', probability: 0.2 },
  ];
  expect(resolveOutcomeProbabilities(game, outcomes)).toMatchObject({ homePrice: 0.5, awayPrice: 0.2 });
});

const colors = {
  tradeColorByAssetId: new Map([['known', 'own']]),
  game: hubGame(),
  palette,
};

test('a trade is worth its shares at their price', () => {
  const trade = (size: unknown, price: unknown, side = 'BUY', tokenId = 'known') =>
    toLiveTrade(tokenId, { size, price, side, timestamp: 1 }, colors);
  expect(trade('2000', '0.5')).toEqual({
    id: 'known:1:BUY:0.5:2000',
    amount: 1000,
    color: 'own',
    isLarge: true,
  });
  expect(trade('1999', '0.5')).toMatchObject({ amount: 999.5, isLarge: false });
  expect([trade('0', '0.5'), trade('-4', '0.5'), trade('many', '0.5'), trade('4', undefined)]).toEqual([
    null,
    null,
    null,
    null,
  ]);
  expect([trade('4', '1', 'SELL', 'other')?.color, trade('4', '1', 'BUY', 'other')?.color]).toEqual([
    'away',
    'home',
  ]);
});

test('earlier trades have the colour of their outcome', () => {
  const trade = { transactionHash: '0x1', timestamp: 5, size: 10, price: 0.25, side: 'BUY' };
  const trades = [
    { ...trade, asset: 'known', outcome: 'Yes' },
    { ...trade, asset: 'x', outcome: 'Boston Celtics' },
    { ...trade, asset: 'x', outcome: 'Draw' },
    { ...trade, size: 0 },
  ] as unknown as Parameters<typeof toSeededTrades>[0];
  expect(toSeededTrades(trades, colors).map(({ id, amount, color }) => `${id} ${amount} ${color}`)).toEqual([
    '0x1:5:10:BUY:0 2.5 own',
    '0x1:5:10:BUY:1 2.5 away',
    '0x1:5:10:BUY:2 2.5 draw',
  ]);
});

test.each([
  [2.5, '+ $3'],
  [999.6, '+ $1,000'],
  [1000, '+ $1.0K'],
  [999_960, '+ $1000.0K'],
  [1_230_000, '+ $1.2M'],
])('%d dollars read "%s"', (amount, text) => expect(formatTradeAmount(amount)).toBe(text));

test('a longer list goes round', () => {
  const trades = [0, 1, 2, 3, 4, 5].map((id) => ({ id: String(id), amount: 1, color: '', isLarge: false }));
  const ids = (list: typeof trades) => list.map(({ id }) => id).join('');
  expect(ids(getVisibleTrades(trades, 4, 4))).toBe('4501');
  expect(ids(getVisibleTrades(trades.slice(0, 4), 2, 4))).toBe('0123');
  expect(ids(mergeTickerTrades(trades.slice(2, 4), trades))).toBe('230145');
});
