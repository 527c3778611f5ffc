import type { Candle, MarketTrade } from './marketRecords';

const MOST_TRADES = 200;

/** The newest trades, newest first. A trade that comes again replaces the known one. */
export function mergeTrades(
  known: readonly MarketTrade[] = [],
  incoming: readonly MarketTrade[],
): MarketTrade[] {
  const trades = new Map<string | undefined, MarketTrade>(
    [...known, ...incoming].map((trade) => [(trade.tid ?? trade.hash)?.toString(), trade]),
  );
  trades.delete(undefined);
  return [...trades.values()].sort((a, b) => (b.time ?? 0) - (a.time ?? 0)).slice(0, MOST_TRADES);
}

/** The newest `most` candles, oldest first, with this one in the place of any that opened at the same time. */
export function mergeCandle(known: readonly Candle[] = [], candle: Candle, most: number): Candle[] {
  return [...known.filter(({ t }) => t !== candle.t), candle].sort((a, b) => a.t - b.t).slice(-most);
}

const CANDLE_FIELDS = ['t', 'o', 'h', 'l', 'c', 'v'] as const;

export function hasCandle(known: readonly Candle[] = [], candle: Candle): boolean {
  return known.some((other) => CANDLE_FIELDS.every((field) => other[field] === candle[field]));
}
