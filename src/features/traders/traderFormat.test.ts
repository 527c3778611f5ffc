import { formatTimeAgo } from '@/core/markets/texts/timeTexts';
import { lightTheme } from '@/ui/theme/theme';
import { walletPerformance } from './performance/wallet.fixture';
import {
  adaptEquityCurveToChartData,
  adaptPnlCurveToChartData,
  buildChartSeries,
  formatEntryPrice,
  formatPercentFromDecimal,
  formatPercentValue,
  formatTokenCount,
  formatTraderCount,
  formatTraderUsd,
  formatUsdWithSign,
  getLatestTradeTimestamp,
  getMoodPalette,
  getTopCategories,
  resolveTraderIdentity,
  truncateTraderAddress,
} from './traderFormat';

test('figures are written by their own rules, and unknown ones read "--"', () => {
  const rows: [(value: number | null | undefined) => string, number, string][] = [
    [formatTraderUsd, 1_234_567, '$1.23M'],
    [formatTraderUsd, 2.5e9, '$2.50B'],
    [formatTraderUsd, 999.999, '$1000.00'],
    [formatTraderUsd, 1000, '$1.0K'],
    [formatTraderUsd, -0.25, '-$0.2500'],
    [formatUsdWithSign, 1500, '+$1.5K'],
    [formatUsdWithSign, -1500, '-$1.5K'],
    [formatUsdWithSign, 0, '$0.0000'],
    [formatPercentFromDecimal, 0.25, '25.0%'],
    [formatPercentValue, 12.34, '+12.3%'],
    [formatPercentValue, -5, '-5.0%'],
    [formatTraderCount, 1_200_000, '1,200,000'],
    [formatTokenCount, 12.5, '12.5'],
    [formatTokenCount, 2500.4, '2,500'],
    [formatEntryPrice, 0.42, '42.0c'],
  ];
  for (const [format, value, text] of rows) {
    expect([format.name, value, format(value)]).toEqual([format.name, value, text]);
    expect([null, undefined, Number.NaN].map(format)).toEqual(['--', '--', '--']);
  }
  expect(truncateTraderAddress(`0x${'1'.repeat(36)}abcd`)).toBe('0x111111...1111abcd');
  expect(truncateTraderAddress('sixteen letters!')).toBe('sixteen letters!');
});

test('times may come in seconds or milliseconds', () => {
  const ago = (seconds: number) => Date.now() - seconds * 1000;
  expect([59, 90, 25 * 3600, -300].map((seconds) => formatTimeAgo(ago(seconds)))).toEqual([
    'just now',
    '1m ago',
    '1d ago',
    'just now',
  ]);
  expect(formatTimeAgo(Math.floor(ago(7200) / 1000))).toBe('2h ago');

  const newest = Date.UTC(2026, 0, 9);
  const wallet = walletPerformance({ lastTradeAt: undefined });
  const [trade] = wallet.recentTrades ?? [];
  if (!trade) throw new Error('The sample has no trade');
  // The newest trade is told in seconds, and is a smaller number than the older positions.
  const mixed = { ...wallet, recentTrades: [{ ...trade, timestamp: newest / 1000 }] };
  expect(getLatestTradeTimestamp(mixed)).toBe(newest);
  expect(getLatestTradeTimestamp({ ...mixed, lastTradeAt: 1_700_000_000 })).toBe(1_700_000_000);
  expect(
    getLatestTradeTimestamp({ lastTradeAt: undefined, intelligence: undefined, recentTrades: [] }),
  ).toBeUndefined();
});

test('series and categories come from what the record holds', () => {
  expect(buildChartSeries(walletPerformance())).toEqual([300, 800, 1200]);
  expect(buildChartSeries({ intelligence: undefined })).toEqual([]);
  expect(getTopCategories(walletPerformance())).toEqual([
    { category: 'politics', total: 12, winRate: 70 },
    { category: 'sports', total: 8, winRate: 50 },
  ]);
  const equity = (...times: number[]) =>
    adaptEquityCurveToChartData(times.map((t, cumPnl) => ({ t, cumPnl }))).map(({ unixTime, close }) => [
      unixTime,
      close,
    ]);
  expect(equity(1, 1, 2)).toEqual([
    [1, 1],
    [2, 2],
  ]);
  expect(equity(1, 1)).toEqual([]);
  expect(
    adaptPnlCurveToChartData([
      { t: 1, p: 5 },
      { t: 1, p: 6 },
    ]),
  ).toHaveLength(2);
});

test.each([
  [{ skillLevel: 'PROVEN_WINNER', walletLabel: 'loser' }, 'winner', 'Proven Winner'],
  [{ skillLevel: 'NO_EDGE', walletLabel: 'winner' }, 'winner', 'Winner'],
  [{ skillLevel: 'NO_EDGE' }, 'loser', 'No Edge'],
  [{ skillLevel: 'PROMISING', traderClass: 'LOSER' }, 'loser', 'Loser'],
  [{ traderClass: 'BOT', walletLabel: 'insufficient_data' }, 'neutral', 'Bot'],
  [{ walletLabel: 'insufficient_data' }, 'neutral', 'Insufficient Data'],
  [{}, 'neutral', 'Neutral'],
])('%j is called %s: %s', (standing, label, text) => {
  expect(resolveTraderIdentity(standing)).toMatchObject({ label, badge: { text } });
});

test('moods are painted in the colours of the theme', () => {
  const { colors } = lightTheme;
  expect(getMoodPalette('loser', lightTheme)).toMatchObject({ id: 'loser', stroke: colors.down });
  expect(getMoodPalette('loser', lightTheme).face).toMatch(/^rgba\(.*,0\.133\)$/);
  expect(getMoodPalette('insufficient_data', lightTheme).id).toBe('neutral');
});
