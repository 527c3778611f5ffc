import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/rounds/round/RoundScreen'), 'RoundScreen');
