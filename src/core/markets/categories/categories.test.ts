import { buildTopLevelCategoryItems, CATEGORY_CONFIGS, getCategoryConfig } from './categories';

test('tags fold onto their categories however they are written', () => {
  const idOf = (slug: string) => getCategoryConfig(slug)?.id;
  expect([' Real Estate', 'Machine_Learning', 'tech', 'NBA'].map(idOf)).toEqual([
    'housing',
    'ai',
    'technology',
    'sports',
  ]);
  expect([idOf('knitting'), idOf('')]).toEqual([undefined, undefined]);
});

test('without the backend all categories are offered, in their own order', () => {
  const ids = buildTopLevelCategoryItems(undefined).map(({ id }) => id);
  expect(ids).toEqual(CATEGORY_CONFIGS.slice(1).map(({ id }) => id));
});

test('the fullest category first; a category takes the highest count of its tags', () => {
  const items = buildTopLevelCategoryItems({
    featuredTags: [
      { slug: 'tech', label: 'tech', marketCount: 40 },
      { slug: 'all', label: 'All', marketCount: 900 },
    ],
    trendingTags: [{ slug: 'technology', label: 'Technology', marketsCount: 25 }],
    categories: [
      { slug: 'Card Games', label: 'Card games', marketCount: Number.NaN, count: 60 },
      { slug: '', label: 'Nothing', count: 70 },
    ],
  });
  expect(items.slice(0, 3)).toEqual([
    { id: 'card-games', label: 'Card games', count: 60 },
    { id: 'technology', label: 'Technology', count: 40 },
    { id: 'ai', label: 'AI', count: 0 },
  ]);
  expect(items).toContainEqual({ id: 'tech', label: 'Tech', count: 0 });
});
