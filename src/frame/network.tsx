import { createContext, type ReactNode, useContext, useEffect, useSyncExternalStore } from 'react';
import { createListeners } from '@/platform/listeners';
import { getNetworkState, type NetworkState, subscribeToNetwork } from '@/platform/network';
import { dismissSheet, presentSheet } from './sheets/presentSheet';
import { SHEET_IDS } from './sheets/sheetIds';

interface NetworkSnapshot {
  /** There is a network, or the phone cannot tell. Whether the internet is behind it doesn't count. */
  isConnected: boolean;
  isInitialized: boolean;
}

let snapshot: NetworkSnapshot = { isConnected: true, isInitialized: false };
let isWatching = false;
const listeners = createListeners();

function publish({ isConnected }: Pick<NetworkState, 'isConnected'>): void {
  snapshot = { isConnected: isConnected !== false, isInitialized: true };
  listeners.emit();
}

function subscribe(listener: () => void): () => void {
  if (!isWatching) {
    isWatching = true;
    void getNetworkState()
      .catch(() => ({ isConnected: true }))
      // A change that was reported meanwhile is the newer word.
      .then((state) => snapshot.isInitialized || publish(state));
    subscribeToNetwork(publish);
  }
  return listeners.subscribe(listener);
}

function showStatus(isConnected: boolean): void {
  const shown = isConnected
    ? dismissSheet(SHEET_IDS.NETWORK_STATUS)
    : presentSheet(SHEET_IDS.NETWORK_STATUS, { onRetry });
  shown.catch(() => undefined);
}

async function onRetry(): Promise<void> {
  const state = await getNetworkState().catch(() => undefined);
  if (!state) return;
  publish(state);
  showStatus(snapshot.isConnected);
}

const NetworkContext = createContext(snapshot);

export function useNetwork(): NetworkSnapshot {
  return useContext(NetworkContext);
}

/** Knows whether the phone is connected, and keeps the offline sheet up while it isn't. */
export function NetworkProvider({ children }: { children: ReactNode }) {
  const network = useSyncExternalStore(subscribe, () => snapshot);
  const { isConnected, isInitialized } = network;
  useEffect(() => {
    if (isInitialized) showStatus(isConnected);
  }, [isConnected, isInitialized]);
  return <NetworkContext value={network}>{children}</NetworkContext>;
}
