import * as v from 'valibot';
import { validItems } from '@/core/schemas';
import { SocialAuthor } from '../posts/postRecords';

const Rank = v.pipe(v.number(), v.safeInteger(), v.minValue(1));
const Amount = v.fallback(v.nullable(v.number()), null);
const NextOffset = v.fallback(v.nullable(v.pipe(v.number(), v.safeInteger(), v.minValue(1))), null);

export interface NuvraLeaderboardFilter {
  timePeriod: 'DAY' | 'WEEK' | 'MONTH' | 'ALL';
  orderBy: 'PNL' | 'VOL';
}

export interface NuvraLeaderboardQuery extends NuvraLeaderboardFilter {
  limit: number;
  offset: number;
}

const results = { pnlUsd: Amount, volumeUsd: Amount };

const NuvraLeaderboardEntry = v.object({ rank: Rank, profile: SocialAuthor, ...results });
/** One of the app's own traders. */
export type NuvraLeaderboardEntry = v.InferOutput<typeof NuvraLeaderboardEntry>;

export const NuvraLeaderboardPage = v.object({
  /** "warming" while the board is being worked out, then "ready". */
  state: v.string(),
  /** An older board, until the new one is ready. */
  stale: v.fallback(v.boolean(), false),
  /** The snapshot that the page was cut from. Pages of two snapshots don't belong together. */
  observedAt: v.fallback(v.nullable(v.string()), null),
  entries: validItems(NuvraLeaderboardEntry),
  /** None after the last page. */
  nextOffset: NextOffset,
  /** Where the viewer stands; no `rank` for whoever is not on the board. */
  viewer: v.fallback(v.nullable(v.object({ rank: v.fallback(v.nullable(Rank), null), ...results })), null),
});
export type NuvraLeaderboardPage = v.InferOutput<typeof NuvraLeaderboardPage>;

export interface AnalystLeaderboardFilter {
  timeframe: '7D' | '30D' | 'ALL';
  category: string;
  /** Hides profiles that are known or likely to be bots. */
  excludeBots: boolean;
  limit?: number;
  offset?: number;
}

const Factor = v.fallback(v.optional(v.number()), undefined);

const AnalystLeaderboardEntry = v.object({
  rank: Rank,
  profile: SocialAuthor,
  score: v.number(),
  resolvedCalls: v.fallback(v.number(), 0),
  correctCalls: v.fallback(v.number(), 0),
  /** What the score is made of, each from 0 to 100. */
  factors: v.fallback(
    v.object({
      calibration: Factor,
      sample_confidence: Factor,
      consistency: Factor,
      usefulness: Factor,
      recency: Factor,
    }),
    {},
  ),
  explanation: v.fallback(v.string(), ''),
});
export type AnalystLeaderboardEntry = v.InferOutput<typeof AnalystLeaderboardEntry>;

const AnalystLeaderboardViewer = v.object({
  /** "ranked", "excluded", or any other word for somebody who is still qualifying. */
  state: v.string(),
  rank: v.fallback(v.nullable(Rank), null),
  score: Amount,
  resolvedCalls: v.fallback(v.number(), 0),
  requiredResolvedCalls: v.fallback(v.number(), 0),
  /** From 0 to 100. */
  progressPercentage: v.fallback(v.number(), 0),
});
export type AnalystLeaderboardViewer = v.InferOutput<typeof AnalystLeaderboardViewer>;

export const AnalystLeaderboard = v.object({
  /** "warming" or "ready", as above. */
  state: v.fallback(v.string(), 'ready'),
  entries: validItems(AnalystLeaderboardEntry),
  nextOffset: NextOffset,
  viewer: v.fallback(v.nullable(AnalystLeaderboardViewer), null),
});
export type AnalystLeaderboard = v.InferOutput<typeof AnalystLeaderboard>;
