/*
 * Serves /connected-accounts with a portfolio screen, imported through a callback.
 */
import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(
  () => import('@/features/portfolio/accounts/connected/ConnectedAccountsScreen'),
  'ConnectedAccountsScreen',
);
