import { memo } from 'react';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { openScreen } from '@/frame/navigationGuard';
import { CrossVenueMarketsRailView } from './CrossVenueMarketsRailView';
import { crossVenueQueryKeys, useCrossVenueClusters } from './clusterQueries';
import { getCrossVenueClusterRoute } from './clusterRoutes';
import { getRailState } from './railRules';

const SHOWN = 6;
const POLL_MS = 120_000;

/** Events that both venues list, side by side. While not `enabled` it shows what is known, and asks for nothing. */
export const CrossVenueMarketsRail = memo(function CrossVenueMarketsRail({
  enabled = true,
}: {
  enabled?: boolean;
}) {
  const isOffered = useFeatureFlag('crossVenuePredictionClusters');
  const { data, isError, refetch } = useCrossVenueClusters({ limit: SHOWN, enabled: enabled && isOffered });
  useFreshReads([crossVenueQueryKeys.all], enabled && isOffered, POLL_MS);
  if (!isOffered) return null;
  return (
    <CrossVenueMarketsRailView
      isStill={!enabled}
      state={getRailState({ data, isError })}
      clusters={data?.data ?? []}
      onOpen={(clusterId) => openScreen(getCrossVenueClusterRoute(clusterId))}
      onRetry={() => void refetch()}
    />
  );
});
