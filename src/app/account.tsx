/*
 * Serves /account, handing over an import callback and the screen's name.
 */
import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/settings/account/AccountScreen'), 'AccountScreen');
