import { insideScreen } from '@/shell/routes/insideScreen';
import { ownScreen } from '@/shell/routes/ownScreen';

export default insideScreen(ownScreen(() => import('@/features/rewards/hub/AirdropScreen'), 'AirdropScreen'));
