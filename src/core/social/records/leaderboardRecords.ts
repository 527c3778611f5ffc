import * as v from 'valibot';
import { AnyText, Figure, Flag, KnownFigure, knownItems, orNull } from '@/core/schemas';
import { SocialAuthor } from './postRecords';

const Rank = v.pipe(KnownFigure, v.safeInteger(), v.minValue(1));
const Amount = orNull(KnownFigure);
const NextOffset = orNull(v.pipe(KnownFigure, v.safeInteger(), v.minValue(1)));

export interface NuvraLeaderboardFilter {
  timePeriod: 'DAY' | 'WEEK' | 'MONTH' | 'ALL';
  orderBy: 'PNL' | 'VOL';
}

export interface NuvraLeaderboardQuery extends NuvraLeaderboardFilter {
  limit: number;
  offset: number;
}

const BoardState = v.fallback(v.string(), 'ready');
const results = { pnlUsd: Amount, volumeUsd: Amount };

const NuvraLeaderboardEntry = v.object({ rank: Rank, profile: SocialAuthor, ...results });
/** One of the app's own traders. */
export type NuvraLeaderboardEntry = v.InferOutput<typeof NuvraLeaderboardEntry>;

export const NuvraLeaderboardPage = v.object({
  /** "warming" while the board is being worked out, then "ready". */
  state: BoardState,
  /** An older board, until the new one is ready. */
  stale: Flag,
  /** The snapshot that the page was cut from. Pages of two snapshots don't belong together. */
  observedAt: orNull(v.string()),
  entries: knownItems(NuvraLeaderboardEntry),
  /** None after the last page. */
  nextOffset: NextOffset,
  /** Where the viewer stands; no `rank` for whoever is not on the board. */
  viewer: orNull(v.object({ rank: orNull(Rank), ...results })),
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

const AnalystLeaderboardEntry = v.object({
  rank: Rank,
  profile: SocialAuthor,
  score: Amount,
  resolvedCalls: Amount,
  correctCalls: Amount,
  /** What the score is made of, each from 0 to 100. */
  factors: v.fallback(
    v.object({
      calibration: Figure,
      sample_confidence: Figure,
      consistency: Figure,
      usefulness: Figure,
      recency: Figure,
    }),
    {},
  ),
  explanation: AnyText,
});
export type AnalystLeaderboardEntry = v.InferOutput<typeof AnalystLeaderboardEntry>;

const AnalystLeaderboardViewer = v.object({
  /** "ranked", "excluded", or any other word for somebody who is still qualifying. */
  state: v.string(),
  rank: orNull(Rank),
  score: Amount,
  resolvedCalls: Amount,
  requiredResolvedCalls: Amount,
  /** From 0 to 100. */
  progressPercentage: Amount,
});
export type AnalystLeaderboardViewer = v.InferOutput<typeof AnalystLeaderboardViewer>;

export const AnalystLeaderboard = v.object({
  /** "warming" or "ready", as above. */
  state: BoardState,
  entries: knownItems(AnalystLeaderboardEntry),
  nextOffset: NextOffset,
  viewer: orNull(AnalystLeaderboardViewer),
});
export type AnalystLeaderboard = v.InferOutput<typeof AnalystLeaderboard>;
