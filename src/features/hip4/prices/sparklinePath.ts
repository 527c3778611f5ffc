import type { MarketSparklinePoint } from './priceMarket';

/** The line as SVG text, with higher prices higher up; null when there is no line to draw. */
export function buildMarketSparklinePath(
  points: readonly MarketSparklinePoint[],
  width: number,
  height: number,
): string | null {
  const drawn = points
    .filter(({ timestampMs, price }) => Number.isFinite(timestampMs) && Number.isFinite(price) && price > 0)
    .sort((one, other) => one.timestampMs - other.timestampMs);
  const start = drawn[0]?.timestampMs ?? 0;
  const span = (drawn.at(-1)?.timestampMs ?? 0) - start;
  if (span <= 0) return null;
  const prices = drawn.map(({ price }) => price);
  const lowest = Math.min(...prices);
  const range = Math.max(...prices) - lowest;
  return drawn
    .map(({ timestampMs, price }, index) => {
      const x = ((timestampMs - start) / span) * width;
      const y = range === 0 ? height / 2 : height - ((price - lowest) / range) * height;
      return `${index === 0 ? 'M' : 'L'} ${x.toFixed(1)} ${y.toFixed(1)}`;
    })
    .join(' ');
}
