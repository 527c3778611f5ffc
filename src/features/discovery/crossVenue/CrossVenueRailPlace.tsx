import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { late, useOptionalLate } from '@/ui/late';
import { LoadingRail } from './RailFrame';

const lateRail = late(() => import('./CrossVenueMarketsRail'), 'CrossVenueMarketsRail');

/** Keeps the rail's place in a feed from the first frame on, so that no card moves when the rail itself is loaded. */
export function CrossVenueRailPlace({ enabled = true }: { enabled?: boolean }) {
  const isOffered = useFeatureFlag('crossVenuePredictionClusters');
  const Rail = useOptionalLate(lateRail, enabled && isOffered);
  if (!isOffered) return null;
  return Rail ? <Rail enabled={enabled} /> : <LoadingRail isStill={!enabled} />;
}
