import { useSyncExternalStore } from 'react';
import { getAppState, subscribeToAppState } from '@/platform/appState';

const isAppActive = () => getAppState() !== 'background';

/** False only in the background: polling and live queries rest then. */
export function useIsAppActive(): boolean {
  return useSyncExternalStore(subscribeToAppState, isAppActive);
}
