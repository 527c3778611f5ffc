import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useSyncExternalStore } from 'react';
import { retryOnce } from '@/core/query/queryClient';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useDebounce } from '@/ui/keyboard/useDebounce';
import type { BadgeBoard } from './badgeBoard';
import { lookUpBadges } from './lookUpBadges';

/** Looks up whoever is on the screen once that has stayed the same for a moment, and again every minute. */
export function BadgeLookups({ board }: { board: BadgeBoard }) {
  const queryClient = useQueryClient();
  const { keys, hasBadges } = useSyncExternalStore(board.subscribe, board.registered);
  const settledKeys = useDebounce(keys, 250);
  const isOffered = useFeatureFlag('socialGuilds');
  const isAppActive = useIsAppActive();
  // While clans are off, only the badges that rows already show are kept current.
  const isAllowed = isAppActive && (isOffered || hasBadges) && keys.length > 0 && settledKeys.length > 0;
  const { data } = useQuery({
    queryKey: ['guildBadges', settledKeys],
    queryFn: ({ signal }) => lookUpBadges(settledKeys, signal),
    enabled: isAllowed,
    staleTime: 15_000,
    gcTime: 0,
    refetchInterval: 60_000,
    retry: retryOnce,
  });
  useEffect(() => {
    if (data) board.take(data);
  }, [board, data]);
  useEffect(() => {
    if (!isAllowed) void queryClient.cancelQueries({ queryKey: ['guildBadges'] });
  }, [isAllowed, queryClient]);
  return null;
}
