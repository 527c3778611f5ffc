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
