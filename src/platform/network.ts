import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';

export interface NetworkState {
  /** Null while it is not known yet. */
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
}

export async function getNetworkState(): Promise<NetworkState> {
  return toNetworkState(await NetInfo.fetch());
}

/** Reports the present state soon after subscribing, then every change. */
export function subscribeToNetwork(listener: (state: NetworkState) => void): () => void {
  return NetInfo.addEventListener((state) => listener(toNetworkState(state)));
}

function toNetworkState({ type, isConnected, isInternetReachable }: NetInfoState): NetworkState {
  // Android's first word, before it has looked, is that both are false.
  if (type === 'unknown') return { isConnected: null, isInternetReachable: null };
  return { isConnected, isInternetReachable };
}
