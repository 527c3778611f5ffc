import { segment } from '@/core/backendPaths';
import { getPredictionDetailRoute } from '@/frame/routes/predictionRoutes';
import { type CrossVenueCluster, HYPERLIQUID_PREFIX } from './clusterRecords';

/** The screen that compares the two venues of a match. */
export const getCrossVenueClusterRoute = (clusterId: string): string =>
  `/prediction/cross-venue/${segment(clusterId)}`;

export const getCrossVenuePolymarketRoute = ({
  slug,
}: Pick<CrossVenueCluster['polymarket'], 'slug'>): string | null =>
  slug ? getPredictionDetailRoute(slug) : null;

export function getCrossVenueHyperliquidRoute({
  eventId,
}: Pick<CrossVenueCluster['hyperliquid'], 'eventId'>): string | null {
  const id = eventId.startsWith(HYPERLIQUID_PREFIX) ? eventId.slice(HYPERLIQUID_PREFIX.length) : '';
  return id ? `/hip4/${segment(id)}` : null;
}
