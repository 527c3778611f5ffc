import { useQuery } from '@tanstack/react-query';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { useLiveMarketResolution } from '@/core/realtime/liveOdds/useLiveOdds';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { isSocialPostResolved, isSocialPostTradable } from '../postModel';
import type { SocialPost } from '../postRecords';
import { isSameId, readSocialFeedLifecycle, type SocialFeedLifecycle } from './lifecycle';
import { getTradedConditionId, getTradedTokenId } from './tradedMarket';
import { useIsBefore } from './useIsBefore';
import { useSocialFeedPrice } from './useSocialFeedPrice';

const FRESH_MS = 15_000;
const POLL_MS = 20_000;
const CLOSED_POLL_MS = 60_000;
/** So long an open market is taken to be still open. */
const OPEN_READING_MS = 60_000;

interface SocialFeedMarket<Post> {
  /** The post with what its market does now. */
  post: Post;
  /** Of the traded outcome, from 0 to 1; only while the post can be tailed. */
  price: number | undefined;
  isLoading: boolean;
  /** When the market and its price were seen, in milliseconds. */
  observedAt: number | null;
  priceObservedAt: number | null;
  connection: 'connected' | 'disconnected' | 'inactive';
}

/** Keeps a post's market up to date while `active`, which is while the post is on screen. */
export function useSocialFeedMarket<Post extends SocialPost | undefined>(
  post: Post,
  active: boolean,
): SocialFeedMarket<Post> {
  const { sdk } = useNuvraSDK();
  const conditionId = post && getTradedConditionId(post);
  const tokenId = post && getTradedTokenId(post);
  const isPolymarket = post?.marketRef.platform === 'polymarket';
  const verdict = useLiveMarketResolution([tokenId]);
  const resolution = isSameId(verdict?.market, conditionId) ? verdict : undefined;
  const wasResolved = post !== undefined && isSocialPostResolved(post);
  const isSettled = wasResolved || resolution !== undefined;

  const query = useQuery({
    queryKey: ['social-feed-lifecycle', conditionId, tokenId],
    queryFn: () => fetchLifecycle(sdk, conditionId ?? '', tokenId ?? ''),
    enabled: active && isPolymarket && !isSettled && Boolean(sdk && conditionId && tokenId),
    staleTime: ({ state }) => (state.data?.isResolved ? Number.POSITIVE_INFINITY : FRESH_MS),
    refetchInterval({ state: { data } }) {
      if (data?.isResolved) return false;
      return data?.status === 'closed' ? CLOSED_POLL_MS : POLL_MS;
    },
    retry: 1,
  });
  const isRecent = useIsBefore(query.dataUpdatedAt + OPEN_READING_MS);
  // Not `isError`, which is taken back whenever the next try begins.
  const hasFailed = query.errorUpdatedAt > query.dataUpdatedAt;
  const isOutdated = query.data?.isTradable === true && (!isRecent || hasFailed);
  const reading = isOutdated ? undefined : query.data;

  const isOverlaid = isPolymarket && !wasResolved && post?.tradeRef;
  const shown = isOverlaid
    ? overlayLifecycle(
        post,
        resolution ? toLifecycle(resolution.winningOutcome) : reading,
        // A market without ids can't be looked up: no answer is on its way.
        hasFailed || !conditionId || !tokenId ? 'status_unavailable' : 'checking',
      )
    : post;
  const isTradable = shown !== undefined && isSocialPostTradable(shown);

  const { price, observedAt, isLoading } = useSocialFeedPrice(tokenId, active && isPolymarket && isTradable);
  const isConnected = useLiveOddsStore((state) => state.isConnected);
  return {
    post: shown as Post,
    price: isTradable ? price : undefined,
    isLoading: active && !isSettled && (query.isLoading || (isTradable && isLoading)),
    observedAt: resolution?.updatedAt ?? (query.dataUpdatedAt || null),
    priceObservedAt: isTradable ? observedAt : null,
    connection: connectionOf(active && isTradable, isConnected),
  };
}

async function fetchLifecycle(sdk: NuvraSDK | null, conditionId: string, tokenId: string) {
  const markets = await sdk?.predictionMarkets.listMarkets({ condition_ids: conditionId, limit: 1 });
  const market = markets?.find((listed) => isSameId(listed.conditionId, conditionId));
  return readSocialFeedLifecycle(market, conditionId, tokenId);
}

const toLifecycle = (winningOutcome: string): SocialFeedLifecycle => ({
  status: 'resolved',
  isTradable: false,
  isResolved: true,
  winningOutcome,
});

/** Only what is known of the market now makes a post tradable; what it said when it was written does not. */
function overlayLifecycle(
  post: SocialPost,
  lifecycle: SocialFeedLifecycle | undefined,
  unknownStatus: string,
): SocialPost {
  const { marketRef } = post;
  return {
    ...post,
    marketRef: {
      ...marketRef,
      ...lifecycle,
      status: lifecycle?.status ?? (marketRef.isTradable === false ? marketRef.status : unknownStatus),
      isTradable: lifecycle?.isTradable === true,
    },
  };
}

function connectionOf(isFollowed: boolean, isConnected: boolean): SocialFeedMarket<unknown>['connection'] {
  if (!isFollowed) return 'inactive';
  return isConnected ? 'connected' : 'disconnected';
}
