import * as v from 'valibot';
import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import type { SkillLevel } from '@/ui/display/SkillLevelBadge';

type Maybe<Value> = Value | null | undefined;

interface Confidence {
  /** How sure it is that the trader wins, 0 to 1. */
  pointEstimate: number;
  lowerBound: number;
  upperBound: number;
  sampleCount: number;
  level: string;
}

/** What the analytics service knows of a wallet. */
export interface WalletSummary {
  walletAddress?: Maybe<string>;
  label?: Maybe<string>;
  lastTradeAt?: Maybe<string | number>;
  winRateShrunk?: Maybe<number>;
  winRate?: Maybe<number>;
  winRateRaw?: Maybe<number>;
  tradesTracked?: Maybe<number>;
  totalResolvedTrades?: Maybe<number>;
  totalVolumeUsd?: Maybe<number>;
  intelligence?: Maybe<{ summary?: Maybe<{ activePositionsCount?: Maybe<number> }> }>;
  bayesian?: Maybe<{
    skillLevel?: Maybe<SkillLevel>;
    confidence?: Maybe<Confidence>;
    sharpeRatio?: Maybe<number>;
    kellyFraction?: Maybe<number>;
    decayStatus?: Maybe<string>;
    evPerTrade?: Maybe<number>;
  }>;
}

export interface TraderScore {
  tradeCount?: Maybe<number>;
  evPerTrade?: Maybe<number>;
}

/** What does not fit counts as absent. */
const maybe = <Value>(value: v.GenericSchema<Value>) => v.fallback(v.optional(value), undefined);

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

const levelOf = (label: Maybe<string>): SkillLevel | undefined => {
  if (label === 'winner') return 'PROVEN_WINNER';
  return label === 'loser' ? 'NO_EDGE' : undefined;
};

/** A saved trader as their card takes them. What is known now outranks what was stored when they were saved. */
export function toWatchlistTrader(
  { slug, bookmarkedAt, ...bookmark }: Pick<BookmarkEntry, 'slug' | 'bookmarkedAt' | 'meta'>,
  summary: WalletSummary = {},
  score: TraderScore = {},
) {
  const meta = v.parse(StoredTrader, bookmark.meta ?? {});
  const bayesian = summary.bayesian ?? {};
  const label = summary.label ?? meta.traderLabel;
  const skillLevel =
    bayesian.skillLevel ?? levelOf(summary.label) ?? meta.traderSkillLevel ?? levelOf(label) ?? 'PROMISING';
  const estimate =
    bayesian.confidence?.pointEstimate ?? meta.traderConfidence ?? (label === 'winner' ? 0.9 : 0.5);
  const kellyFraction = bayesian.kellyFraction ?? 0;
  const sharpeRatio = bayesian.sharpeRatio ?? 0;
  const evPerTrade = bayesian.evPerTrade ?? score.evPerTrade ?? meta.traderEvPerTrade ?? 0;
  return {
    walletAddress: summary.walletAddress || slug,
    skillLevel: skillLevel === 'INSUFFICIENT_DATA' ? 'PROMISING' : skillLevel,
    confidence: bayesian.confidence ?? confidenceAround(estimate),
    winRate: summary.winRateShrunk ?? summary.winRate ?? summary.winRateRaw ?? 0,
    tradeCount:
      summary.tradesTracked ?? summary.totalResolvedTrades ?? score.tradeCount ?? meta.traderTradeCount ?? 0,
    sortinoRatio: sharpeRatio,
    sharpeRatio,
    kellyFraction,
    halfKelly: kellyFraction / 2,
    decayStatus: bayesian.decayStatus ?? 'STABLE',
    evPerTrade,
    evAdjusted: evPerTrade,
    totalVolumeUsd: summary.totalVolumeUsd ?? 0,
    category: 'general',
    lastTradeAt: firstTime(summary.lastTradeAt, meta.lastTradeAt, bookmarkedAt),
    activePositionsCount:
      summary.intelligence?.summary?.activePositionsCount ?? meta.activePositionsCount ?? 0,
  };
}

const confidenceAround = (pointEstimate: number): Confidence => ({
  pointEstimate,
  lowerBound: Math.max(0, pointEstimate - 0.02),
  upperBound: Math.min(1, pointEstimate + 0.02),
  sampleCount: 0,
  level: pointEstimate >= 0.85 ? 'HIGH' : pointEstimate >= 0.6 ? 'MEDIUM' : 'LOW',
});

/** The first that reads as a date. The services write some times as numbers and some as text. */
function firstTime(...times: readonly Maybe<string | number>[]): string {
  const dates = times.flatMap((time) => (time ? [new Date(time)] : []));
  return (dates.find((date) => Number.isFinite(date.getTime())) ?? new Date(0)).toISOString();
}
