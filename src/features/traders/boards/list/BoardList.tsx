import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, type Ref, type RefObject, useRef, useState } from 'react';
import { RefreshControl } from 'react-native';
import Animated from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useGlobalDockInset } from '@/frame/docks/dockMetrics';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { useGlobalTabBarMinimizeOnScroll } from '@/frame/tabs/tabBarMotion';
import { useGlobalTabScrollToTop } from '@/frame/tabs/tabReselect';
import { focusRoom } from '@/ui/layout/focusRoom';
import { scrollToTop as scrollListToTop } from '@/ui/lists/scrollToTop';

export interface BoardRow {
  key: string;
  row: ReactElement;
}

interface BoardListProps {
  rows: readonly BoardRow[];
  header: ReactElement;
  /** Stands in place of the rows when there are none. */
  nothing: ReactElement;
  footer?: ReactElement | null;
  isActive: boolean;
  onRefresh: () => Promise<unknown>;
  /** Of `useBoardTop`. */
  listRef: RefObject<FlashListRef<BoardRow> | null>;
  testID: string;
}

const Rows = Animated.createAnimatedComponent(FlashList<BoardRow>);
const READS = [
  ['trader-insights'],
  ['social', 'nuvraLeaderboardPages'],
  ['social', 'analysts'],
  ['social', 'followingProfiles'],
  ['social', 'externalPolymarketFollows'],
  ['social', 'externalPolymarketFollowing'],
  ['social', 'externalPolymarketActivity'],
] as const;
/** Another page is read from its top. */
const FREE = { disabled: true };

/** A board's list, and the way back to its top. */
export function useBoardTop() {
  const listRef = useRef<FlashListRef<BoardRow>>(null);
  const scrollToTop = (animated = false) => scrollListToTop(listRef.current, animated);
  return { listRef, scrollToTop };
}

/** People below each other, on a tab with floating bars. */
export function BoardList({
  rows,
  header,
  nothing,
  footer,
  isActive,
  onRefresh,
  listRef,
  testID,
}: BoardListProps) {
  const { colors, spacing, layout } = useUnistyles().theme;
  const bottom = useFloatingBottomBarOffset() + useGlobalDockInset();
  const [isRefreshing, setRefreshing] = useState(false);
  useFreshReads(READS, isActive);
  useGlobalTabScrollToTop('feed', (animated) => scrollListToTop(listRef.current, animated), isActive);
  return (
    <Rows
      ref={listRef as Ref<FlashListRef<BoardRow>>}
      testID={testID}
      data={rows}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => item.row}
      maintainVisibleContentPosition={FREE}
      onScroll={useGlobalTabBarMinimizeOnScroll(isActive)}
      showsVerticalScrollIndicator={false}
      overrideProps={{ style: focusRoom(0, bottom) }}
      contentContainerStyle={{
        paddingHorizontal: layout.pageGutter,
        paddingBottom: bottom + spacing.lg,
      }}
      refreshControl={
        <RefreshControl
          refreshing={isRefreshing}
          onRefresh={() => {
            setRefreshing(true);
            void onRefresh().finally(() => setRefreshing(false));
          }}
          colors={[colors.primary]}
          tintColor={colors.primary}
        />
      }
      ListHeaderComponent={header}
      ListEmptyComponent={nothing}
      ListFooterComponent={footer}
    />
  );
}
