import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/market/category/PredictionCategoryScreen'),
  'PredictionCategoryRoute',
);
