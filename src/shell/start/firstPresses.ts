import { late } from '@/ui/late';

// What most people open first. Once fetched, their routes draw them at once.
export const marketPage = late(
  () => import('@/features/market/page/PredictionDetailScreen'),
  'PredictionDetailScreen',
);
export const buyModal = late(
  () => import('../modals/PredictionBuyInputActionRoute'),
  'PredictionBuyInputActionRoute',
);
