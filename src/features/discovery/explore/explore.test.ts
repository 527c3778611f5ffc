import { findPredictionDiscoveryCategory } from '@/core/markets/categories/discoveryCategories';
import {
  getAdjacentExploreCategorySlugs,
  getMarketsExploreCategories,
  getMarketsExploreTopics,
  getValidExploreSelection,
  hasMarketsExploreModules,
  toPredictionDiscoveryCategory,
} from '@/core/markets/categories/exploreCategories';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import { getPredictionExploreModes } from './exploreModes';

function category(slug: string, subtopics: string[] = [], fields: Partial<MarketsExploreCategory> = {}) {
  const counts = { eventCount: 1, marketCount: 1, volume24h: 1 };
  return {
    slug,
    label: slug.toUpperCase(),
    description: `About ${slug}`,
    sourceTagSlug: slug,
    filter: { kind: 'tag', value: `${slug}-tag` },
    modules: ['markets'],
    ...counts,
    subtopics: subtopics.map((name, rank) => ({ id: name, slug: name, label: name, rank, ...counts })),
    ...fields,
  };
}
const slugs = (categories: { slug: string }[]) => categories.map(({ slug }) => slug);

const politics = category('politics', ['elections', 'nba']);
const taxonomy = [
  category('trending', ['today']),
  category('sports'),
  politics,
  category('tech', ['today', 'ai']),
];

test('For You comes first for those who have it', () => {
  expect(getPredictionExploreModes(false).map(({ label }) => label)).toEqual(['Trending', 'Ending', 'New']);
  expect(getPredictionExploreModes(true)[0]).toEqual({ slug: 'for-you', label: 'For You' });
});

test('sports and "today" are left out; what loses nothing stays itself', () => {
  const shown = getMarketsExploreCategories(taxonomy);
  expect(slugs(shown)).toEqual(['trending', 'politics', 'tech']);
  expect(shown.map(({ subtopics }) => slugs(subtopics))).toEqual([[], ['elections', 'nba'], ['ai']]);
  expect(shown[1]).toBe(politics);
  expect(slugs(getMarketsExploreTopics(taxonomy))).toEqual(['politics', 'tech']);
});

test('only modules that are drawn above a feed count', () => {
  expect(hasMarketsExploreModules(politics)).toBe(false);
  expect(hasMarketsExploreModules({ modules: ['markets', 'top_leagues'] })).toBe(true);
});

test('a category or a subtopic becomes a feed', () => {
  expect(toPredictionDiscoveryCategory(politics, 'nba')).toEqual({
    id: 'nba',
    label: 'nba',
    icon: 'podium-outline',
    color: '#7C8CFF',
    description: 'About politics',
    source: { type: 'tag', category: 'nba' },
  });
  expect(toPredictionDiscoveryCategory(politics, 'gone')).toMatchObject({
    id: 'politics',
    source: { type: 'tag', category: 'politics-tag' },
  });
  const filtered = (kind: string, value = '') =>
    toPredictionDiscoveryCategory(category('new', [], { filter: { kind, value } }));
  expect(filtered('all')).toMatchObject({
    icon: 'pricetags-outline',
    source: { type: 'system', id: 'popular' },
  });
  expect(filtered('theme', 'temperature').source).toEqual({ type: 'theme', theme: 'temperature' });
});

test.each([
  ['politics', 'elections', 'politics', 'elections'],
  ['politics', 'gone', 'politics', null],
  ['gone', 'elections', 'trending', null],
  [null, 'today', 'trending', 'today'],
])('the selection %s/%s becomes %s/%s', (categorySlug, subtopicSlug, ...valid) => {
  const selection = getValidExploreSelection(taxonomy, categorySlug, subtopicSlug);
  expect([selection.categorySlug, selection.subtopicSlug]).toEqual(valid);
});

test('an empty taxonomy has no selection', () => {
  expect(getValidExploreSelection([], 'politics', 'elections')).toEqual({
    categorySlug: null,
    subtopicSlug: null,
  });
});

test.each([
  ['trending', ['sports']],
  ['sports', ['trending', 'politics']],
  ['tech', ['politics']],
  ['gone', []],
])('next to %s lie %j', (slug, neighbours) => {
  expect(getAdjacentExploreCategorySlugs(taxonomy, slug)).toEqual(neighbours);
});

test.each([
  [' Sports ', { type: 'tag', category: 'sports' }],
  ['AI', { type: 'tag', category: 'ai' }],
  ['weather', { type: 'theme', theme: 'temperature' }],
  ['', undefined],
  ['pop culture', undefined],
])('the fixed category of %p has the source %j', (slug, source) => {
  expect(findPredictionDiscoveryCategory(slug)?.source).toEqual(source);
});
