/*
 * Serves /cashback through insideScreen, with the import deferred in a callback.
 */
import { insideScreen } from '@/shell/routes/insideScreen';

export default insideScreen(
  () => import('@/features/rewards/cashback/TraderCashbackScreen'),
  'TraderCashbackScreen',
);
