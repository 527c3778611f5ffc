import * as v from 'valibot';
import { anyRecord, Figure, FilledText, KnownFigure, knownItems, maybe, orNull } from '@/core/schemas';
import type { SkillLevel } from '@/ui/display/SkillLevelBadge';

/**
 * Records of people who trade, as the analytics service tells them. A figure that it leaves out is undefined, never 0:
 * people risk money on these.
 */

/** Keeps fields that it does not know, as a newer server sends them. The type names the known ones alone. */
export const openRecord = <const Entries extends v.ObjectEntries>(entries: Entries) =>
  v.looseObject(entries) as unknown as v.ObjectSchema<Entries, undefined>;

export const Name = maybe(v.string());
const IsoTime = maybe(v.string());
/** The service may add levels; the badge draws nothing for those that it does not know. */
export const SkillLevelName = maybe(v.custom<SkillLevel>((level) => typeof level === 'string'));

/** How sure the service is that a trader has an edge. */
export const TraderConfidence = openRecord({
  /** From 0 to 1, as the two bounds. */
  pointEstimate: Figure,
  lowerBound: Figure,
  upperBound: Figure,
  /** "HIGH", "MEDIUM" or "LOW". */
  level: Name,
  sampleCount: Figure,
});
export type TraderConfidence = v.InferOutput<typeof TraderConfidence>;

export const EmergingWinnerTrader = openRecord({
  walletAddress: FilledText,
  skillLevel: SkillLevelName,
  confidence: maybe(TraderConfidence),
  /** In percent. */
  winRate: Figure,
  tradeCount: Figure,
  /** In dollars, as `evAdjusted`. */
  evPerTrade: Figure,
  evAdjusted: Figure,
  sharpeRatio: Figure,
  sortinoRatio: Figure,
  kellyFraction: Figure,
  halfKelly: Figure,
  /** "STABLE", for one. */
  decayStatus: Name,
  totalVolumeUsd: Figure,
  category: Name,
  lastTradeAt: IsoTime,
});
/** One trader with an edge. */
export type EmergingWinnerTrader = v.InferOutput<typeof EmergingWinnerTrader>;

export const EmergingWinners = openRecord({ traders: knownItems(EmergingWinnerTrader) });
export type EmergingWinners = v.InferOutput<typeof EmergingWinners>;

export const CurrentPnlLeaderboardEntry = openRecord({
  address: FilledText,
  positionCount: Figure,
  totalValue: Figure,
  unrealizedPnl: Figure,
});
/** What a wallet holds now, and how it stands. It says nothing of how often the wallet was right. */
export type CurrentPnlLeaderboardEntry = v.InferOutput<typeof CurrentPnlLeaderboardEntry>;

export const CurrentPnlLeaderboard = openRecord({ wallets: knownItems(CurrentPnlLeaderboardEntry) });
export type CurrentPnlLeaderboard = v.InferOutput<typeof CurrentPnlLeaderboard>;

/** One page of Polymarket's own board. */
export interface OfficialLeaderboardQuery {
  /** "OVERALL", "POLITICS", "SPORTS", "CRYPTO", "CULTURE", "MENTIONS", "WEATHER", "ECONOMICS", "TECH", "FINANCE". */
  category: string;
  timePeriod: 'DAY' | 'WEEK' | 'MONTH' | 'ALL';
  orderBy: 'PNL' | 'VOL';
  limit: number;
  offset: number;
  /** A wallet or a name whose place is wanted. */
  user?: string;
  userName?: string;
}

const NameOrNothing = orNull(v.string());

export const OfficialLeaderboardEntry = openRecord({
  rank: KnownFigure,
  /** As the server wrote it; the address of the trader's page. */
  proxyWallet: FilledText,
  userName: NameOrNothing,
  profileImage: NameOrNothing,
  xUsername: NameOrNothing,
  /** In dollars, over the board's period. */
  pnl: orNull(KnownFigure),
  vol: orNull(KnownFigure),
  /** The public profile that owns the wallet. */
  nuvraProfileId: Name,
});
export type OfficialLeaderboardEntry = v.InferOutput<typeof OfficialLeaderboardEntry>;

export const OfficialLeaderboard = openRecord({
  traders: knownItems(OfficialLeaderboardEntry),
  total: Figure,
  hasMore: maybe(v.boolean()),
  nextOffset: Figure,
});
export type OfficialLeaderboard = v.InferOutput<typeof OfficialLeaderboard>;

export const TraderPnlCurve = openRecord({
  points: knownItems(
    openRecord({
      /** In seconds. */
      t: KnownFigure,
      /** Profit up to then, in dollars. */
      p: KnownFigure,
    }),
  ),
});
export type TraderPnlCurve = v.InferOutput<typeof TraderPnlCurve>;

export const TraderScore = openRecord({
  data: openRecord({ tradeCount: Figure, evPerTrade: Figure }),
});
export type TraderScore = v.InferOutput<typeof TraderScore>;

/** An answer that is handed on as it came, as long as it is a record at all. */
export const PlainAnswer = anyRecord();
