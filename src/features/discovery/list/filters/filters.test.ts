import { clearAfterSignOut } from '@/core/signOut';
import {
  buildUnifiedEventsListParams,
  filtersToApiParams,
  resolveUnifiedEventsFilters,
} from './filterParams';
import { type PredictionFilters, usePredictionFiltersStore } from './filtersStore';

const filters = () => usePredictionFiltersStore.getState();
beforeEach(() => filters().resetFilters());

const categoryOf = ({ category, tagSlug, tagId }: PredictionFilters) => [category, tagSlug, tagId];

test('the tag follows the category, and one chosen by its id ends with it', () => {
  filters().setTagId('7');
  filters().setCategory('crypto');
  expect(categoryOf(filters())).toEqual(['crypto', 'crypto', undefined]);
  filters().setTagId('7');
  filters().setCategory('all');
  expect(categoryOf(filters())).toEqual(['all', undefined, undefined]);
});

test.each<[string, Partial<PredictionFilters>, string]>([
  ['its tag is offered', { category: 'coins', tagSlug: 'crypto' }, 'coins'],
  ['its tag is gone', { category: 'sports', tagSlug: 'nba' }, 'all'],
  ['it has no tag and is offered', { category: 'sports' }, 'sports'],
  ['it has no tag and is gone', { category: 'nba' }, 'all'],
  ['nothing was chosen', {}, 'all'],
])('a category stays only while it is offered: %s', (_, chosen, category) => {
  usePredictionFiltersStore.setState({ ...chosen, tagId: '7', sortBy: 'volume' });
  filters().validateCategory(['sports', 'crypto']);
  expect(filters()).toMatchObject({ category, sortBy: 'volume' });
});

test('every filter that is set reaches the query, and no other', () => {
  const usual = { closed: false, limit: 20, order: 'volume24hr', ascending: false };
  expect(filtersToApiParams(filters())).toStrictEqual(usual);
  filters().setCategory('crypto');
  filters().setTagId('7');
  filters().setSortBy('closing_soon');
  filters().setVolumeRange({ min: 0 });
  filters().setLiquidityRange({ max: 5 });
  filters().setShowClosed(true);
  filters().setShowFeatured(true);
  expect(filtersToApiParams(filters())).toStrictEqual({
    closed: true,
    limit: 20,
    order: 'endDate',
    ascending: true,
    tag_slug: 'crypto',
    tag_id: '7',
    volume_min: 0,
    liquidity_max: 5,
    featured: true,
  });
});

test('a list may have filters of its own, with an order that nobody can choose', () => {
  const own = resolveUnifiedEventsFilters(filters(), { platform: 'hyperliquid', sortBy: 'odd' });
  const shared = { limit: 5, offset: 10, status: 'active' };
  expect(buildUnifiedEventsListParams(own, 5, 10)).toEqual({
    ...shared,
    platform: ['hyperliquid'],
    sort: 'volume24h',
  });
  filters().setSortBy('newest');
  filters().setCategory('crypto');
  expect(buildUnifiedEventsListParams(filters(), 5, 10)).toEqual({
    ...shared,
    sort: 'newest',
    category: 'crypto',
  });
});

test('the next person starts without what the last one looked for', async () => {
  filters().setSearchQuery('divorce');
  filters().setCategory('crypto');
  await clearAfterSignOut();
  expect(filters()).toMatchObject({ searchQuery: '', category: 'all', tagSlug: undefined });
});
