/*
 * Serves /funding/predict-cash/ plus a modalId, which the route receives as parameter.
 */
import { ownScreen } from '@/shell/routes/ownScreen';

export default ownScreen(
  () => import('@/shell/modals/PredictionRampFundingRoute'),
  'PredictionRampFundingRoute',
);
