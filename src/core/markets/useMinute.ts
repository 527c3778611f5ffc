import { useSyncExternalStore } from 'react';
import { serverNow, useServerLead } from '@/core/serverClock';
import { createListeners } from '@/platform/listeners';

const MINUTE_MS = 60_000;
const listeners = createListeners();
let timer: ReturnType<typeof setInterval> | undefined;

/** All readers share one timer, which runs only while there are any. */
function subscribe(listener: () => void): () => void {
  const unsubscribe = listeners.subscribe(listener);
  timer ??= setInterval(() => listeners.emit(), MINUTE_MS);
  return () => {
    unsubscribe();
    if (listeners.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  };
}

const readMinute = () => Math.floor(serverNow() / MINUTE_MS) * MINUTE_MS;

/** The time to the minute, for labels that count down while they are on screen. */
export function useMinute(): number {
  // Once the clock has been set, the minute may be another.
  useServerLead();
  return useSyncExternalStore(subscribe, readMinute);
}
