const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;

const LOOKBACK_MS = {
  '1m': 10 * HOUR_MS,
  '3m': 30 * HOUR_MS,
  '5m': 50 * HOUR_MS,
  '15m': 5 * DAY_MS,
  '30m': 7 * DAY_MS,
  '1h': 10 * DAY_MS,
  '2h': 14 * DAY_MS,
  '4h': 30 * DAY_MS,
  '8h': 30 * DAY_MS,
  '12h': 90 * DAY_MS,
  '1d': 90 * DAY_MS,
  '3d': 180 * DAY_MS,
  '1w': 180 * DAY_MS,
  '1M': 365 * DAY_MS,
};

/** "1m" is a minute, "1M" a month. */
export type CandleInterval = keyof typeof LOOKBACK_MS;

/** How much history a chart asks for: 600 candles at the shortest intervals, fewer above. */
export function getScaledCandleLookbackMs(interval: string): number {
  return Object.hasOwn(LOOKBACK_MS, interval) ? LOOKBACK_MS[interval as CandleInterval] : 7 * DAY_MS;
}
