import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { FeedFooter } from '@/features/cards/feed/FeedFooter';
import { useGlobalTabBarMinimizeOnScroll } from '@/frame/tabs/tabBarMotion';
import { useTranslation } from '@/ui/language';
import { focusRoom } from '@/ui/layout/focusRoom';
import { keyOfResult, type PredictionSmartSearchResult } from '../answers/searchRecords';
import { PredictionSmartSearchFiltersBar } from '../filters/PredictionSmartSearchFiltersBar';
import { PredictionSmartSearchEmptyState } from '../landing/PredictionSmartSearchEmptyState';
import type { SmartSearch } from '../useSmartSearch';
import { LiveResults, type VisibleResults } from './LiveResults';
import { PredictionSmartSearchResultRow } from './PredictionSmartSearchResultRow';
import { ResultSkeletons } from './ResultSkeletons';
import { NoRows, RowsNotice } from './SearchNotices';

const ResultList = Animated.createAnimatedComponent(FlashList<PredictionSmartSearchResult>);
const VIEWABILITY = { itemVisiblePercentThreshold: 20 };
/** Nothing above the rows may hold them in place: they begin anew with every search. */
const FREE = { disabled: true };

/** Everything below the field, in one list: filters, and then rows or what stands in their place. */
export function SearchList({
  search,
  isActive,
  contentBottomInset,
}: {
  search: SmartSearch;
  isActive: boolean;
  contentBottomInset: number;
}) {
  const { spacing } = useUnistyles().theme;
  const { query, rows } = search;
  const list = useRef<FlashListRef<PredictionSmartSearchResult>>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other words begin at the top
  useEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [query]);

  // The list tells which places are on screen, and says nothing when other rows take them.
  const live = useRef<VisibleResults>(null);
  const visiblePlaces = useRef<readonly (number | null)[]>([]);
  const followVisible = () =>
    live.current?.setVisible(visiblePlaces.current.flatMap((place) => rows[place ?? -1] ?? []));
  useEffect(followVisible);

  return (
    <>
      <LiveResults ref={live} isActive={isActive} />
      <ResultList
        ref={list}
        testID="prediction.search.list"
        data={search.body === 'rows' ? rows : []}
        extraData={search.isOutdated}
        keyExtractor={keyOfResult}
        renderItem={({ item }) => (
          <PredictionSmartSearchResultRow
            result={item}
            isOutdated={search.isOutdated}
            onPress={search.openRow}
            onQuickOutcomePress={search.pressOutcome}
          />
        )}
        maintainVisibleContentPosition={FREE}
        onScroll={useGlobalTabBarMinimizeOnScroll(isActive)}
        onEndReached={search.loadMore}
        onEndReachedThreshold={1}
        onViewableItemsChanged={({ viewableItems }) => {
          visiblePlaces.current = viewableItems.map(({ index }) => index);
          followVisible();
        }}
        viewabilityConfig={VIEWABILITY}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        showsVerticalScrollIndicator={false}
        overrideProps={{ style: focusRoom(0, contentBottomInset) }}
        contentContainerStyle={{ paddingBottom: contentBottomInset + spacing.lg }}
        ListHeaderComponent={<AboveRows search={search} />}
        ListEmptyComponent={<InsteadOfRows search={search} />}
        ListFooterComponent={
          search.body === 'rows' ? (
            <FeedFooter
              isLoadingMore={search.isLoadingMore}
              hasFailed={search.hasFailedToGoOn}
              onRetry={search.retry}
            />
          ) : null
        }
      />
    </>
  );
}

function AboveRows({ search }: { search: SmartSearch }) {
  const { t } = useTranslation();
  const [isPanelOpen, setPanelOpen] = useState(false);
  const { body, rows, hasMore, isOutdated, state } = search;
  const count = rows.length;
  const summary =
    body !== 'rows' || isOutdated
      ? ''
      : hasMore
        ? t('prediction.search.countMore', '{{number}}+ results', { number: count })
        : t('prediction.search.count', {
            count,
            defaultValue_one: '{{count}} result',
            defaultValue_other: '{{count}} results',
          });
  return (
    <>
      <PredictionSmartSearchFiltersBar
        scope={search.scope}
        onScopeChange={search.setScope}
        sort={search.sort}
        onSortChange={search.setSort}
        filters={search.filters}
        onToggleFacet={search.toggleFacet}
        onClear={search.clearFilters}
        isPanelOpen={isPanelOpen}
        onPanelToggle={() => setPanelOpen(!isPanelOpen)}
        summary={body === 'landing' ? undefined : summary}
        response={search.response}
      />
      {body === 'rows' && !search.hasFailedToGoOn && (
        <View style={styles.gutter}>
          <RowsNotice state={state} onRetry={search.retry} />
        </View>
      )}
    </>
  );
}

function InsteadOfRows({ search }: { search: SmartSearch }) {
  const { body, filterCount } = search;
  if (body === 'landing') {
    return (
      <PredictionSmartSearchEmptyState
        scope={search.scope}
        recents={search.recents}
        suggestions={search.suggestions}
        onRecentPress={search.openRecent}
        onSuggestionPress={search.chooseSuggestion}
      />
    );
  }
  if (body === 'loading' || body === 'rows') return <ResultSkeletons />;
  return (
    <View style={styles.message}>
      <NoRows
        body={body}
        isPartial={search.state === 'partial'}
        query={search.query}
        isEverywhere={search.scope === 'all'}
        hasFilters={filterCount > 0}
        onRetry={search.retry}
        onClearFilters={search.clearFilters}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  gutter: { paddingHorizontal: theme.layout.pageGutter },
  message: { paddingTop: theme.spacing.xxxl },
}));
