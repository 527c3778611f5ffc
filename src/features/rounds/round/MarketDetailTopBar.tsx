import type { UpOrDownMarket } from '@/core/rounds/round';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { shareRound } from '../chart/shareRound';
import { getTimeframeLabel, useUpOrDownBookmarks } from '../list/useUpOrDownBookmarks';

export const leaveRound = (): void => goBack(GLOBAL_DESTINATION_ROUTES['up-down']);

/** The way back, the coin and its timeframe, and what can be done with them. */
export function MarketDetailTopBar({ market }: { market: UpOrDownMarket | undefined }) {
  const { t } = useTranslation();
  const { isUpOrDownBookmarked, toggleUpOrDownBookmark } = useUpOrDownBookmarks();
  const hasLargeText = useHasLargeText();
  const isBookmarked = market !== undefined && isUpOrDownBookmarked(market);
  return (
    <SmoothScreenHeader
      title={market && t('upOrDown.detail.title', '{{asset}} up or down', { asset: market.asset })}
      // The largest text leaves just enough room for a bet.
      titleLines={hasLargeText ? 1 : undefined}
      subtitle={market?.candleInterval && getTimeframeLabel(market.candleInterval)}
      backButton={{
        onPress: leaveRound,
        accessibilityLabel: t('prediction.detail.goBack', 'Go back'),
      }}
      actions={
        market && [
          {
            id: 'bookmark',
            icon: isBookmarked ? 'bookmark' : 'bookmark-outline',
            active: isBookmarked,
            accessibilityLabel: isBookmarked
              ? t('prediction.detail.removeBookmark', 'Remove from watchlist')
              : t('prediction.detail.addBookmark', 'Add to watchlist'),
            onPress: () => toggleUpOrDownBookmark(market),
            testID: 'upOrDown.bookmark',
          },
          {
            id: 'share',
            icon: 'share-outline',
            accessibilityLabel: t('upOrDown.detail.share', 'Share this round'),
            onPress: () => void shareRound(market),
            testID: 'upOrDown.share',
          },
        ]
      }
      testID="upOrDown.header"
    />
  );
}
