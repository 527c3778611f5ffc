import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { createListeners } from '@/platform/listeners';

/** Until the device has answered, nothing moves. */
let isReduced = true;
/** Counts what is known, so that an answer which a newer change has overtaken is dropped. */
let version = 0;
let subscription: { remove(): void } | undefined;
const listeners = createListeners();

function accept(answer: boolean): void {
  version += 1;
  isReduced = answer;
  listeners.emit();
}

function listen(listener: () => void): () => void {
  const unsubscribe = listeners.subscribe(listener);
  if (!subscription) {
    subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', accept);
    const asked = version;
    AccessibilityInfo.isReduceMotionEnabled().then(
      (answer) => {
        if (version === asked) accept(answer);
      },
      () => undefined,
    );
  }
  return () => {
    unsubscribe();
    if (listeners.size > 0) return;
    subscription?.remove();
    subscription = undefined;
    version += 1;
  };
}

/** Whether the device asks for no movement. One subscription serves every component that asks. */
export function useReducedMotionPreference(): boolean {
  return useSyncExternalStore(
    listen,
    () => isReduced,
    () => true,
  );
}
