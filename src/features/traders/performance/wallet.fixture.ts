import type { WalletPerformance } from './walletPerformance';

/** A winning wallet with two open positions and three wins, for tests. */
export function walletPerformance(changes: Partial<WalletPerformance> = {}): WalletPerformance {
  const market = (name: string) => ({
    title: `Will ${name} win?`,
    icon: undefined,
    conditionId: `0x${name}`,
    eventSlug: name,
    marketSlug: `${name}-wins`,
  });
  const position = (name: string, unrealizedPnl: number, lastTradeAt: number) => ({
    ...market(name),
    position: 'Yes',
    currentPrice: 0.6,
    investedUsd: 100,
    currentValue: 100 + unrealizedPnl,
    unrealizedPnl,
    lastTradeAt,
  });
  const win = (name: string, profitUsd: number, redeemedAt: number) => ({
    ...market(name),
    profitUsd,
    redeemedAt,
  });
  return {
    walletAddress: `0x${'ab'.repeat(20)}`,
    label: 'winner',
    polymarketUsername: undefined,
    winRateShrunk: 62.5,
    winRate: 65,
    winRateRaw: 65,
    roi: 12,
    totalResolvedTrades: 20,
    marketsTraded: 18,
    tradesTracked: 22,
    recencyWeightedScore: 0.4,
    netProfitUsd: 1200,
    totalVolumeUsd: 25_000,
    lastTradeAt: Date.UTC(2026, 0, 5),
    recentTrades: [
      {
        ...market('ada'),
        slug: undefined,
        asset: 'ada-token',
        side: 'BUY',
        outcome: 'Yes',
        valueUsd: 100,
        timestamp: Date.UTC(2026, 0, 5),
        transactionHash: '0x1',
      },
    ],
    categoryBias: { politics: { total: 12, winRate: 0.7 }, sports: { total: 8, winRate: 0.5 } },
    intelligence: {
      activePositions: [position('ada', 40, Date.UTC(2026, 0, 5)), position('bo', -10, Date.UTC(2026, 0, 4))],
      recentWins: [
        win('cy', 300, Date.UTC(2026, 0, 1)),
        win('di', 500, Date.UTC(2026, 0, 2)),
        win('ed', 400, Date.UTC(2026, 0, 3)),
      ],
      summary: {
        activePositionsCount: 2,
        activePositionsValue: 230,
        recentWinsCount: 3,
        recentWinsValue: 2400,
        avgWinSize: 400,
        recentWinsProfit: 1200,
        totalUnrealizedPnl: 30,
      },
    },
    bayesian: {
      skillLevel: 'EMERGING_WINNER',
      confidence: {
        pointEstimate: 0.87,
        lowerBound: 0.78,
        upperBound: 0.96,
        level: 'MEDIUM',
        sampleCount: 20,
      },
      sharpeRatio: 1.4,
      kellyFraction: 0.2,
      decayStatus: 'STABLE',
      evPerTrade: 60,
    },
    capitalProfile: { growthType: 'systematic', depositTier: 'small', multiplier: 1.3 },
    ...changes,
  };
}
