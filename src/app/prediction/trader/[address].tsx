import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/traders/detail/TraderDetailScreen'), 'TraderDetailScreen');
