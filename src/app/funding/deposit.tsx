/*
 * Serves /funding/deposit through ownScreen; the deposit flow's import is deferred.
 */
import { ownScreen } from '@/shell/routes/ownScreen';

export default ownScreen(() => import('@/features/deposit/flow/DepositFlowScreen'), 'DepositFlowScreen');
