import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/deposit/flow/DepositFlowScreen'), 'DepositFlowScreen');
