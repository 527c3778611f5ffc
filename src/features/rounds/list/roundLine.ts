import type { UpOrDownMarket } from '@/core/rounds/round';
import type { TimedPrice } from '../priceBuffer/priceBuffer';

/** A round's price drawn on a card: from its start at the left to its end at the right, around the price to beat. */
interface RoundLine {
  /** SVG text. */
  path: string;
  /** The height of the price to beat. */
  targetY: number;
  /** Where the price stands now. */
  end: { x: number; y: number };
}

/** More points than these would be a scribble on a card. */
const MOST_POINTS = 48;

/** Drops points that stand too close to each other; the first and the last stay. */
export function thinOut(
  points: readonly TimedPrice[],
  { candleStartTime = 0, candleEndTime = 0 }: Pick<UpOrDownMarket, 'candleStartTime' | 'candleEndTime'>,
): readonly TimedPrice[] {
  const step = ((candleEndTime - candleStartTime) * 1000) / MOST_POINTS;
  const kept: TimedPrice[] = [];
  for (const point of points) {
    const before = kept.at(-2);
    if (before && point.timestamp - before.timestamp < step) kept.pop();
    kept.push(point);
  }
  return kept;
}

/** As a share of the price to beat. A smaller move must not look like a leap. */
const LEAST_RANGE = 0.0003;

/** Nothing while there is no way to show. */
export function drawRoundLine(
  line: readonly TimedPrice[],
  { candleStartTime, candleEndTime }: UpOrDownMarket,
  target: number | undefined,
  { width, height }: { width: number; height: number },
): RoundLine | null {
  if (!candleStartTime || !candleEndTime || target === undefined) return null;
  const start = candleStartTime * 1000;
  const length = candleEndTime * 1000 - start;
  const prices = [target, ...line.map(({ price }) => price)];
  const [lowest, highest] = [Math.min(...prices), Math.max(...prices)];
  const range = Math.max(highest - lowest, target * LEAST_RANGE);
  const top = (highest + lowest + range) / 2;
  const toX = (timestamp: number) => Math.min(Math.max((timestamp - start) / length, 0), 1) * width;
  const toY = (price: number) => ((top - price) / range) * height;
  const places = line.map(({ timestamp, price }) => ({ x: toX(timestamp), y: toY(price) }));
  const end = places.at(-1);
  if (!end || places.length < 2 || length <= 0) return null;
  const path = places.map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${x.toFixed(1)} ${y.toFixed(1)}`);
  return { path: path.join(' '), targetY: toY(target), end };
}
