import { walletPerformance } from '../performance/wallet.fixture';
import {
  chooseTraderSource,
  passesRecordFilter,
  type TraderDiscoveryFilter,
  toTraderDiscoveryProps,
  toWinnersFilter,
} from './traderFilter';
import { currentPnlToSummary, knownOf } from './walletSummaries';

test('the list of traders takes rates as fractions', () => {
  expect(toTraderDiscoveryProps({ minWinRate: 55, minRoi: 0, traderLabel: 'winner', minStreak: 3 })).toEqual({
    view: 'all',
    label: 'winner',
    minWinRate: 0.55,
    minStreak: 3,
  });
});

test.each<[ReturnType<typeof chooseTraderSource>, TraderDiscoveryFilter]>([
  ['wallets', { view: 'all', label: 'loser', category: 'sports', minWinRate: 0.5, minRoi: 0.1 }],
  ['wallets', { view: 'all', profitableOnly: false }],
  ['scored', { view: 'all', preset: 'steady-hands' }],
  ['scored', { view: 'all', minAvgWin: 100 }],
  ['scored', { view: 'hot_hands' }],
  ['scored', { view: 'emerging' }],
  ['open-profit', { view: 'current_pnl', label: 'loser' }],
  ['scored', { view: 'current_pnl', category: 'sports' }],
])('"%s" answers %j', (source, filter) => {
  expect(chooseTraderSource(filter)).toBe(source);
});

test('what a trade is worth is asked for by its name in the request', () => {
  expect(toWinnersFilter({ view: 'emerging', minAvgWin: 100, profitableOnly: false })).toMatchObject({
    minEvPerTrade: 100,
    maxTrades: 50,
    profitableOnly: undefined,
  });
});

test('an unknown figure does not pass a filter', () => {
  const passes = (filter: Partial<TraderDiscoveryFilter>, wallet = walletPerformance()) =>
    passesRecordFilter(wallet, { view: 'all', ...filter });
  expect([
    passes({ label: 'all' }),
    passes({ label: 'winner', minRoi: 0.12, minActivePositions: 2 }),
    passes({ minRoi: 0.13 }),
    passes({ minRoi: 0.01 }, walletPerformance({ roi: undefined })),
  ]).toEqual([true, true, false, false]);
});

test('a wallet of the open positions’ board is shown without what only fills its summary', () => {
  const entry = { address: '0x1', positionCount: 3, totalValue: 1200, unrealizedPnl: -50 };
  expect(currentPnlToSummary(entry)).toMatchObject({ label: 'winner', roi: 0, marketsTraded: 3 });
  expect(knownOf(entry)).toEqual({
    walletAddress: '0x1',
    intelligence: {
      summary: { activePositionsCount: 3, activePositionsValue: 1200, totalUnrealizedPnl: -50 },
    },
  });
});
