import type { QueryClient, QueryKey } from '@tanstack/react-query';
import type { CandleInterval } from '../perps/candleLookback';
import { throttle } from '../realtime/throttle';
import type { Candle } from './marketRecords';
import { hasCandle, mergeCandle } from './merges';

const READ_AGAIN_MS = 30_000;

/**
 * Adds what the socket brings to a list that was read. A list that is missing, or that the news does not join on to, is
 * read again: by themselves, a few pushed items would pass for all there are. The list stays as old as its last read.
 */
export function followHistory<Item, News>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  /** Gives undefined when something is missing in between, and the list itself when nothing changes. */
  add: (known: Item[], news: News) => Item[] | undefined,
) {
  const readAgain = throttle(READ_AGAIN_MS, () => {
    void queryClient.invalidateQueries({ queryKey, exact: true }, { cancelRefetch: false });
  });
  return (news: News): void => {
    const known = queryClient.getQueryData<Item[]>(queryKey);
    const list = known && add(known, news);
    if (!list) readAgain(news);
    else if (list !== known) {
      const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
      queryClient.setQueryData(queryKey, list, { updatedAt });
    }
  };
}

const MINUTE_MS = 60_000;
const DAY_MS = 1440 * MINUTE_MS;
const UNITS_MS: Readonly<Record<string, number>> = {
  m: MINUTE_MS,
  h: 60 * MINUTE_MS,
  d: DAY_MS,
  w: 7 * DAY_MS,
  // The longest.
  M: 31 * DAY_MS,
};

const spanOf = (interval: CandleInterval) =>
  Number.parseInt(interval, 10) * (UNITS_MS[interval.slice(-1)] ?? 0);

/** The newest `most` candles, with each pushed one in its place. */
export function followCandles(
  queryClient: QueryClient,
  queryKey: QueryKey,
  interval: CandleInterval,
  most: number,
) {
  return followHistory<Candle, Candle>(queryClient, queryKey, (known, candle) => {
    if (hasCandle(known, candle)) return known;
    const last = known.at(-1)?.t ?? candle.t;
    return candle.t > last + spanOf(interval) ? undefined : mergeCandle(known, candle, most);
  });
}
