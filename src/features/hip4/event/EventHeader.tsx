import type { SharedValue } from 'react-native-reanimated';
import { getHip4EventArtworkSources } from '@/core/hyperliquid/catalog/hip4Artwork';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { formatTimeLeft } from '@/core/markets/texts/timeTexts';
import { useMinute } from '@/core/markets/useMinute';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { MarketHeader } from '@/features/market/page/MarketHeader';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { openHyperliquidPositions } from '@/frame/openPositions';
import { buildHip4EventBookmark, hip4BookmarkId } from '../prices/hip4Bookmarks';
import { getOutcomeLabel } from './eventTexts';
import type { MarketDetail } from './useMarketDetail';

export const openDeposit = () =>
  runGuarded(DOUBLE_TAP_MS, () => openPredictionDeposit({ platform: 'hyperliquid' }));

/** The way back, the cash and the bookmark; and once the title has scrolled away, what the page is about. */
export function EventHeader({
  detail: { event, layout, market, facts, cash },
  scrollProgress,
}: {
  detail: MarketDetail;
  scrollProgress: SharedValue<number>;
}) {
  const isBookmarked = useBookmarksStore(({ bookmarks }) =>
    Object.hasOwn(bookmarks, hip4BookmarkId(event.id)),
  );
  const { toggleBookmark } = useBookmarksStore.getState();
  const { primaryUrl } = getHip4EventArtworkSources(event);
  const { yesPrice } = facts;
  const now = useMinute();
  return (
    <MarketHeader
      venue="hyperliquid"
      title={event.title}
      imageUrl={primaryUrl}
      percent={Number.isFinite(yesPrice) ? Math.round(yesPrice * 100) : null}
      outcomeLabel={market && (layout.isSeveral ? getOutcomeLabel(event, market.name) : market.sideNames[0])}
      closingText={formatTimeLeft(event.endDate, now)}
      scrollProgress={scrollProgress}
      cash={cash}
      isBookmarked={isBookmarked}
      onToggleBookmark={() => toggleBookmark(buildHip4EventBookmark(event, primaryUrl))}
      onDeposit={openDeposit}
      onPositions={openHyperliquidPositions}
    />
  );
}
