import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/shell/modals/PredictionRampFundingRoute'),
  'PredictionRampFundingRoute',
);
