import type { CurrentPnlLeaderboardEntry, EmergingWinnerTrader } from '../insights/traderRecords';
import type { WalletPerformance } from '../performance/walletPerformance';

/**
 * A wallet of the board of open positions in the form of a record. The board tells what the wallet holds and nothing
 * else: the label and the rates only fill their places. Cards show `knownOf` it.
 */
export function currentPnlToSummary({
  address,
  positionCount,
  totalValue,
  unrealizedPnl,
}: CurrentPnlLeaderboardEntry): WalletPerformance {
  return {
    walletAddress: address,
    label: 'winner',
    winRate: 0,
    winRateRaw: 0,
    winRateShrunk: 0,
    roi: 0,
    totalResolvedTrades: 0,
    marketsTraded: positionCount,
    recentTrades: [],
    intelligence: {
      activePositions: [],
      recentWins: [],
      summary: {
        ...NO_POSITIONS,
        activePositionsCount: positionCount,
        activePositionsValue: totalValue,
        totalUnrealizedPnl: unrealizedPnl,
      },
    },
  };
}

/** The same without what nobody knows. */
export function knownOf(entry: CurrentPnlLeaderboardEntry): WalletPerformance {
  const { walletAddress, intelligence } = currentPnlToSummary(entry);
  const { activePositionsCount, activePositionsValue, totalUnrealizedPnl } = intelligence?.summary ?? {};
  return {
    walletAddress,
    intelligence: { summary: { activePositionsCount, activePositionsValue, totalUnrealizedPnl } },
  };
}

/** For whoever takes a press on a trader before their wallet's record is there. */
export function winnerToSummary(trader: EmergingWinnerTrader): WalletPerformance {
  const { walletAddress, winRate, tradeCount } = trader;
  const { skillLevel, confidence, sharpeRatio, kellyFraction, decayStatus, evPerTrade } = trader;
  return {
    walletAddress,
    label: 'winner',
    winRate,
    winRateRaw: winRate,
    winRateShrunk: winRate,
    roi: 0,
    totalResolvedTrades: tradeCount,
    marketsTraded: tradeCount,
    recentTrades: [],
    intelligence: { activePositions: [], recentWins: [], summary: NO_POSITIONS },
    bayesian: { skillLevel, confidence, sharpeRatio, kellyFraction, decayStatus, evPerTrade },
  };
}

const NO_POSITIONS = {
  activePositionsCount: 0,
  activePositionsValue: 0,
  recentWinsCount: 0,
  recentWinsValue: 0,
  avgWinSize: 0,
  recentWinsProfit: 0,
};
