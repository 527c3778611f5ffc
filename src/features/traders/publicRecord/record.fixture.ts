import type { PolymarketPublicRecord, PublicRecordMetric } from '@/core/social/records/publicRecord';

const metric = (key: string, unit: string, value: number | string): PublicRecordMetric => ({
  key,
  label: key,
  unit,
  value,
  availability: 'available',
  sample: undefined,
});

/** A wallet that made $1,200 with 12 calls, for tests. */
export function publicRecord(
  metrics: Partial<PolymarketPublicRecord['metrics']> = {},
): PolymarketPublicRecord {
  return {
    identity: { label: 'quiet-otter' },
    metrics: {
      resolvedCalls: metric('resolvedCalls', 'count', 12),
      hitRate: { ...metric('hitRate', 'percent', 62.5), sample: { observed: 12 } },
      calibration: metric('calibration', 'percent', 91),
      publicNetPnl: metric('publicNetPnl', 'usd', 1200),
      publicVolume: metric('publicVolume', 'usd', 25_000),
      bestCategory: metric('bestCategory', 'text', 'Politics'),
      largestResolvedWin: metric('largestResolvedWin', 'usd', 500),
      lastActive: metric('lastActive', 'datetime', '2026-01-05T11:00:00.000Z'),
      ...metrics,
    },
    freshness: { observedAt: '2026-01-05T12:00:00.000Z', partial: false, stale: false },
  };
}
