import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';

/**
 * Reads what is stale of these queries whenever somebody comes to look at them: a tab stays there when they leave it, and
 * nothing else asks anew. With `pollMs` they are also read again and again while they are looked at.
 */
export function useFreshReads(queryKeys: readonly QueryKey[], isActive: boolean, pollMs?: number): void {
  const cache = useQueryClient();
  const isSeen = useIsAppActive() && isActive;
  const readStale = useEffectEvent(() => {
    for (const queryKey of queryKeys) {
      void cache.refetchQueries({ queryKey, type: 'active', stale: true }, { cancelRefetch: false });
    }
  });
  useEffect(() => {
    if (!isSeen) return;
    readStale();
    if (pollMs === undefined) return;
    const timer = setInterval(() => readStale(), pollMs);
    return () => clearInterval(timer);
  }, [isSeen, pollMs]);
}
