import { useEffect, useRef } from 'react';
import { trackSocialPublicRecordViewed } from '@/core/analytics';
import type { PolymarketPublicRecord, PublicRecordTimeframe } from '@/core/social/records/publicRecord';

interface RecordView {
  data?: PolymarketPublicRecord;
  isError: boolean;
  timeframe: PublicRecordTimeframe;
  /** Whose record it is: "profile" for somebody of the app, "wallet" for any other address. */
  identityKind: 'profile' | 'wallet';
}

/** Counts once what somebody got to see for each timeframe, as long as the record stays on the screen. */
export function useRecordViewReport({ data, isError, timeframe, identityKind }: RecordView): void {
  const reported = useRef(new Set<string>());
  const availabilities = Object.values(data?.metrics ?? {}).map(({ availability }) => availability);
  const availableMetricCount = availabilities.filter((one) => one === 'available').length;
  const isBuilding = availableMetricCount === 0 && availabilities.includes('building');
  const state = data ? (isBuilding ? 'building' : 'loaded') : isError ? 'error' : undefined;
  const { partial = false, stale = false } = data?.freshness ?? {};
  useEffect(() => {
    const view = `${timeframe}:${state}`;
    if (!state || reported.current.has(view)) return;
    reported.current.add(view);
    void trackSocialPublicRecordViewed({
      identityKind,
      timeframe,
      state,
      availableMetricCount,
      partial,
      stale,
    });
  }, [state, timeframe, identityKind, availableMetricCount, partial, stale]);
}
