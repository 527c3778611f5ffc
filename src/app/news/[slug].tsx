import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/digest/brief/DailyBriefDetailScreen'),
  'DailyBriefDetailScreen',
);
