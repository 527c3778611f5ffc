import { useBridgeTracker } from '@/frame/trackers/BridgeTrackerProvider';
import { late } from '@/ui/late';
import { Hosts, type HostTable } from '../hosts/Hosts';

/** What follows the tracked bridge, loaded when there is one. */
const BRIDGE_HOSTS: HostTable = {
  bridgeToasts: late(() => import('@/features/transfers/bridge/BridgeToastTracker'), 'BridgeToastTracker'),
};

export function BridgeToastTrackerHost() {
  const { activeBridge, isBridgeTrackerVisible } = useBridgeTracker();
  return isBridgeTrackerVisible || activeBridge ? <Hosts hosts={BRIDGE_HOSTS} /> : null;
}
