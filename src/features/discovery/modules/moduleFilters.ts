import type { MarketsExploreCategory, MarketsExploreGame } from '@/core/predictions/discovery/explore';

/** One card that narrows a category's feed. */
export interface ExploreModuleFilter {
  slug: string;
  label: string;
  /** A stock's ticker. */
  symbol?: string;
  image?: string;
}

const company = (slug: string, label: string, symbol: string): ExploreModuleFilter => ({
  slug,
  label,
  symbol,
});

export const EXPLORE_TICKER_FILTERS: readonly ExploreModuleFilter[] = [
  company('apple', 'Apple', 'AAPL'),
  company('nvidia', 'Nvidia', 'NVDA'),
  company('tesla', 'Tesla', 'TSLA'),
  company('microsoft', 'Microsoft', 'MSFT'),
  company('amazon', 'Amazon', 'AMZN'),
  company('coinbase', 'Coinbase', 'COIN'),
];

/** The rows of cards that a category asks for. */
export function getFilterStrips(
  { modules }: Pick<MarketsExploreCategory, 'modules'>,
  games: readonly MarketsExploreGame[],
): { title: string; items: readonly ExploreModuleFilter[] }[] {
  const items = games.map(({ slug, label, image }) => ({ slug, label, image: image || undefined }));
  return [
    ...(modules.includes('esports_games') && items.length > 0 ? [{ title: 'Games', items }] : []),
    ...(modules.includes('ticker_filters') ? [{ title: 'Companies', items: EXPLORE_TICKER_FILTERS }] : []),
  ];
}
