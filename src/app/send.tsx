import { ownScreen } from '@/shell/routes/ownScreen';

export default ownScreen(() => import('@/features/send/SendRoute'), 'SendRoute');
