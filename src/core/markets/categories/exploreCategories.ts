import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import type { PredictionFeedSource } from './feedSource';
import type { PredictionTheme } from './themes';

/** What a feed is built for. */
export interface PredictionDiscoveryCategory {
  id: string;
  label: string;
  icon: string;
  color: string;
  description: string;
  source: PredictionFeedSource;
}

export interface PredictionExploreSelection {
  categorySlug: string | null;
  subtopicSlug: string | null;
}

/** Sports have a tab of their own. */
const HIDDEN_EXPLORE_CATEGORY_SLUGS: ReadonlySet<string> = new Set(['sports']);
const HIDDEN_EXPLORE_SUBTOPIC_SLUGS: ReadonlySet<string> = new Set(['today']);
/** Modules that are drawn above a category's feed. */
const MARKETS_EXPLORE_MODULES: ReadonlySet<string> = new Set([
  'live_games',
  'top_leagues',
  'esports_games',
  'ticker_filters',
]);

const style = (icon: string, color: string) => ({ icon, color });
export const DEFAULT_CATEGORY_STYLE = style('pricetags-outline', '#7C8CFF');

const EXPLORE_CATEGORY_STYLES = new Map([
  ['trending', style('flame', '#FFAE2D')],
  ['sports', style('football-outline', '#22C55E')],
  ['politics', style('podium-outline', '#7C8CFF')],
  ['crypto', style('logo-bitcoin', '#32C7F4')],
  ['esports', style('game-controller-outline', '#A855F7')],
  ['finance', style('bar-chart-outline', '#84CC16')],
  ['geopolitics', style('globe-outline', '#F97316')],
  ['tech', style('hardware-chip-outline', '#A855F7')],
  ['culture', style('sparkles-outline', '#EC4899')],
  ['world', style('earth-outline', '#38BDF8')],
  ['economy', style('trending-up-outline', '#10B981')],
  ['climate-science', style('partly-sunny-outline', '#38BDF8')],
  ['mentions', style('chatbubbles-outline', '#F472B6')],
]);

/** The categories that are shown. One that loses no subtopic stays the same object. */
export function getMarketsExploreCategories(
  categories: readonly MarketsExploreCategory[],
): MarketsExploreCategory[] {
  return categories
    .filter(({ slug }) => !HIDDEN_EXPLORE_CATEGORY_SLUGS.has(slug))
    .map((category) => {
      const subtopics = category.subtopics.filter(({ slug }) => !HIDDEN_EXPLORE_SUBTOPIC_SLUGS.has(slug));
      return subtopics.length === category.subtopics.length ? category : { ...category, subtopics };
    });
}

/** The same without the one that the trending mode already is. */
export const getMarketsExploreTopics = (categories: readonly MarketsExploreCategory[]) =>
  getMarketsExploreCategories(categories).filter(({ slug }) => slug !== 'trending');

export const hasMarketsExploreModules = ({ modules }: Pick<MarketsExploreCategory, 'modules'>): boolean =>
  modules.some((name) => MARKETS_EXPLORE_MODULES.has(name));

export function toPredictionDiscoveryCategory(
  category: MarketsExploreCategory,
  subtopicSlug?: string | null,
): PredictionDiscoveryCategory {
  const subtopic = category.subtopics.find(({ slug }) => slug === subtopicSlug);
  const { slug, label } = subtopic ?? category;
  return {
    id: slug,
    label,
    ...(EXPLORE_CATEGORY_STYLES.get(category.slug) ?? DEFAULT_CATEGORY_STYLE),
    description: category.description,
    source: subtopic ? { type: 'tag', category: subtopic.slug } : sourceOf(category.filter),
  };
}

function sourceOf({ kind, value }: MarketsExploreCategory['filter']): PredictionFeedSource {
  if (kind === 'all') return { type: 'system', id: 'popular' };
  // The backend may know newer themes than this app: their feeds stay empty.
  if (kind === 'theme') return { type: 'theme', theme: value as PredictionTheme };
  return { type: 'tag', category: value };
}

/** A remembered selection as far as the taxonomy of today still has it. */
export function getValidExploreSelection(
  categories: readonly MarketsExploreCategory[],
  categorySlug: string | null | undefined,
  subtopicSlug: string | null | undefined,
): PredictionExploreSelection {
  const category = categories.find(({ slug }) => slug === categorySlug) ?? categories[0];
  const subtopic = category?.subtopics.find(({ slug }) => slug === subtopicSlug);
  return { categorySlug: category?.slug ?? null, subtopicSlug: subtopic?.slug ?? null };
}

/** The categories before and after one; feeds that are likely to be opened next. */
export function getAdjacentExploreCategorySlugs(
  categories: readonly Pick<MarketsExploreCategory, 'slug'>[],
  slug: string,
): string[] {
  const index = categories.findIndex((category) => category.slug === slug);
  if (index < 0) return [];
  return [categories[index - 1], categories[index + 1]].flatMap((category) => category?.slug ?? []);
}
