/*
 * Serves /feed itself; the screen's module is requested through a callback.
 */
import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/shell/tabs/SocialTabScreen'), 'SocialTabScreen');
