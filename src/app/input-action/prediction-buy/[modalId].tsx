import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/shell/modals/PredictionBuyInputActionRoute'),
  'PredictionBuyInputActionRoute',
);
