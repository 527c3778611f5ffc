import * as v from 'valibot';
import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import { toMilliseconds } from '@/core/markets/texts/timeTexts';
import { maybe } from '@/core/schemas';
import type {
  EmergingWinnerTrader,
  TraderConfidence,
  TraderScore,
} from '@/features/traders/insights/traderRecords';
import type { WalletPerformance } from '@/features/traders/performance/walletPerformance';
import type { SkillLevel } from '@/ui/display/SkillLevelBadge';

/** What a saved trader's bookmark keeps of them. */
const StoredTrader = v.object({
  traderLabel: maybe(v.string()),
  traderSkillLevel: maybe(
    v.picklist(['PROVEN_WINNER', 'EMERGING_WINNER', 'PROMISING', 'NO_EDGE', 'INSUFFICIENT_DATA']),
  ),
  traderConfidence: maybe(v.number()),
  activePositionsCount: maybe(v.number()),
  lastTradeAt: maybe(v.union([v.string(), v.number()])),
  traderTradeCount: maybe(v.number()),
  traderEvPerTrade: maybe(v.number()),
});

const levelOf = (label: string | undefined): SkillLevel | undefined => {
  if (label === 'winner') return 'PROVEN_WINNER';
  return label === 'loser' ? 'NO_EDGE' : undefined;
};

interface WatchlistTrader {
  trader: EmergingWinnerTrader;
  /** Otherwise the trader's confidence only fills its place. */
  isConfidenceKnown: boolean;
  activePositionsCount: number;
}

/**
 * A saved trader as their card takes them. What is known now outranks what was stored when they were saved, and a
 * figure that neither has stays unknown: people risk money on these.
 */
export function toWatchlistTrader(
  { slug, bookmarkedAt, ...bookmark }: Pick<BookmarkEntry, 'slug' | 'bookmarkedAt' | 'meta'>,
  summary: Partial<WalletPerformance> = {},
  score: TraderScore['data'] = {},
): WatchlistTrader {
  const meta = v.parse(StoredTrader, bookmark.meta ?? {});
  const { bayesian } = summary;
  const label = summary.label ?? meta.traderLabel;
  const skillLevel =
    bayesian?.skillLevel ?? levelOf(summary.label) ?? meta.traderSkillLevel ?? levelOf(label) ?? 'PROMISING';
  const estimate = meta.traderConfidence ?? (label === 'winner' ? 0.9 : 0.5);
  const kellyFraction = bayesian?.kellyFraction;
  const evPerTrade = bayesian?.evPerTrade ?? score.evPerTrade ?? meta.traderEvPerTrade;
  return {
    trader: {
      walletAddress: summary.walletAddress || slug,
      skillLevel: skillLevel === 'INSUFFICIENT_DATA' ? 'PROMISING' : skillLevel,
      confidence: bayesian?.confidence ?? confidenceAround(estimate),
      winRate: summary.winRateShrunk ?? summary.winRate ?? summary.winRateRaw,
      tradeCount:
        summary.tradesTracked ?? summary.totalResolvedTrades ?? score.tradeCount ?? meta.traderTradeCount,
      sortinoRatio: bayesian?.sharpeRatio,
      sharpeRatio: bayesian?.sharpeRatio,
      kellyFraction,
      halfKelly: kellyFraction && kellyFraction / 2,
      decayStatus: bayesian?.decayStatus ?? 'STABLE',
      evPerTrade,
      evAdjusted: evPerTrade,
      totalVolumeUsd: summary.totalVolumeUsd,
      category: 'general',
      lastTradeAt: firstTime(summary.lastTradeAt, meta.lastTradeAt, bookmarkedAt),
    },
    isConfidenceKnown: bayesian?.confidence !== undefined || meta.traderConfidence !== undefined,
    activePositionsCount:
      summary.intelligence?.summary?.activePositionsCount ?? meta.activePositionsCount ?? 0,
  };
}

const confidenceAround = (pointEstimate: number): TraderConfidence => ({
  pointEstimate,
  lowerBound: Math.max(0, pointEstimate - 0.02),
  upperBound: Math.min(1, pointEstimate + 0.02),
  sampleCount: 0,
  level: pointEstimate >= 0.85 ? 'HIGH' : pointEstimate >= 0.6 ? 'MEDIUM' : 'LOW',
});

/** The first that reads as a date. The services write some times as numbers and some as text. */
function firstTime(...times: readonly (string | number | undefined)[]): string {
  const dates = times.flatMap((time) =>
    time ? [new Date(typeof time === 'number' ? toMilliseconds(time) : time)] : [],
  );
  return (dates.find((date) => Number.isFinite(date.getTime())) ?? new Date(0)).toISOString();
}
