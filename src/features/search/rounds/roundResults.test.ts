import type { RoundGroup, SearchRound } from './roundCatalogue';
import { buildUpOrDownSmartSearchResults, isUpOrDownSmartSearchQuery } from './roundResults';

const NOW = 1000;
const round = (
  slug: string,
  from: number,
  until: number,
  fields: Partial<SearchRound> = {},
): SearchRound => ({
  slug,
  asset: 'BTC',
  candleStartTime: from,
  candleEndTime: until,
  upPrice: 0.6,
  downPrice: 0.4,
  openPrice: 100,
  ...fields,
});
const group = (asset: string, timeframes: RoundGroup['timeframes']): RoundGroup => ({
  asset,
  assetName: asset.toLowerCase(),
  icon: 'coin.png',
  timeframes,
});
const btc = group('BTC', {
  '5m': { current: round('live-5m', 900, 1200), upcoming: [round('next-5m', 1200, 1500)] },
  '1h': { current: round('live-1h', 0, 3600), upcoming: [round('next-5m', 1200, 1500)] },
});
const find = (query: string, groupedMarkets?: RoundGroup[], limit?: number) =>
  buildUpOrDownSmartSearchResults({ groupedMarkets, query, nowSeconds: NOW, limit });

test.each([
  ['BTC up or down?', true],
  ['up-or-down', true],
  ['hyperliquid', true],
  ['binance rounds', true],
  ['solar btcusd', false],
  [' ', false],
])('"%s" asks for rounds: %s', (query, asks) => expect(isUpOrDownSmartSearchQuery(query)).toBe(asks));

test('running and short rounds come first, each once', () => {
  expect(find('rounds', [btc]).map(({ id, score }) => [id, score])).toEqual([
    ['live-5m', 110],
    ['live-1h', 108],
    ['next-5m', 100],
  ]);
  expect(find('rounds', [btc], 1)).toHaveLength(1);
  expect(find('rounds')).toEqual([]);
});

test('named coins are the only ones, and count for more', () => {
  const eth = group('ETH', { daily: { current: round('eth', 0, 9000), upcoming: [] } });
  expect(find('eth sol', [btc, eth]).map(({ id, score }) => [id, score])).toEqual([['eth', 126]]);
});

test('an old catalogue brings no round back that is over', () => {
  const over = group('BTC', {
    '5m': {
      current: round('ended', 700, NOW),
      upcoming: [round('decided', 900, 1200, { isResolved: true })],
    },
  });
  expect(find('btc', [over])).toEqual([]);
});

test('a price that is not known is no difference', () => {
  const [row] = find('btc', [btc]);
  expect(row).toMatchObject({
    title: 'btc Up or Down',
    subtitle: 'BTC · 5m round',
    imageUrl: 'coin.png',
    status: 'live',
    reason: 'live',
    upOrDown: { currentPrice: null, targetPrice: 100, priceDelta: null },
    action: { type: 'open_up_or_down', slug: 'live-5m' },
  });
});
