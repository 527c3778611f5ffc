import { useSession } from '@/core/session';
import { late } from '@/ui/late';
import { Hosts, type HostTable } from './Hosts';

const HOSTS: HostTable = {
  accountReadiness: late(
    () => import('@/core/trading/setup/PredictionAccountReadinessHost'),
    'PredictionAccountReadinessHost',
  ),
};

/** Gets the signed-in person's trading accounts ready, unseen. The work loads after the first screen. */
export function PredictionAccountReadinessProvider() {
  const { subject } = useSession();
  return subject === null ? null : <Hosts key={subject} hosts={HOSTS} />;
}
