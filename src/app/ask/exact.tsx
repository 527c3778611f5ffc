import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/assistant/entry/AskExactSearchScreen'),
  'AskExactSearchScreen',
);
