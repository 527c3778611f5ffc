import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/rewards/hub/AirdropScreen'), 'AirdropScreen');
