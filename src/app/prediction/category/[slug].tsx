import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/discovery/category/PredictionCategoryScreen'),
  'PredictionCategoryRoute',
);
