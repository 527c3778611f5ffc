import type { PredictionDiscoveryCategory } from './exploreCategories';
import type { PredictionFeedSource } from './feedSource';

/** Its feed is the backend's tag of the same name, unless another source is given. */
function category(
  id: string,
  label: string,
  icon: string,
  color: string,
  description: string,
  source: PredictionFeedSource = { type: 'tag', category: id },
): PredictionDiscoveryCategory {
  return { id, label, icon, color, description, source };
}

/** The categories that the app knows without asking the backend. */
export const PREDICTION_DISCOVERY_CATEGORIES: readonly PredictionDiscoveryCategory[] = [
  category('popular', 'Popular', 'flame', '#FFAE2D', 'High-volume markets people are trading now.', {
    type: 'system',
    id: 'popular',
  }),
  category(
    'sports',
    'Sports',
    'football-outline',
    '#22C55E',
    'Games, futures, athletes, and league outcomes.',
  ),
  category(
    'crypto',
    'Crypto',
    'logo-bitcoin',
    '#32C7F4',
    'Crypto prices, protocols, listings, and market events.',
  ),
  category(
    'politics',
    'Politics',
    'podium-outline',
    '#7C8CFF',
    'Elections, policy, polling, and geopolitical outcomes.',
  ),
  category(
    'weather',
    'Weather',
    'partly-sunny-outline',
    '#38BDF8',
    'Daily temperature, rain, snow, and city weather markets.',
    { type: 'theme', theme: 'temperature' },
  ),
  category(
    'mentions',
    'Mentions',
    'chatbubbles-outline',
    '#F472B6',
    'Tweet counts, mentions, views, and social signal markets.',
    { type: 'theme', theme: 'mentions' },
  ),
  category(
    'economy',
    'Economy',
    'trending-up-outline',
    '#10B981',
    'Macro, rates, inflation, jobs, housing, and economic data.',
  ),
  category(
    'culture',
    'Culture',
    'sparkles-outline',
    '#EC4899',
    'Entertainment, media, celebrities, and cultural events.',
  ),
  category(
    'ai',
    'AI',
    'hardware-chip-outline',
    '#A855F7',
    'AI launches, models, companies, and technology outcomes.',
  ),
  category(
    'finance',
    'Finance',
    'bar-chart-outline',
    '#84CC16',
    'Stocks, companies, commodities, and financial markets.',
  ),
];

/** By a slug or a tag, in any letter case. */
export function findPredictionDiscoveryCategory(
  slug: string | null | undefined,
): PredictionDiscoveryCategory | undefined {
  const wanted = slug
    ?.trim()
    .toLowerCase()
    .replace(/[_\s]+/g, '-');
  return PREDICTION_DISCOVERY_CATEGORIES.find(({ id }) => id === wanted);
}
