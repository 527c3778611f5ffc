import { relativeChange, type TimedPrice } from '@/features/rounds/priceBuffer/priceBuffer';

export const NO_SAMPLE: TimedPrice = { price: 0, timestamp: 0 };

const LEAST_INTERVAL_MS = 750;
/** A jump of this part of the price does not wait. */
const JUMP = 0.0002;

/** Prices can change many times a second: the line takes what an eye would miss otherwise. */
export function isWorthASample({ price, timestamp }: TimedPrice, last: TimedPrice): boolean {
  if (price === last.price) return false;
  return timestamp - last.timestamp >= LEAST_INTERVAL_MS || relativeChange(price, last.price) >= JUMP;
}
