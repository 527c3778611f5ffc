import { useQuery } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { useLiveMarketResolution } from '@/core/realtime/liveOdds/useLiveOdds';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { SocialPost } from '@/core/social/records/postRecords';
import { isSocialPostResolved, isSocialPostTradable } from '../postModel';
import { findOtherToken, isSameId, readSocialFeedLifecycle, type SocialFeedLifecycle } from './lifecycle';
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
  // Where a post leaves out the NO token, the YES token names the market as well, and the market names both.
  const namedTokenId = post && (getTradedTokenId(post) || post.tradeRef?.tokenId || undefined);
  const isPolymarket = post?.marketRef.platform === 'polymarket';
  const verdict = useLiveMarketResolution([namedTokenId]);
  const resolution = isSameId(verdict?.market, conditionId) ? verdict : undefined;
  const wasResolved = post !== undefined && isSocialPostResolved(post);
  const isSettled = wasResolved || resolution !== undefined;

  const query = useQuery({
    queryKey: ['social-feed-lifecycle', conditionId, namedTokenId],
    queryFn: () => fetchLifecycle(sdk, conditionId ?? '', namedTokenId ?? ''),
    enabled: active && isPolymarket && !isSettled && Boolean(sdk && conditionId && namedTokenId),
    staleTime: ({ state }) => (state.data?.isResolved ? Number.POSITIVE_INFINITY : FRESH_MS),
    refetchInterval({ state: { data } }) {
      if (data?.isResolved) return false;
      return data?.status === 'closed' ? CLOSED_POLL_MS : POLL_MS;
    },
    retry: retryOnce,
  });
  const isRecent = useIsBefore(query.dataUpdatedAt + OPEN_READING_MS);
  // Not `isError`, which is taken back whenever the next try begins.
  const hasFailed = query.errorUpdatedAt > query.dataUpdatedAt;
  const isOutdated = query.data?.isTradable === true && (!isRecent || hasFailed);
  const reading = isOutdated ? undefined : query.data;

  const isOverlaid = isPolymarket && !wasResolved && post?.tradeRef;
  const shown = isOverlaid
    ? overlayLifecycle(
        completeTokens(post, query.data?.otherTokenId),
        resolution ? toLifecycle(resolution.winningOutcome) : reading,
        // A market without ids can't be looked up: no answer is on its way.
        hasFailed || !conditionId || !namedTokenId ? 'status_unavailable' : 'checking',
      )
    : post;
  const isTradable = shown !== undefined && isSocialPostTradable(shown);

  const tokenId = shown && getTradedTokenId(shown);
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

/** With the market's token beside the one that was asked for. */
type MarketReading = SocialFeedLifecycle & { otherTokenId?: string };

async function fetchLifecycle(
  sdk: NuvraSDK | null,
  conditionId: string,
  tokenId: string,
): Promise<MarketReading> {
  const markets = await sdk?.predictionMarkets.listMarkets({ condition_ids: conditionId, limit: 1 });
  const market = markets?.find((listed) => isSameId(listed.conditionId, conditionId));
  const lifecycle = readSocialFeedLifecycle(market, conditionId, tokenId);
  const otherTokenId = findOtherToken(market, tokenId);
  return { ...lifecycle, ...(otherTokenId && { otherTokenId }) };
}

function completeTokens(post: SocialPost, otherTokenId: string | undefined): SocialPost {
  const { tradeRef } = post;
  if (!otherTokenId || tradeRef?.side !== 'NO' || tradeRef.noTokenId) return post;
  return { ...post, tradeRef: { ...tradeRef, noTokenId: otherTokenId } };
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
  reading: MarketReading | undefined,
  unknownStatus: string,
): SocialPost {
  const { marketRef } = post;
  const { otherTokenId: _, ...lifecycle }: Partial<MarketReading> = reading ?? {};
  return {
    ...post,
    marketRef: {
      ...marketRef,
      ...lifecycle,
      status: lifecycle.status ?? (marketRef.isTradable === false ? marketRef.status : unknownStatus),
      isTradable: lifecycle.isTradable === true,
    },
  };
}

function connectionOf(isFollowed: boolean, isConnected: boolean): SocialFeedMarket<unknown>['connection'] {
  if (!isFollowed) return 'inactive';
  return isConnected ? 'connected' : 'disconnected';
}
