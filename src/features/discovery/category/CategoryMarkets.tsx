import { type ComponentRef, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { onOutcomePress } from '@/features/cards/buyPayload';
import { NO_SIGNALS_FILTER } from '@/features/traders/filter/signalsFilter';
import { openEvent } from '@/frame/routes/openMarket';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { useDebounce } from '@/ui/keyboard/useDebounce';
import { useTranslation } from '@/ui/language';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { PredictionMarketFeed } from '../feed/PredictionMarketFeed';
import { SHORTEST_SEARCH } from '../list/events/unifiedEvents';
import { MarketsListSection } from '../list/MarketsListSection';
import { CategoryFeedHeader } from './CategoryFeedHeader';
import { CategoryFilter } from './CategoryFilter';
import {
  chooseMarkets,
  isEventInCategory,
  keepsCategory,
  narrowCategory,
  type ShownCategory,
} from './categoryRules';
import { SearchBar } from './SearchBar';

const TYPING_PAUSE_MS = 300;

/** A category's feed under a search field. While something is searched for, what is found in it takes its place. */
export function CategoryMarkets({ category, topic, filter }: ShownCategory) {
  const { t } = useTranslation();
  const { spacing } = useUnistyles().theme;
  const { bottom } = useAppSafeAreaInsets();
  const isFocused = useIsScreenShown();
  const searchBar = useRef<ComponentRef<typeof SearchBar>>(null);
  const [query, setQuery] = useState('');
  const [marketFilters, setMarketFilters] = useState(NO_SIGNALS_FILTER);
  const shown = chooseMarkets(category, marketFilters);
  const isInCategory = keepsCategory(marketFilters);
  // An emptied field does not wait: the words before must not come back under the next ones.
  const settledQuery = useDebounce(query, query === '' ? 0 : TYPING_PAUSE_MS);
  return (
    <>
      <View style={styles.filters}>
        <SearchBar
          ref={searchBar}
          placeholder={t('prediction.category.search', 'Search {{category}}', { category: shown.label })}
          onSearch={(text) => setQuery(text.trim())}
          onClear={() => setQuery('')}
          testID="prediction.category.search"
        />
        <CategoryFilter filters={marketFilters} onApply={setMarketFilters} />
      </View>
      {query.length >= SHORTEST_SEARCH ? (
        <MarketsListSection
          isActive={isFocused}
          isSearching
          searchQuery={query}
          debouncedSearchQuery={settledQuery}
          searchFilter={(event) => isEventInCategory(event, shown)}
          listTitle={shown.label}
          contentBottomInset={bottom + spacing.xxl}
          onClearSearch={() => searchBar.current?.cancel()}
          onEventPress={openEvent}
        />
      ) : (
        <PredictionMarketFeed
          // Its header stays as it is while another part of the same topic is chosen in it.
          key={topic?.slug ?? category.id}
          isActive={isFocused}
          category={chooseMarkets(narrowCategory(category, filter), marketFilters)}
          feedHeader={
            topic && isInCategory ? (
              <CategoryFeedHeader
                topic={topic}
                subtopicSlug={category.id === topic.slug ? null : category.id}
                isActive={isFocused}
                activeFilter={filter}
              />
            ) : undefined
          }
          context={
            topic && filter && isInCategory ? { eyebrow: topic.label, label: filter.label } : undefined
          }
          contentBottomInset={bottom}
          onEventPress={openEvent}
          onOutcomePress={onOutcomePress}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  filters: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.xs,
    paddingBottom: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
  },
}));
