import { insideScreen } from '@/shell/routes/insideScreen';

export default insideScreen(
  () => import('@/features/rewards/bonus/SurpriseBonusScreen'),
  'SurpriseBonusScreen',
);
