import { useBridgeTracker } from '@/frame/trackers/BridgeTrackerProvider';
import { Hosts, type HostTable } from '../hosts/Hosts';

/** What follows the tracked bridge, loaded when there is one. Nothing in the app starts such a transfer yet. */
const BRIDGE_HOSTS: HostTable = {};

export function BridgeToastTrackerHost() {
  const { activeBridge, isBridgeTrackerVisible } = useBridgeTracker();
  return isBridgeTrackerVisible || activeBridge ? <Hosts hosts={BRIDGE_HOSTS} /> : null;
}
