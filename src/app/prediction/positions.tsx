import { ownScreen } from '@/shell/routes/ownScreen';

export default ownScreen(
  () => import('@/features/portfolio/PredictionPositionsScreen'),
  'PredictionPositionsScreen',
);
