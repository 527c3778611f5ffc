/*
 * Checks which queries ask for rounds and which rows a small catalogue gives at a fixed second.
 * Two BTC timeframes share one upcoming round, so order, scores and the removal of duplicates show
 * in one list.
 */
import type { UpOrDownAssetGroup } from '@/core/rounds/round';
import { groupOf, roundOf, seriesOf } from '@/core/rounds/round.fixture';
import { buildUpOrDownSmartSearchResults, isUpOrDownSmartSearchQuery } from './roundResults';

const NOW = 1000;
const round = (slug: string, candleStartTime: number, candleEndTime: number, isResolved = false) =>
  roundOf(slug, { candleStartTime, candleEndTime, isResolved });
/**
 * At second 1000 both current rounds are running, and "next-5m" starts at 1200.
 */
const btc = groupOf('BTC', {
  '5m': seriesOf({ current: round('live-5m', 900, 1200), upcoming: [round('next-5m', 1200, 1500)] }),
  '1h': seriesOf({ current: round('live-1h', 0, 3600), upcoming: [round('next-5m', 1200, 1500)] }),
});
const find = (query: string, groupedMarkets?: UpOrDownAssetGroup[], limit?: number) =>
  buildUpOrDownSmartSearchResults({ groupedMarkets, query, nowSeconds: NOW, limit });

test.each([
  ['BTC up or down?', true],
  ['up-or-down', true],
  ['hyperliquid', true],
  ['binance rounds', true],
  ['solar btcusd', false],
  [' ', false],
])('"%s" asks for rounds: %s', (query, asks) => expect(isUpOrDownSmartSearchQuery(query)).toBe(asks));

// No coin is named, so the scores are 100 + 10 - 0 for the live 5m round, 100 + 10 - 2 for the
// live 1h one and 100 for the next.
test('running and short rounds come first, each once', () => {
  expect(find('rounds', [btc]).map(({ id, score }) => [id, score])).toEqual([
    ['live-5m', 110],
    ['live-1h', 108],
    ['next-5m', 100],
  ]);
  expect(find('rounds', [btc], 1)).toHaveLength(1);
  expect(find('rounds')).toEqual([]);
});

// 100 + 20 for the named coin + 10 for running - 4 for "daily" makes 126.
test('named coins are the only ones, and count for more', () => {
  const eth = groupOf('ETH', { daily: seriesOf({ current: round('eth', 0, 9000), upcoming: [] }) });
  expect(find('eth sol', [btc, eth]).map(({ id, score }) => [id, score])).toEqual([['eth', 126]]);
});

// One round ends exactly at NOW, the other has time left but is resolved.
test('an old catalogue brings no round back that is over', () => {
  const over = groupOf('BTC', {
    '5m': seriesOf({ current: round('ended', 700, NOW), upcoming: [round('decided', 900, 1200, true)] }),
  });
  expect(find('btc', [over])).toEqual([]);
});

// A delta of -100 would show here if the unknown price were read as zero.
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
