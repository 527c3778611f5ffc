export interface NetworkState {
  /** Null while it is not known yet. */
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
}

export async function getNetworkState(): Promise<NetworkState> {
  return readNetworkState();
}

/** Reports the present state soon after subscribing, then every change. */
export function subscribeToNetwork(listener: (state: NetworkState) => void): () => void {
  let subscribed = true;
  const tell = () => {
    if (subscribed) listener(readNetworkState());
  };
  window.addEventListener('online', tell);
  window.addEventListener('offline', tell);
  queueMicrotask(tell);
  return () => {
    subscribed = false;
    window.removeEventListener('online', tell);
    window.removeEventListener('offline', tell);
  };
}

/** Browsers only know whether there is a network at all; that is taken for the internet. */
function readNetworkState(): NetworkState {
  return { isConnected: navigator.onLine, isInternetReachable: navigator.onLine };
}
