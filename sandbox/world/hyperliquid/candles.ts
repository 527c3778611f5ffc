/*
 * Builds price candles by sampling a market's price function, so nothing is stored. The interval's
 * name gives the span, the request is cut to the time that has prices, and each step becomes one
 * candle whose high and low come from five samples.
 */
import type { Sandbox } from '../../sandbox.ts';
import { DAY, HOUR, MINUTE } from '../markets/catalogue/worldModel.ts';
import { opensAt } from '../markets/world.ts';
import { chanceAt, hashText } from '../noise.ts';
import { max, min, text } from './amounts.ts';
import { priceAt } from './books.ts';
import type { Market } from './markets.ts';

export const INTERVALS = {
  '1m': MINUTE,
  '3m': 3 * MINUTE,
  '5m': 5 * MINUTE,
  '15m': 15 * MINUTE,
  '30m': 30 * MINUTE,
  '1h': HOUR,
  '2h': 2 * HOUR,
  '4h': 4 * HOUR,
  '8h': 8 * HOUR,
  '12h': 12 * HOUR,
  '1d': DAY,
  '3d': 3 * DAY,
  '1w': 7 * DAY,
  '1M': 30 * DAY,
} as const;

export type Interval = keyof typeof INTERVALS;

/**
 * Own keys only, so an inherited name such as "toString" is turned away.
 */
export const isInterval = (value: unknown): value is Interval =>
  typeof value === 'string' && Object.hasOwn(INTERVALS, value);

export interface Candle {
  openTime: number;
  closeTime: number;
  open: string;
  close: string;
  high: string;
  low: string;
  volume: string;
  tradeCount: number;
}

/** Oldest first; a span of more than 2000 candles shows its end. */
export function candlesOf(
  sandbox: Sandbox,
  market: Market,
  { interval, from, to }: { interval: Interval; from: number; to: number },
): Candle[] {
  const span = INTERVALS[interval];
  const question = market.kind === 'outcome' ? market.place.market : undefined;
  const end = Math.min(to, sandbox.now(), question?.event.endsAt ?? to);
  const start = Math.max(from, question ? opensAt(question.event) : 0, end - 2000 * span);
  // Both sides of an outcome share the slug, and so the same volumes.
  const seed = hashText(question?.slug ?? market.coin);
  const candles: Candle[] = [];
  // Openings fall on multiples of the span: with 1h, a start at 10:20 opens at 10:00, before
  // `from`.
  for (let openTime = start - (start % span); openTime < end; openTime += span) {
    // Held at the end, so a candle still running closes at the latest price, though its closeTime
    // is that of the full span.
    const after = (part: number) => priceAt(market, Math.min(openTime + span * part, end));
    const [open, close] = [after(0), after(1)];
    const prices = [open, after(0.25), after(0.5), after(0.75), close];
    const volume = 100 + 900 * chanceAt(seed, openTime / span);
    candles.push({
      openTime,
      closeTime: openTime + span - 1,
      open: text(open),
      close: text(close),
      high: text(prices.reduce(max)),
      low: text(prices.reduce(min)),
      volume: volume.toFixed(0),
      tradeCount: Math.round(volume / 60),
    });
  }
  return candles;
}
