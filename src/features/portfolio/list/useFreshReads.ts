import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';

const POLL_MS = 30_000;

/**
 * Reads these queries again and again while the screen is looked at. Its tab stays there when somebody leaves it: what
 * is stale when they come back is read at once, or old positions would stand beside new cash.
 */
export function useFreshReads(queryKeys: readonly QueryKey[], isActive: boolean): void {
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
    const timer = setInterval(() => readStale(), POLL_MS);
    return () => clearInterval(timer);
  }, [isSeen]);
}
