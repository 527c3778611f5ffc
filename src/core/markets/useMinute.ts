import { useSyncExternalStore } from 'react';
import { serverNow, useServerLead } from '@/core/serverClock';
import { createListeners } from '@/platform/listeners';

const MINUTE_MS = 60_000;
const listeners = createListeners();
let timer: ReturnType<typeof setTimeout> | undefined;

function awaitNextMinute(): void {
  timer = setTimeout(
    () => {
      awaitNextMinute();
      listeners.emit();
    },
    MINUTE_MS - (serverNow() % MINUTE_MS),
  );
}

/** All readers share one timer, which runs only while there are any. */
function subscribe(listener: () => void): () => void {
  const unsubscribe = listeners.subscribe(listener);
  if (!timer) awaitNextMinute();
  return () => {
    unsubscribe();
    if (listeners.size > 0) return;
    clearTimeout(timer);
    timer = undefined;
  };
}

const readMinute = () => Math.floor(serverNow() / MINUTE_MS) * MINUTE_MS;

/** The time to the minute, for ages and countdowns on screen. */
export function useMinute(): number {
  // Once the clock has been set, the minute may be another.
  useServerLead();
  return useSyncExternalStore(subscribe, readMinute);
}
