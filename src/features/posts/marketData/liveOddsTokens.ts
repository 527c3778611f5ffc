import type { SocialPost } from '@/core/social/records/postRecords';
import { getTradedTokenId } from './tradedMarket';

export const SOCIAL_FEED_MAX_LIVE_ODDS_TOKEN_IDS = 48;

/** The tokens of the posts on screen, for one subscription of a whole list. */
export function getSocialFeedLiveOddsTokenIds(
  posts: readonly Pick<SocialPost, 'id' | 'tradeRef'>[],
  visiblePostIds: ReadonlySet<string>,
  max = SOCIAL_FEED_MAX_LIVE_ODDS_TOKEN_IDS,
): string[] {
  const tokenIds = posts
    .filter(({ id, tradeRef }) => visiblePostIds.has(id) && tradeRef?.platform === 'polymarket')
    .flatMap((post) => getTradedTokenId(post) ?? [])
    .filter((tokenId) => tokenId.trim());
  return [...new Set(tokenIds)].sort().slice(0, max);
}
