import * as v from 'valibot';
import { Figure, FilledText, knownItems, maybe, validItems, validValues } from '@/core/schemas';
import { Name, openRecord, SkillLevelName, TraderConfidence } from '../insights/traderRecords';

/** Times are in seconds or milliseconds; `toMilliseconds` of `traderFormat.ts` tells them apart. */

/** How a market is named for its row and its link. */
const marketNames = {
  title: Name,
  icon: Name,
  conditionId: Name,
  eventSlug: Name,
  marketSlug: Name,
};

const TraderPublicTrade = openRecord({
  ...marketNames,
  slug: Name,
  /** The outcome's token id. */
  asset: Name,
  /** "BUY" or "SELL". */
  side: Name,
  outcome: Name,
  valueUsd: Figure,
  timestamp: Figure,
  transactionHash: Name,
});
export type TraderPublicTrade = v.InferOutput<typeof TraderPublicTrade>;

const TraderOpenPosition = openRecord({
  ...marketNames,
  /** The outcome that is held. */
  position: Name,
  /** From 0 to 1. */
  currentPrice: Figure,
  investedUsd: Figure,
  currentValue: Figure,
  unrealizedPnl: Figure,
  lastTradeAt: Figure,
});
export type TraderOpenPosition = v.InferOutput<typeof TraderOpenPosition>;

const TraderRecentWin = openRecord({ ...marketNames, redeemedAt: Figure, profitUsd: Figure });

const Intelligence = openRecord({
  activePositions: maybe(knownItems(TraderOpenPosition)),
  recentWins: maybe(knownItems(TraderRecentWin)),
  summary: maybe(
    openRecord({
      activePositionsCount: Figure,
      activePositionsValue: Figure,
      recentWinsCount: Figure,
      recentWinsValue: Figure,
      avgWinSize: Figure,
      recentWinsProfit: Figure,
      totalUnrealizedPnl: Figure,
    }),
  ),
});

const Bayesian = openRecord({
  skillLevel: SkillLevelName,
  /** A record without it counts as having no level. */
  confidence: maybe(TraderConfidence),
  sharpeRatio: Figure,
  kellyFraction: Figure,
  decayStatus: Name,
  evPerTrade: Figure,
});

export const WalletPerformance = openRecord({
  walletAddress: FilledText,
  /** "winner", "loser", "neutral" or "insufficient_data". */
  label: Name,
  polymarketUsername: Name,
  /** In percent, as all rates here. The shrunk one, drawn to the middle for small samples, goes first. */
  winRateShrunk: Figure,
  winRate: Figure,
  winRateRaw: Figure,
  roi: Figure,
  totalResolvedTrades: Figure,
  marketsTraded: Figure,
  /** Goes before `totalResolvedTrades`. */
  tradesTracked: Figure,
  /** A fraction. */
  recencyWeightedScore: Figure,
  /** What closed positions brought. Open ones are in `intelligence.summary.totalUnrealizedPnl`. */
  netProfitUsd: Figure,
  totalVolumeUsd: Figure,
  lastTradeAt: Figure,
  recentTrades: maybe(knownItems(TraderPublicTrade)),
  /** By category, with `winRate` as a fraction. */
  categoryBias: maybe(validValues(openRecord({ total: Figure, winRate: Figure }))),
  intelligence: maybe(Intelligence),
  /** Missing for wallets without a scoring. */
  bayesian: maybe(Bayesian),
  capitalProfile: maybe(openRecord({ growthType: Name, depositTier: Name, multiplier: Figure })),
});
/** Everything that is known of one public wallet. Any figure may be missing, and then it is unknown. */
export type WalletPerformance = v.InferOutput<typeof WalletPerformance>;

export const WalletPerformanceDetail = openRecord({ data: WalletPerformance });
export type WalletPerformanceDetail = v.InferOutput<typeof WalletPerformanceDetail>;

export const WalletPerformancePage = v.pipe(
  openRecord({ data: v.array(v.unknown()) }),
  v.transform(({ data, ...page }) => ({
    ...page,
    data: v.parse(knownItems(WalletPerformance), data),
    /** How many wallets the server sent, damaged records included: the next page starts after them. */
    received: data.length,
  })),
);
export type WalletPerformancePage = v.InferOutput<typeof WalletPerformancePage>;

/** Wallets of which nothing is known come without a record. */
export const WalletPerformanceBatch = openRecord({
  traders: validItems(
    openRecord({
      address: FilledText,
      data: maybe(WalletPerformanceDetail),
    }),
  ),
});
