import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/shell/modals/Hip4BuyInputActionRoute'), 'Hip4BuyInputActionRoute');
