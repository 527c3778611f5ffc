/*
 * Serves /ask/exact, a route of its own beside /ask.
 */
import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/search/AskExactSearchScreen'), 'AskExactSearchScreen');
