import { late } from '@/ui/late';

export const lateInterestsModal = late(
  () => import('../interests/modal/PredictionInterestsModal'),
  'PredictionInterestsModal',
);
