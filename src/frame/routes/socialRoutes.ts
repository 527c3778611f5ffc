import { segment } from '@/core/backendPaths';
import type { SocialPost } from '@/core/social/records/postRecords';
import type { PublicRecordTimeframe } from '@/core/social/records/publicRecord';
import { openScreen } from '@/frame/navigationGuard';
import { t } from '@/ui/language';

const open = (pathname: string, params: object = {}) => openScreen({ pathname, params });

/** `entry` is "feed_post" when a post's card opens its page. */
export const openSocialPost = (postId: string, params?: { entry?: 'feed_post' }) =>
  open(`/prediction/social/post/${segment(postId)}`, params);

interface SocialProfileParams {
  /** The tab to begin with: "record" or "activity". */
  tab?: 'record' | 'activity';
  recordTimeframe?: PublicRecordTimeframe;
  /** Which of the person's wallets the record shows. */
  recordWallet?: string;
  entry?: 'feed_post' | 'search' | 'suggestion';
}

export const openSocialProfile = (profileId: string, params?: SocialProfileParams) =>
  open(`/social/profile/${segment(profileId)}`, params);

export interface TraderRecordParams {
  /** The view to begin with. */
  tab?: 'highlights';
  recordTimeframe?: PublicRecordTimeframe;
  /** Traders found in the sports part are saved for both. */
  from?: 'sports';
}

/** The page of a public wallet. */
export const openTraderRecord = (address: string, params?: TraderRecordParams) =>
  open(`/prediction/trader/${segment(address)}`, params);

export const openSocialSearch = () => open('/prediction/social/search');

/** Where somebody adds a source that speaks against what moves a market. */
export const openCounterSignal = (catalystId: string) =>
  open(`/social/counter-signal/${segment(catalystId)}`);

/** Where a post's market is shown. Null for a market without a page. */
export function buildSocialMarketRoute({
  marketRef,
  tradeRef,
}: Pick<SocialPost, 'marketRef' | 'tradeRef'>): string | null {
  const key = marketRef.slug?.trim() || marketRef.conditionId?.trim();
  if (!key && marketRef.gameId) return `/sports/game/${segment(marketRef.gameId)}`;
  const name = key || tradeRef?.conditionId;
  return name ? `/prediction/${segment(name)}` : null;
}

const TIMEFRAMES: Readonly<Partial<Record<string, PublicRecordTimeframe>>> = {
  DAY: '1D',
  WEEK: '7D',
  MONTH: '30D',
  ALL: 'ALL',
};

/** The part of a trader's record that goes with a leaderboard's period. */
export const recordTimeframeForLeaderboardPeriod = (period: string): PublicRecordTimeframe | undefined =>
  Object.hasOwn(TIMEFRAMES, period) ? TIMEFRAMES[period] : undefined;

/** What the feed offers in its header. */
export const getSocialFeedHeaderActions = ({ onFindTraders }: { onFindTraders: () => void }) => [
  {
    id: 'find-traders',
    icon: 'search-outline',
    sf: 'magnifyingglass',
    accessibilityLabel: t('social.feed.findTraders', 'Find traders'),
    testID: 'social.feed.search',
    onPress: onFindTraders,
  },
];
