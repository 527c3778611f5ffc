import { walletPerformance } from '@/features/traders/performance/wallet.fixture';
import type { WalletPerformance } from '@/features/traders/performance/walletPerformance';
import { t } from '@/ui/language';
import { toSportsTraderCard } from './sportsTrader';

const { bayesian } = walletPerformance();
const scoring = bayesian && { ...bayesian, evPerTrade: 1e-9, sharpeRatio: undefined };
const cardOf = (changes: Partial<WalletPerformance>) =>
  toSportsTraderCard(walletPerformance({ bayesian: scoring, ...changes }), t);

test.each([
  ['Avg Sharpe', '1.23', { bayesian: scoring && { ...scoring, sharpeRatio: 1.234 } }],
  ['ROI', '+12.0%', { roi: 12 }],
  // Records tell returns in percent, small ones as well.
  ['ROI', '+0.3%', { roi: 0.25 }],
  ['Volume', '$1.5K', { roi: undefined, totalVolumeUsd: 1530 }],
  ['Edge', '--', { roi: undefined, totalVolumeUsd: undefined }],
])('a trader without an expected value shows "%s" %s', (label, value, changes) => {
  expect(cardOf(changes).metricsOverride?.evTrade).toMatchObject({ label, value, hideInfo: true });
});

test('what was lost is the headline then, and reads as a loss', () => {
  const lost = { netProfitUsd: -1500, intelligence: undefined };
  expect(cardOf(lost).heroPrimaryOverride).toMatchObject({ value: '-$1.5K', tone: 'negative' });
  expect(cardOf({ netProfitUsd: undefined }).heroPrimaryOverride).toBeUndefined();
  expect(cardOf({ ...lost, bayesian })).toMatchObject({
    heroPrimaryOverride: undefined,
    metricsOverride: undefined,
  });
});

test('without a scoring nobody is confident, and no figure is made up', () => {
  const card = cardOf({
    bayesian: undefined,
    winRateShrunk: undefined,
    winRate: undefined,
    winRateRaw: undefined,
  });
  expect(card).toMatchObject({
    showConfidence: false,
    trader: { winRate: undefined, evPerTrade: undefined, sharpeRatio: undefined },
  });
});
