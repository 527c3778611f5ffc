import type { BookmarkMeta } from '@/core/markets/bookmarks/bookmarksStore';
import type { TraderScore } from '@/features/traders/insights/traderRecords';
import { walletPerformance } from '@/features/traders/performance/wallet.fixture';
import type { WalletPerformance } from '@/features/traders/performance/walletPerformance';
import { toWatchlistTrader } from './traderRecord';

const SAVED_AT = Date.UTC(2026, 0, 5);
const trader = (meta?: BookmarkMeta, summary?: Partial<WalletPerformance>, score?: TraderScore['data']) =>
  toWatchlistTrader({ slug: '0xabc', bookmarkedAt: SAVED_AT, meta }, summary, score).trader;

test('a trader of whom nothing is known is promising, no more', () => {
  expect(trader()).toMatchObject({
    walletAddress: '0xabc',
    skillLevel: 'PROMISING',
    confidence: { pointEstimate: 0.5, level: 'LOW' },
    tradeCount: undefined,
    winRate: undefined,
    evPerTrade: undefined,
    lastTradeAt: '2026-01-05T00:00:00.000Z',
  });
});

const { bayesian } = walletPerformance();
const scoring = bayesian && { ...bayesian, skillLevel: 'INSUFFICIENT_DATA' as const };

test('what is known now outranks what was stored', () => {
  const stored = { traderLabel: 'winner', traderSkillLevel: 'PROVEN_WINNER', traderTradeCount: 7 };
  expect(trader(stored)).toMatchObject({ skillLevel: 'PROVEN_WINNER', tradeCount: 7 });
  expect(trader({ traderLabel: 'winner' }, { label: 'loser' })).toMatchObject({
    skillLevel: 'NO_EDGE',
    confidence: { pointEstimate: 0.5 },
  });
  expect(trader(stored, { label: 'loser' }).skillLevel).toBe('NO_EDGE');
  expect(trader(stored, { bayesian: scoring }).skillLevel).toBe('PROMISING');
  expect(trader(stored, { tradesTracked: 0 }, { tradeCount: 3 }).tradeCount).toBe(0);
  expect(trader(stored, {}, { tradeCount: 3 }).tradeCount).toBe(3);
});

test.each([
  [0.99, 'HIGH', 0.97, 1],
  [0.85, 'HIGH', 0.83, 0.87],
  [0.6, 'MEDIUM', 0.58, 0.62],
  [0.59, 'LOW', 0.57, 0.61],
  [0.01, 'LOW', 0, 0.03],
])('an estimate of %d is %s, and stays between 0 and 1', (traderConfidence, level, lower, upper) => {
  const { confidence } = trader({ traderConfidence });
  expect(confidence?.level).toBe(level);
  expect(confidence?.lowerBound).toBeCloseTo(lower);
  expect(confidence?.upperBound).toBeCloseTo(upper);
});

test('damaged records are no reason to fail', () => {
  const damaged = { lastTradeAt: 'yesterday', traderConfidence: 'high', traderSkillLevel: 'GREAT' };
  expect(trader(damaged, {})).toMatchObject({
    skillLevel: 'PROMISING',
    confidence: { pointEstimate: 0.5 },
    lastTradeAt: '2026-01-05T00:00:00.000Z',
  });
});
