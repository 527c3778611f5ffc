import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, type Ref, useRef } from 'react';
import { RefreshControl, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { getListEnd } from '@/core/query/readState';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useGlobalDockInset } from '@/frame/docks/dockMetrics';
import type { GlobalDestination } from '@/frame/tabs/destinations';
import { useGlobalTabBarMinimizeOnScroll } from '@/frame/tabs/tabBarMotion';
import { useGlobalTabScrollToTop } from '@/frame/tabs/tabReselect';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { focusRoom } from '@/ui/layout/focusRoom';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ListEnd } from '@/ui/lists/ListEnd';
import { scrollToTop } from '@/ui/lists/scrollToTop';

export interface TraderRow {
  /** The wallet's address. */
  key: string;
  card: ReactElement;
}

export interface TraderRowsProps {
  rows: readonly TraderRow[];
  isLoading: boolean;
  /** There is nothing to show because nothing could be read. */
  hasFailed?: boolean;
  isRefetching: boolean;
  onRefresh: () => void;
  /** For lists that come page by page. */
  onEndReached?: () => void;
  /** Of `getListEnd`. */
  end?: ReturnType<typeof getListEnd>;
  /** What stands in for a card that is on its way. */
  skeleton: ReactElement;
  ListHeaderComponent?: ReactElement;
  /** What lies over the list's upper edge. */
  contentTopInset?: number;
  /** Where the list stands. */
  tab?: GlobalDestination;
}

export const LIST_GUTTER = responsiveSize(16);

const Rows = Animated.createAnimatedComponent(FlashList<TraderRow>);
const READS = [['trader-insights'], ['wallet-performance']] as const;
/** Another order is another list, and is read from its top. */
const FREE = { disabled: true };

/** Traders below each other. The header stays as it is, whatever becomes of them: somebody may be typing in it. */
export function TraderRows({
  rows,
  isLoading,
  hasFailed = false,
  isRefetching,
  onRefresh,
  onEndReached,
  end,
  skeleton,
  ListHeaderComponent,
  contentTopInset = 0,
  tab = 'feed',
}: TraderRowsProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const bottom = responsiveSize(98) + useGlobalDockInset();
  const shown = isLoading ? [] : rows;
  const list = useRef<FlashListRef<TraderRow>>(null);
  useFreshReads(READS, useIsScreenShown());
  useGlobalTabScrollToTop(tab, (animated) => scrollToTop(list.current, animated));
  return (
    <Rows
      ref={list as Ref<FlashListRef<TraderRow>>}
      testID="trader.list"
      data={shown}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => item.card}
      ItemSeparatorComponent={Gap}
      maintainVisibleContentPosition={FREE}
      keyboardShouldPersistTaps="handled"
      onScroll={useGlobalTabBarMinimizeOnScroll()}
      onEndReached={onEndReached}
      showsVerticalScrollIndicator={false}
      overrideProps={{ style: focusRoom(contentTopInset, bottom) }}
      contentContainerStyle={{
        paddingTop: contentTopInset,
        paddingHorizontal: LIST_GUTTER,
        paddingBottom: bottom,
      }}
      refreshControl={
        <RefreshControl
          enabled={shown.length > 0}
          progressViewOffset={contentTopInset}
          refreshing={isRefetching && shown.length > 0}
          onRefresh={onRefresh}
          colors={[colors.primary]}
          tintColor={colors.primary}
        />
      }
      ListHeaderComponent={ListHeaderComponent}
      ListFooterComponent={
        onEndReached && shown.length > 0 ? (
          <ListEnd
            state={end}
            message={t('prediction.discovery.traders.moreFailed', 'More traders could not be loaded.')}
            onRetry={onEndReached}
            testID="trader.list.more.failed"
          />
        ) : null
      }
      ListEmptyComponent={
        isLoading ? (
          <>
            {skeleton}
            <Gap />
            {skeleton}
            <Gap />
            {skeleton}
          </>
        ) : (
          <NoTraders hasFailed={hasFailed} onRetry={onRefresh} />
        )
      }
    />
  );
}

function NoTraders({ hasFailed, onRetry }: { hasFailed: boolean; onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <View style={styles.empty}>
      {hasFailed ? (
        <LoadFailure
          title={t('prediction.discovery.traders.failedTitle', 'Traders didn’t load')}
          onRetry={onRetry}
          testID="trader.list.failed"
        />
      ) : (
        <EmptyState
          variant="custom"
          useSadEmoji
          title={t('prediction.discovery.emptyTraders.title', 'No traders found')}
          subtitle={t(
            'prediction.discovery.emptyTraders.subtitleDefault',
            'Nobody fits these filters now. Try fewer of them.',
          )}
          testID="trader.list.empty"
        />
      )}
    </View>
  );
}

const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({
  gap: { height: responsiveSize(8) },
  empty: { minHeight: responsiveSize(320), paddingVertical: responsiveSize(48), justifyContent: 'center' },
});
