import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useRef } from 'react';
import Animated from 'react-native-reanimated';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';
import { usePagePrices } from '@/core/sports/live/usePagePrices';
import { useSportsScoresWS } from '@/core/sports/live/useSportsScoresWS';
import { FeedFooter } from '@/features/cards/feed/FeedFooter';
import { getCardsLiveOddsTokenIds } from '@/features/cards/liveTokens';
import { useGlobalDockInset } from '@/frame/docks/dockMetrics';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { useGlobalTabScrollToTop } from '@/frame/tabs/tabReselect';
import { useFeedScroll } from '@/frame/tabs/useFeedScroll';
import { focusRoom } from '@/ui/layout/focusRoom';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { scrollToTop } from '@/ui/lists/scrollToTop';
import { collectSportsListTokenIds } from '../markets/outcomeTokens';
import { type SportsHubActions, SportsHubContext } from './hubContext';
import { getHotMarketCard } from './list/hotEvents';
import { getItemType, keyExtractor, type SportsHubListItem } from './list/hubRows';
import { SportsHubRow } from './rows/SportsHubRow';

export interface SportsHubContentProps {
  items: readonly SportsHubListItem[];
  actions: SportsHubActions;
  /** The list is the one on screen. Only then it follows scores and prices, and moves the tab bar. */
  isActive: boolean;
  /** Scrolls with the rows, above them. */
  header?: ReactElement;
  /** The same below them, for lists that do not come page by page. */
  footer?: ReactElement;
  /** What lies over the list's upper edge, and over its lower one. */
  contentTopInset?: number;
  contentBottomInset?: number;
  onRefresh?: () => void;
  isRefreshing?: boolean;
  /** For lists that come page by page. */
  onEndReached?: () => void;
  isFetchingNextPage?: boolean;
  hasFailedToGoOn?: boolean;
}

const HubList = Animated.createAnimatedComponent(FlashList<SportsHubListItem>);

/** One view of the sports hub: a long list of games, with live scores and odds while it is on screen. */
export function SportsHubContent({
  items,
  actions,
  isActive,
  header,
  footer,
  contentTopInset = 0,
  contentBottomInset = 0,
  onRefresh,
  isRefreshing = false,
  onEndReached,
  isFetchingNextPage = false,
  hasFailedToGoOn = false,
}: SportsHubContentProps) {
  const list = useRef<FlashListRef<SportsHubListItem>>(null);
  useSportsScoresWS({ enabled: isActive });
  usePagePrices(collectSportsListTokenIds(items.filter((row) => 'game' in row)), isActive);
  const hotEvents = items.flatMap((row) =>
    row.type === 'hot_market_event' ? (getHotMarketCard(row.event) ?? []) : [],
  );
  usePolymarketLiveOddsSubscription(getCardsLiveOddsTokenIds(hotEvents), {
    enabled: isActive && hotEvents.length > 0,
  });

  useGlobalTabScrollToTop('sports', (animated) => scrollToTop(list.current, animated), isActive);
  const { zone, onScroll } = useFeedScroll({ isActive, startsAtTop: true });
  const barHeight = useFloatingBottomBarOffset();
  const dockInset = useGlobalDockInset();
  return (
    <SportsHubContext value={actions}>
      <HubList
        ref={list}
        testID="sports.hub.list"
        data={items}
        keyExtractor={keyExtractor}
        getItemType={getItemType}
        renderItem={renderRow}
        // At its top the list shows what comes first now; further down it stays with what is being read.
        maintainVisibleContentPosition={{ disabled: zone < 2 }}
        onScroll={onScroll}
        onEndReached={onEndReached}
        onEndReachedThreshold={2}
        onRefresh={onRefresh}
        refreshing={isRefreshing}
        progressViewOffset={contentTopInset}
        showsVerticalScrollIndicator={false}
        overrideProps={{ style: focusRoom(contentTopInset, barHeight + dockInset) }}
        contentContainerStyle={{
          paddingTop: contentTopInset,
          paddingBottom: responsiveSize(112) + dockInset + contentBottomInset,
        }}
        ListHeaderComponent={header}
        ListFooterComponent={
          onEndReached ? (
            <FeedFooter
              isLoadingMore={isFetchingNextPage}
              hasFailed={hasFailedToGoOn}
              onRetry={onEndReached}
            />
          ) : (
            footer
          )
        }
      />
    </SportsHubContext>
  );
}

const renderRow = ({ item }: { item: SportsHubListItem }) => <SportsHubRow row={item} />;
