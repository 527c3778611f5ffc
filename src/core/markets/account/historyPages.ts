import type { InfiniteData } from '@tanstack/react-query';

export const POLYMARKET_HISTORY_PAGE_SIZE = 50;

/** Asks for a person's trades on either side of the book, not only for those that took an offer. */
export function buildPolymarketTradesPageParams(user: string, offset: number) {
  return { user, limit: POLYMARKET_HISTORY_PAGE_SIZE, offset, takerOnly: false };
}

/** Puts what has just happened before the first page. */
export function prependInfiniteHistoryItem<Item>(
  history: InfiniteData<Item[]> | undefined,
  item: Item,
): InfiniteData<Item[]> {
  if (!history) return { pages: [[item]], pageParams: [0] };
  const [first = [], ...others] = history.pages;
  return { ...history, pages: [[item, ...first], ...others] };
}
