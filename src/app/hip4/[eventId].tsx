import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/hip4/event/Hip4EventScreen'), 'Hip4EventScreen');
