/*
 * Serves /airdrop through ownScreen, which gets the import as a callback.
 */
import { ownScreen } from '@/shell/routes/ownScreen';

export default ownScreen(() => import('@/features/rewards/hub/AirdropScreen'), 'AirdropScreen');
