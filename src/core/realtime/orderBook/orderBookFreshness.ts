import { serverNow } from '@/core/serverClock';
import { readFeedTime } from '../feedTime';

/** How old a book may be, in milliseconds, before a trade screen says so. */
export const ORDER_BOOK_FRESHNESS = {
  FRESH_THRESHOLD_MS: 10_000,
  STALE_WARNING_MS: 30_000,
  STALE_CRITICAL_MS: 60_000,
} as const;

type BookTime = number | string | null | undefined;

/** Nothing when the book does not say how old it is; below 0 when its clock is ahead of ours. */
export function getOrderBookAge(timestamp: BookTime): number | undefined {
  // The feed writes 0 when it knows no time.
  const updatedAt = readFeedTime(timestamp) || undefined;
  return updatedAt && serverNow() - updatedAt;
}

export function isOrderBookFresh(timestamp: BookTime): boolean {
  const age = getOrderBookAge(timestamp);
  return age !== undefined && age < ORDER_BOOK_FRESHNESS.FRESH_THRESHOLD_MS;
}
