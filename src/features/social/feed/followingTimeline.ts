import type { ExternalPolymarketActivity } from '@/core/social/records/externalActivity';
import type { SocialPost } from '@/core/social/records/postRecords';
import { readTradeProbability } from '@/features/posts/postModel';

/** One row of the feed: a post, or a public trade of a wallet that the viewer follows. */
export type SocialTimelineItem = { id: string; occurredAt: string | null } & (
  | { kind: 'nuvra_post'; post: SocialPost }
  | { kind: 'polymarket_activity'; activity: ExternalPolymarketActivity }
);

const PRICE_TOLERANCE = 0.0001;
const MOST_MS_APART = 10_000;

const plain = (text: string | null | undefined): string => text?.trim().toLowerCase() ?? '';

/** An unknown time is older than any other. */
const timeOf = (text: string | null | undefined): number => Date.parse(text ?? '') || 0;

export const toPostItem = (post: SocialPost): SocialTimelineItem => ({
  id: `post:${post.id}`,
  kind: 'nuvra_post',
  occurredAt: post.executedAt ?? post.createdAt,
  post,
});

const toActivityItem = (activity: ExternalPolymarketActivity): SocialTimelineItem => ({
  id: `polymarket:${activity.id}`,
  kind: 'polymarket_activity',
  occurredAt: activity.occurredAt,
  activity,
});

function tradedToken({ tradeRef }: SocialPost): string | null | undefined {
  if (tradeRef?.side !== 'NO') return tradeRef?.tokenId;
  return tradeRef.noTokenId || tradeRef.tokenId;
}

function isSameTrade(post: SocialPost, { market, outcome, trade }: ExternalPolymarketActivity): boolean {
  const { tradeRef, marketRef } = post;
  return (
    plain(tradeRef?.conditionId || marketRef.conditionId) === plain(market.conditionId) &&
    plain(tradedToken(post)) === plain(outcome.tokenId) &&
    (!tradeRef?.action || tradeRef.action === trade.side)
  );
}

/** Whether the wallet's trade is the one that the post tells of. */
export function isDuplicatePolymarketActivity(
  post: SocialPost,
  activity: ExternalPolymarketActivity,
): boolean {
  const [postHash, activityHash] = [post.tradeRef?.transactionHash, activity.transactionHash].map(plain);
  if (postHash && activityHash) return postHash === activityHash && isSameTrade(post, activity);

  const wallet = plain(activity.walletAddress);
  const { tradeCard, author } = post;
  const { price } = activity.trade;
  if (!wallet || !author.verifiedPolymarketAddresses.some((address) => plain(address) === wallet))
    return false;
  const postPrice = tradeCard && readTradeProbability(tradeCard.price);
  if (!isSameTrade(post, activity) || postPrice === null || price === null) return false;
  const priceDifference = Math.abs(postPrice - price);
  const msApart = Math.abs(timeOf(post.executedAt ?? post.createdAt) - timeOf(activity.occurredAt));
  // Two prices that are a tolerance apart differ by a hair more once they are subtracted.
  return priceDifference <= PRICE_TOLERANCE + Number.EPSILON && msApart <= MOST_MS_APART;
}

/** Posts and public trades in one order, the latest first. A trade that has a post shows once, as the post. */
export function mergeSocialFollowingTimeline(
  posts: readonly SocialPost[],
  activities: readonly ExternalPolymarketActivity[],
): SocialTimelineItem[] {
  const others = activities.filter(
    (activity) => !posts.some((post) => isDuplicatePolymarketActivity(post, activity)),
  );
  const isActivity = ({ kind }: SocialTimelineItem) => Number(kind === 'polymarket_activity');
  return [...posts.map(toPostItem), ...others.map(toActivityItem)].sort(
    (one, other) =>
      timeOf(other.occurredAt) - timeOf(one.occurredAt) ||
      isActivity(one) - isActivity(other) ||
      one.id.localeCompare(other.id),
  );
}

/**
 * The trades that can stand among the posts loaded so far. Older ones wait for the pages that they belong to: standing
 * at the end, they would make everything on the next page look as if it came late.
 */
export function withinLoadedPosts(
  activities: readonly ExternalPolymarketActivity[],
  posts: readonly SocialPost[],
  hasMorePosts: boolean,
): ExternalPolymarketActivity[] {
  const last = hasMorePosts ? posts.at(-1) : undefined;
  const oldest = timeOf(last?.executedAt ?? last?.createdAt);
  return activities.filter(({ occurredAt }) => timeOf(occurredAt) >= oldest);
}
