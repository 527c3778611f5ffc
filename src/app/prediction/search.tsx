import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/search/PredictionSmartSearchRoute'),
  'PredictionSmartSearchRoute',
);
