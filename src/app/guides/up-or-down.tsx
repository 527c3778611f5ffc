/*
 * Serves /guides/up-or-down, a separate address from the /up-or-down tab.
 */
import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/guides/UpOrDownGuideSheet'), 'UpOrDownGuideSheet');
