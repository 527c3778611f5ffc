import { type Href, useLocalSearchParams } from 'expo-router';
import { goBack } from '@/frame/goBack';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import type { RouteParam } from '@/frame/routeParams';
import { PredictionSmartSearchModal } from './PredictionSmartSearchModal';
import { resolvePredictionSmartSearchRouteParams } from './searchRoutes';

const close = () => runGuarded(DOUBLE_TAP_MS, () => goBack('/ask' as Href));

/** The search beside the assistant, for those who know what they look for. */
export function AskExactSearchScreen() {
  const params = useLocalSearchParams<{ scope?: RouteParam; query?: RouteParam }>();
  return (
    <PredictionSmartSearchModal
      {...resolvePredictionSmartSearchRouteParams(params)}
      presentation="modal"
      onClose={close}
    />
  );
}
