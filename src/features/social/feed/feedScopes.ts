import type { SocialFeedSize } from '@/core/social/records/feedRecords';
import { t } from '@/ui/language';

/** The pages of the feed, in the pager's order. */
export const FEED_SCOPES = ['trending', 'following'] as const;
export type FeedScope = (typeof FEED_SCOPES)[number];

export const getFeedScopeLabel = (scope: FeedScope): string =>
  scope === 'trending'
    ? t('social.feed.scope.latest', 'Latest')
    : t('social.feed.scope.following', 'Following');

interface FeedSizeOption {
  value: SocialFeedSize;
  title: string;
  /** What the button says while it is chosen; nothing is said of "all". */
  compactLabel?: string;
}

export const getFeedSizeOptions = (): [FeedSizeOption, ...FeedSizeOption[]] => [
  { value: 'all', title: t('social.feed.size.all', 'All sizes') },
  { value: 'under_100', title: t('social.feed.size.under100', 'Under $100'), compactLabel: '<$100' },
  { value: '100_500', title: '$100–$500', compactLabel: '$100–$500' },
  { value: '500_plus', title: '$500+', compactLabel: '$500+' },
];

/** Whether a trade of so many dollars passes the filter. One of unknown size only passes "all". */
export function isOfSize(dollars: number | null, size: SocialFeedSize): boolean {
  if (size === 'all') return true;
  if (dollars === null) return false;
  if (size === 'under_100') return dollars < 100;
  return size === '100_500' ? dollars >= 100 && dollars < 500 : dollars >= 500;
}
