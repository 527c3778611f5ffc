import { walletPerformance } from '../performance/wallet.fixture';
import type { WalletPerformance } from '../performance/walletPerformance';
import { formatPercentFromDecimal, formatTraderUsd } from '../traderFormat';
import {
  defaultFormatTimeAgo,
  formatEvPerTrade,
  formatSharpe,
  getWalletAvatarPalette,
  getWalletPerformanceCardViewModel,
  truncateCardAddress,
} from './walletCard';

test.each([
  [truncateCardAddress, '0x1234567890', '0x1234567890'],
  [truncateCardAddress, '0x12345678901', '0x1234...8901'],
  [formatPercentFromDecimal, 0.625, '62.5%'],
  [formatPercentFromDecimal, -0.0004, '0.0%'],
  [formatPercentFromDecimal, Number.NaN, '--'],
  [formatTraderUsd, 1000, '$1.0K'],
  [formatTraderUsd, -2_500_000, '-$2.50M'],
  [formatTraderUsd, 3e9, '$3.00B'],
  [formatTraderUsd, 0.5, '$0.5000'],
  [formatTraderUsd, null, '--'],
  [formatEvPerTrade, 1_500_000, '$1500.0K'],
  [formatEvPerTrade, -12, '-$12.00'],
  [formatSharpe, 1.234, '1.23'],
  [formatSharpe, undefined, '--'],
])('%p writes %p as "%s"', (format, value, text) => {
  expect((format as (value: unknown) => string)(value)).toBe(text);
});

test('a time ago is told in its largest whole unit', () => {
  const ago = (seconds: number) => defaultFormatTimeAgo(Date.now() - seconds * 1000);
  expect([30, 90, 7200, 3 * 86_400].map(ago)).toEqual(['30s', '1m', '2h', '3d']);
});

/** A wallet that holds `positionsValue` dollars. */
const holding = (positionsValue: number, changes: Partial<WalletPerformance> = {}) => {
  const wallet = walletPerformance(changes);
  const { intelligence } = wallet;
  return {
    ...wallet,
    intelligence: intelligence?.summary && {
      ...intelligence,
      summary: { ...intelligence.summary, activePositionsValue: positionsValue },
    },
  };
};

test.each([
  [holding(230), 'All-Time P&L', '$1.2K', 'Positions', '$230.00'],
  [holding(0), 'All-Time P&L', '$1.2K', 'ROI', '12.0%'],
  [holding(230, { netProfitUsd: undefined }), 'Position Value', '$230.00', 'Win Rate', '62.5%'],
  [holding(0, { netProfitUsd: undefined, roi: 0.04 }), 'Win Rate', '62.5%', 'ROI', '0.0%'],
  [
    walletPerformance({ netProfitUsd: 0, roi: undefined, intelligence: undefined }),
    'All-Time P&L',
    '$0.0000',
    'ROI',
    '--',
  ],
])('the hero is the strongest figure that is known', (wallet, ...hero) => {
  const card = getWalletPerformanceCardViewModel(wallet);
  expect([card.heroLabel, card.heroValue, card.heroSecondaryLabel, card.heroSecondaryValue]).toEqual(hero);
});

test('the line follows the wins in the order of their times, and a short history is drawn from rates', () => {
  const win = (profitUsd: number, redeemedAt: number) => ({ profitUsd, redeemedAt });
  const chart = (recentWins: { profitUsd: number; redeemedAt: number }[], activePositionsValue: number) =>
    getWalletPerformanceCardViewModel(
      walletPerformance({
        roi: 20,
        recencyWeightedScore: 0.5,
        intelligence: { recentWins, summary: { activePositionsValue } },
      }),
    ).chartValues;
  expect(chart([win(5, 1_700_000_200), win(10, 1_700_000_100)], 0)).toEqual([10, 15]);
  expect(chart([win(10, 1)], 40)).toEqual([10, 20]);
  const shape = chart([win(10, 1)], 0);
  expect(shape).toHaveLength(7);
  [-0.12, 0.07, 0.18, 0.375, 0.22, 0.475, 0.24].forEach((value, place) => {
    expect(shape[place]).toBeCloseTo(value);
  });
});

test('the last trade may be told in seconds; a wallet of unknown skill has the neutral face', () => {
  const lastTrade = (lastTradeAt: number) =>
    getWalletPerformanceCardViewModel(
      walletPerformance({ intelligence: { activePositions: [{ lastTradeAt }] } }),
    ).latestTradeTimestamp;
  expect([lastTrade(1_700_000_000), lastTrade(1_700_000_000_123)]).toEqual([
    1_700_000_000_000, 1_700_000_000_123,
  ]);
  expect(getWalletAvatarPalette('insufficient_data').id).toBe('neutral');
});
