import { lateScreen } from '@/shell/lateScreen';
import { insideScreen } from '@/shell/routes/insideScreen';

export default insideScreen(
  lateScreen(() => import('@/features/search/AskExactSearchScreen'), 'AskExactSearchScreen'),
);
