/*
 * Serves /ask itself, with the assistant's screen behind an import callback.
 */
import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/assistant/screen/AskNuvraScreen'), 'AskNuvraScreen');
