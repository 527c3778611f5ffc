import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/send/SendRoute'), 'SendRoute');
