import type { TimedPrice } from './priceBuffer';

/** What was read, and what has been heard since. */
export function joinPrices(
  history: readonly { timestampMs: number; price: number }[] = [],
  live: readonly TimedPrice[],
): TimedPrice[] {
  const past = history.map(({ timestampMs, price }) => ({ timestamp: timestampMs, price }));
  const lastRead = past.at(-1)?.timestamp ?? 0;
  return [...past, ...live.filter(({ timestamp }) => timestamp > lastRead)];
}
