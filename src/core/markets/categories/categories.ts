import type { DiscoveredTag, TagDiscovery } from '@/core/predictions/discovery/explore';

interface CategoryConfig {
  id: string;
  name: string;
  icon: string;
  /** Absent for "all", which filters nothing. */
  tagSlug?: string;
  color: string;
}

const category = (id: string, name: string, icon: string, color: string): CategoryConfig => ({
  id,
  name,
  icon,
  tagSlug: id,
  color,
});

/** The categories that events are grouped under, in the order in which they are offered. */
export const CATEGORY_CONFIGS: readonly CategoryConfig[] = [
  { id: 'all', name: 'All', icon: '🔥', color: '#ef4444' },
  category('politics', 'Politics', '🗳️', '#38bdf8'),
  category('sports', 'Sports', '⚽', '#22c55e'),
  category('crypto', 'Crypto', '₿', '#f59e0b'),
  category('business', 'Business', '💼', '#8b5cf6'),
  category('general', 'General', '◈', '#B7FF70'),
  category('entertainment', 'Pop Culture', '🎬', '#ec4899'),
  category('science', 'Science', '🔬', '#06b6d4'),
  category('economy', 'Economy', '📈', '#10b981'),
  category('housing', 'Housing', '🏠', '#f97316'),
  category('ai', 'AI', '🤖', '#7c3aed'),
  category('technology', 'Technology', '💻', '#0ea5e9'),
  category('tech', 'Tech', '💻', '#0ea5e9'),
  category('culture', 'Culture', '🎭', '#38bdf8'),
  category('world', 'World', '🌍', '#14b8a6'),
  category('global', 'Global', '🌐', '#06b6d4'),
  category('finance', 'Finance', '💹', '#FF5D9A'),
  category('stocks', 'Stocks', '📊', '#84cc16'),
  category('elections', 'Elections', '🗳️', '#2563eb'),
  category('middle-east', 'Middle East', '🌍', '#f97316'),
  category('weather', 'Weather', '⛅', '#38bdf8'),
  category('health', 'Health', '🧬', '#14b8a6'),
  category('companies', 'Companies', '🏢', '#a855f7'),
  category('gaming', 'Gaming', '🎮', '#8b5cf6'),
  category('movies', 'Movies', '🎞️', '#ec4899'),
  category('music', 'Music', '🎵', '#f472b6'),
  category('tv', 'TV', '📺', '#fb7185'),
  category('celebrity', 'Celebrity', '⭐', '#f43f5e'),
];

/** The tags that belong under another category; each category also stands for itself. */
const tagsOfCategory: Record<string, string> = {
  ai: 'ai artificial-intelligence machine-learning',
  technology: 'technology tech startup startups',
  business: 'business companies',
  general: 'general',
  finance: 'finance stocks',
  economy: 'economy economic macro',
  housing: 'housing real-estate home homes',
  culture: 'culture art',
  entertainment:
    'entertainment pop-culture movies movie film films music tv television celebrity celebrities',
  science: 'science health weather',
  crypto: 'crypto',
  politics: 'politics elections global-elections world-elections geopolitics iran middle-east',
  world: 'world global',
  sports: 'sports basketball nba',
  gaming: 'gaming',
};

const categoryOfTag = new Map(
  Object.entries(tagsOfCategory).flatMap(([id, tags]) => tags.split(' ').map((tag) => [tag, id] as const)),
);

/** "Real Estate" → "housing"; a tag of no category stays itself, as "its-own-slug". */
export function resolveTopLevelCategorySlug(slug: string | null | undefined): string | undefined {
  if (!slug) return undefined;
  const normalized = slug
    .trim()
    .toLowerCase()
    .replace(/[_\s]+/g, '-');
  return categoryOfTag.get(normalized) ?? normalized;
}

export function getCategoryConfig(slug: string | null | undefined): CategoryConfig | undefined {
  const id = resolveTopLevelCategorySlug(slug);
  return id ? configOf(id) : undefined;
}

const configOf = (id: string) => CATEGORY_CONFIGS.find((config) => config.id === id || config.tagSlug === id);

interface CategoryItem {
  id: string;
  label: string;
  count: number;
}

/** The category filter: the backend's tags under their categories, the fullest first, and all others after. */
export function buildTopLevelCategoryItems(discovery: TagDiscovery | null | undefined): CategoryItem[] {
  const unused = CATEGORY_CONFIGS.filter(({ id }) => id !== 'all').map(({ id, name }) => ({
    id,
    label: name,
    count: 0,
  }));
  if (!discovery) return unused;
  const items = new Map<string, CategoryItem>();
  const { featuredTags, trendingTags, categories } = discovery;
  for (const tag of [featuredTags, trendingTags, categories].flatMap((tags) => tags ?? [])) {
    const id = resolveTopLevelCategorySlug(tag.slug);
    if (!id || id === 'all') continue;
    const count = countOf(tag);
    const known = items.get(id);
    if (!known || count > known.count) items.set(id, { id, label: configOf(id)?.name ?? tag.label, count });
  }
  for (const item of unused) {
    if (!items.has(item.id)) items.set(item.id, item);
  }
  return [...items.values()].sort((a, b) => b.count - a.count || a.label.localeCompare(b.label));
}

const countOf = ({ marketCount, marketsCount, eventCount, eventsCount, count }: DiscoveredTag): number =>
  [marketCount, marketsCount, eventCount, eventsCount, count].find(Number.isFinite) ?? 0;
