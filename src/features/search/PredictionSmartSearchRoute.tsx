import { useLocalSearchParams } from 'expo-router';
import type { RouteParam } from '@/frame/routeParams';
import { PredictionSmartSearchModal } from './PredictionSmartSearchModal';
import { resolvePredictionSmartSearchRouteParams } from './searchRoutes';

/** The search as a screen of its own. */
export function PredictionSmartSearchRoute() {
  const params = useLocalSearchParams<{ scope?: RouteParam; query?: RouteParam }>();
  return <PredictionSmartSearchModal {...resolvePredictionSmartSearchRouteParams(params)} />;
}
