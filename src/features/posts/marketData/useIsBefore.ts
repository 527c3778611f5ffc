import { useSyncExternalStore } from 'react';

/** Whether this time (in milliseconds) is still to come. The caller draws again when it passes. */
export function useIsBefore(time: number): boolean {
  const subscribe = (onPass: () => void) => {
    const left = time - Date.now();
    if (left <= 0) return () => undefined;
    // Timers may run a moment early.
    const timer = setTimeout(onPass, left + 1);
    return () => clearTimeout(timer);
  };
  return useSyncExternalStore(subscribe, () => Date.now() < time);
}
