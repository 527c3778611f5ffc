import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/portfolio/PredictionPositionsScreen'),
  'PredictionPositionsScreen',
);
