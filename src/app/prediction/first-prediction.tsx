import { ownScreen } from '@/shell/routes/ownScreen';

export default ownScreen(
  () => import('@/features/onboarding/firstPrediction/FirstPredictionLive'),
  'FirstPredictionLive',
);
