import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useRef } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useFreshReads } from '@/core/query/useFreshReads';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';
import type { SocialFeedSize } from '@/core/social/records/feedRecords';
import { getSocialFeedLiveOddsTokenIds } from '@/features/posts/marketData/liveOddsTokens';
import { isSocialPostTradable } from '@/features/posts/postModel';
import { useGlobalDockInset } from '@/frame/docks/dockMetrics';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { useGlobalTabScrollToTop } from '@/frame/tabs/tabReselect';
import { useFeedScroll } from '@/frame/tabs/useFeedScroll';
import { useTranslation } from '@/ui/language';
import { focusRoom } from '@/ui/layout/focusRoom';
import { NewRowsPrompt } from '@/ui/lists/NewRowsPrompt';
import { scrollToTop as scrollListToTop } from '@/ui/lists/scrollToTop';
import { useFeedRows } from '@/ui/lists/useFeedRows';
import { SocialCatalystModule } from '../../catalysts/SocialCatalystModule';
import type { FeedScope } from '../feedScopes';
import type { SocialTimelineItem } from '../followingTimeline';
import { FeedNothing } from './FeedNothing';
import { type FeedRow, withMoreToExplore } from './feedRows';
import { MissingRows, MoreRows } from './MoreRows';
import { TimelineRow } from './TimelineRow';
import { useFeedTimeline } from './useFeedTimeline';
import { usePostImpressions } from './usePostImpressions';
import { useVisiblePosts, VIEWABILITY } from './useVisiblePosts';

export interface PostImpression {
  scope: FeedScope;
  /** The row's place in the list. */
  rank: number;
  tradable: boolean;
  hasCommentary: boolean;
}

interface SocialFeedPageProps {
  visibleTab: FeedScope;
  /** The page is the one on screen, and may ask for what it shows. */
  queryEnabled: boolean;
  sizeFilter: SocialFeedSize;
  setSizeFilter: (size: SocialFeedSize) => void;
  onFeedViewed: (view: { scope: FeedScope; state: string; rowCount: number }) => void;
  /** Whether a post has been counted as seen, on either page. */
  hasImpression: (postId: string) => boolean;
  onPostImpression: (postId: string, impression: PostImpression) => void;
}

const Rows = Animated.createAnimatedComponent(FlashList<FeedRow>);
const idOf = ({ id }: SocialTimelineItem) => id;
const keyOf = ({ id }: FeedRow) => id;
const typeOf = ({ kind }: FeedRow) => kind;

/** The scrolling list of Latest or of Following. */
export function SocialFeedPage({
  visibleTab,
  queryEnabled: isActive,
  sizeFilter,
  setSizeFilter,
  onFeedViewed,
  hasImpression,
  onPostImpression,
}: SocialFeedPageProps) {
  const { t } = useTranslation();
  const { spacing } = useUnistyles().theme;
  const list = useRef<FlashListRef<FeedRow>>(null);
  const { items, isLoading, hasFailed, isRefreshing, refresh, ...timeline } = useFeedTimeline(
    visibleTab,
    sizeFilter,
    isActive,
  );

  useFreshReads(
    [
      ['social', 'feed', visibleTab],
      ['social', 'externalPolymarketActivity'],
      ['social', 'catalysts'],
    ],
    isActive,
  );

  const { zone, onScroll, expectTop, onHeaderHeight, headerRoom } = useFeedScroll({
    isActive,
    startsAtTop: true,
  });
  const held = useFeedRows(items, idOf, visibleTab, { zone, isRefreshing });
  const rows = visibleTab === 'trending' ? withMoreToExplore(held.rows) : held.rows;

  const { visibleIds, onViewableItemsChanged } = useVisiblePosts(rows);
  const posts = held.rows.flatMap((row) => (row.kind === 'nuvra_post' ? [row.post] : []));
  // The prices are there by the time that a card knows its market to be open.
  usePolymarketLiveOddsSubscription(getSocialFeedLiveOddsTokenIds(posts, visibleIds), { enabled: isActive });
  usePostImpressions(visibleIds, {
    isActive,
    hasImpression,
    onImpression(postId) {
      const post = posts.find(({ id }) => id === postId);
      if (!post) return;
      onPostImpression(postId, {
        scope: visibleTab,
        rank: Math.max(
          rows.findIndex((row) => row.kind === 'nuvra_post' && row.post === post),
          0,
        ),
        tradable: isSocialPostTradable(post),
        hasCommentary: Boolean(post.commentary?.trim()),
      });
    },
  });

  const state = isLoading ? 'loading' : items.length > 0 ? 'ready' : hasFailed ? 'error' : 'empty';
  const tellView = useEffectEvent(() => onFeedViewed({ scope: visibleTab, state, rowCount: items.length }));
  useEffect(() => {
    if (isActive && state !== 'loading') tellView();
  }, [isActive, state]);

  const scrollToTop = (animated: boolean) => scrollListToTop(list.current, animated);
  useGlobalTabScrollToTop('feed', scrollToTop, isActive);
  const bottomInset = useFloatingBottomBarOffset() + useGlobalDockInset();

  return (
    <View {...held.touchEvents} style={styles.page}>
      <Rows
        ref={list}
        testID={`social.feed.list.${visibleTab}`}
        data={rows}
        extraData={visibleIds}
        keyExtractor={keyOf}
        getItemType={typeOf}
        renderItem={({ item }) => (
          <TimelineRow
            row={item}
            isShown={isActive && (item.kind !== 'nuvra_post' || visibleIds.has(item.post.id))}
          />
        )}
        // At its top the list shows what comes first now; further down it stays with what is being read.
        maintainVisibleContentPosition={{ disabled: zone < 2 }}
        onScroll={onScroll}
        onEndReached={timeline.loadMore}
        onEndReachedThreshold={2}
        onViewableItemsChanged={onViewableItemsChanged}
        viewabilityConfig={VIEWABILITY}
        onRefresh={() => void refresh()}
        refreshing={isRefreshing}
        showsVerticalScrollIndicator={false}
        overrideProps={{ style: focusRoom(0, bottomInset) }}
        contentContainerStyle={{ paddingBottom: bottomInset + spacing.xl }}
        ListHeaderComponent={
          <View onLayout={({ nativeEvent }) => onHeaderHeight(nativeEvent.layout.height)}>
            {visibleTab === 'trending' ? (
              <SocialCatalystModule isActive={isActive} />
            ) : (
              <MissingRows missing={timeline.missing} refresh={refresh} />
            )}
          </View>
        }
        ListEmptyComponent={
          <FeedNothing
            scope={visibleTab}
            isLoading={isLoading}
            hasFailed={hasFailed}
            size={sizeFilter}
            suggestedProfiles={timeline.suggestedProfiles}
            onRetry={() => void refresh()}
            onShowAllSizes={() => setSizeFilter('all')}
          />
        }
        ListFooterComponent={
          rows.length > 0 ? <MoreRows end={timeline.end} loadMore={timeline.loadMore} /> : null
        }
      />
      <NewRowsPrompt
        count={isActive ? held.newCount : 0}
        headerRoom={headerRoom}
        label={t('social.feed.newPosts', {
          count: held.newCount,
          defaultValue_one: '{{count}} new post',
          defaultValue_other: '{{count}} new posts',
        })}
        onPress={() => {
          held.acceptUpdates();
          expectTop();
          scrollToTop(false);
        }}
        testID="social.feed.updates"
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
