import { useEffect, useEffectEvent, useRef } from 'react';
import { SETTLE_MS } from './useVisiblePosts';

/** A post on screen for a second has been seen. The list has already waited for a part of that. */
const REST_OF_SECOND_MS = 1000 - SETTLE_MS;

const NONE: ReadonlySet<string> = new Set();

/** Calls `onImpression` for every post that stays on screen for a second, unless it was counted before. */
export function usePostImpressions(
  visibleIds: ReadonlySet<string>,
  {
    isActive,
    hasImpression,
    onImpression,
  }: { isActive: boolean; hasImpression: (id: string) => boolean; onImpression: (id: string) => void },
): void {
  /** One for each post on screen, whether it still runs or not. */
  const timers = useRef(new Map<string, ReturnType<typeof setTimeout>>());
  const count = useEffectEvent(onImpression);
  const isCounted = useEffectEvent(hasImpression);

  useEffect(() => {
    const shown = isActive ? visibleIds : NONE;
    for (const [id, timer] of timers.current) {
      if (shown.has(id)) continue;
      clearTimeout(timer);
      timers.current.delete(id);
    }
    for (const id of shown) {
      if (timers.current.has(id) || isCounted(id)) continue;
      timers.current.set(
        id,
        setTimeout(() => count(id), REST_OF_SECOND_MS),
      );
    }
  }, [visibleIds, isActive]);

  useEffect(() => {
    const running = timers.current;
    return () => {
      for (const timer of running.values()) clearTimeout(timer);
      running.clear();
    };
  }, []);
}
