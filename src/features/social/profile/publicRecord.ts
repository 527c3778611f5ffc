import * as v from 'valibot';
import { maybe, orNull } from '@/core/schemas';

export type PublicRecordTimeframe = '1D' | '7D' | '30D' | 'ALL';

const PublicRecordMetric = v.object({
  key: v.string(),
  label: v.string(),
  /** "usd", "percent" (0 to 100), "datetime" (an ISO time) or any other word for a plain value. */
  unit: v.string(),
  value: orNull(v.union([v.number(), v.string()])),
  /** "available", "building", or any other word where there is none. */
  availability: v.string(),
  /** The calls that a rate is based on. */
  sample: maybe(v.object({ observed: v.number() })),
});
export type PublicRecordMetric = v.InferOutput<typeof PublicRecordMetric>;

/** What one wallet has done on Polymarket, for everybody to see. */
export const PolymarketPublicRecord = v.object({
  identity: v.object({ label: v.fallback(v.string(), '') }),
  metrics: v.object({
    resolvedCalls: PublicRecordMetric,
    hitRate: PublicRecordMetric,
    calibration: PublicRecordMetric,
    publicNetPnl: PublicRecordMetric,
    publicVolume: PublicRecordMetric,
    bestCategory: PublicRecordMetric,
    largestResolvedWin: PublicRecordMetric,
    lastActive: PublicRecordMetric,
  }),
  freshness: v.object({
    observedAt: v.string(),
    partial: v.fallback(v.boolean(), false),
    stale: v.fallback(v.boolean(), false),
  }),
});
export type PolymarketPublicRecord = v.InferOutput<typeof PolymarketPublicRecord>;
