import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/onboarding/profile/ProfileSetupScreen'),
  'ProfileSetupExperience',
);
