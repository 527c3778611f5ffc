/** The latest prices of a coin in a ring of fixed size. All functions here are worklets: charts use the ring on the UI thread. */
export interface PriceBuffer {
  /** Written in place, so every change comes as a new record that holds the same two lists. */
  prices: number[];
  /** Milliseconds. */
  timestamps: number[];
  /** The slot of the newest entry. */
  head: number;
  count: number;
  version: number;
  /** What the round is measured against; 0 for none. */
  openPrice: number;
  /** Milliseconds, other than on a round; 0 for none. */
  candleStartTime: number;
}

export interface TimedPrice {
  price: number;
  /** Milliseconds. */
  timestamp: number;
}

/** A power of two: slots are found by masking. */
export const CAPACITY = 1024;
/** A price enters the ring once it is this much later than the last, or this much different. */
export const SAMPLE_INTERVAL_MS = 750;
export const SAMPLE_CHANGE = 0.0002;

export function createEmptyBufferWorklet(): PriceBuffer {
  'worklet';
  return {
    prices: new Array<number>(CAPACITY).fill(0),
    timestamps: new Array<number>(CAPACITY).fill(0),
    head: 0,
    count: 0,
    version: 0,
    openPrice: 0,
    candleStartTime: 0,
  };
}

/** How far a price is from the one before, as a part of that. */
export function relativeChange(price: number, before: number): number {
  'worklet';
  return before > 0 ? Math.abs(price - before) / before : 1;
}

export function shouldSamplePrice(buffer: PriceBuffer, price: number, timestamp: number): boolean {
  'worklet';
  if (buffer.count === 0) return true;
  const newest = buffer.prices[buffer.head] ?? 0;
  if (timestamp - (buffer.timestamps[buffer.head] ?? 0) >= SAMPLE_INTERVAL_MS) return true;
  return newest > 0 && relativeChange(price, newest) >= SAMPLE_CHANGE;
}

export function pushToBuffer(buffer: PriceBuffer, price: number, timestamp: number): PriceBuffer {
  'worklet';
  const head = (buffer.head + 1) & (CAPACITY - 1);
  buffer.prices[head] = price;
  buffer.timestamps[head] = timestamp;
  return { ...buffer, head, count: Math.min(buffer.count + 1, CAPACITY), version: buffer.version + 1 };
}

export function updateOpenPrice(
  buffer: PriceBuffer,
  openPrice: number,
  candleStartTime: number,
): PriceBuffer {
  'worklet';
  return { ...buffer, openPrice, candleStartTime, version: buffer.version + 1 };
}

/** The prices of the last `windowMs` before `now`, oldest first. */
export function getBufferPointsInWindow(buffer: PriceBuffer, windowMs: number, now: number): TimedPrice[] {
  'worklet';
  const points: TimedPrice[] = [];
  for (let age = buffer.count - 1; age >= 0; age -= 1) {
    const slot = (buffer.head - age) & (CAPACITY - 1);
    const timestamp = buffer.timestamps[slot] ?? 0;
    if (timestamp >= now - windowMs) points.push({ price: buffer.prices[slot] ?? 0, timestamp });
  }
  return points;
}

/** The lowest and the highest price of the window, and of the open price unless that is left out. */
export function getBufferPriceRange(
  buffer: PriceBuffer,
  windowMs: number,
  now: number,
  includeOpenPrice = true,
): { min: number; max: number } {
  'worklet';
  const { count, openPrice } = buffer;
  if (count === 0) return { min: openPrice, max: openPrice };
  const prices = getBufferPointsInWindow(buffer, windowMs, now).map(({ price }) => price);
  if (includeOpenPrice && openPrice > 0) prices.push(openPrice);
  if (prices.length === 0) prices.push(buffer.prices[buffer.head] ?? 0);
  return { min: Math.min(...prices), max: Math.max(...prices) };
}
