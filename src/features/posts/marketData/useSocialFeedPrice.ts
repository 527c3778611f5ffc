import { useQuery } from '@tanstack/react-query';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { retryOnce } from '@/core/query/queryClient';
import { selectLiveOddsProbability } from '@/core/realtime/liveOdds/liveOdds';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { useLiveOutcomeProbability } from '@/core/realtime/liveOdds/useLiveOdds';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';
import { useIsBefore } from './useIsBefore';

const FRESH_MS = 15_000;
const POLL_MS = 20_000;
const MIDPOINT_MAX_AGE_MS = 30_000;

interface SocialFeedPrice {
  /** From 0 to 1. */
  price: number | undefined;
  /** When the price was seen, in milliseconds. */
  observedAt: number | null;
  isLoading: boolean;
}

/** What an outcome token costs now: the live odds, or the middle of its book where those are silent. */
export function useSocialFeedPrice(tokenId: string | undefined, enabled: boolean): SocialFeedPrice {
  const isAsked = enabled && Boolean(tokenId);
  const midpoint = useQuery({
    queryKey: ['social-feed-price', tokenId],
    queryFn: () => fetchSocialFeedPrice(tokenId ?? ''),
    enabled: isAsked,
    staleTime: FRESH_MS,
    refetchInterval: POLL_MS,
    retry: retryOnce,
  });
  usePolymarketLiveOddsSubscription([tokenId], { enabled: isAsked });

  const isRecent = useIsBefore(midpoint.dataUpdatedAt + MIDPOINT_MAX_AGE_MS);
  const price = useLiveOutcomeProbability(tokenId, isRecent ? midpoint.data : undefined, 'mid');
  const liveSince = useLiveOddsStore(({ prices, isConnected, liveTokens }) => {
    const entry = tokenId ? prices.get(tokenId) : undefined;
    const isLive = isConnected && entry !== undefined && liveTokens.has(entry.tokenId);
    const isPriced = selectLiveOddsProbability(entry, undefined, 'mid', undefined, isLive) !== undefined;
    return isPriced ? entry?.updatedAt : undefined;
  });

  return {
    price,
    observedAt: price === undefined ? null : (liveSince ?? (midpoint.dataUpdatedAt || null)),
    isLoading: isAsked && midpoint.data === undefined && !midpoint.isError,
  };
}

/** The middle of a token's book, from 0 to 1; null when there is none. */
export async function fetchSocialFeedPrice(tokenId: string): Promise<number | null> {
  const { mid } = await getPredictionsClient().getMidpoint(tokenId);
  if (mid === undefined || mid === null || String(mid).trim() === '') return null;
  const price = Number(mid);
  return price >= 0 && price <= 1 ? price : null;
}
