/** The price of an outcome at one moment. Of the times only differences count. */
export interface OddsPoint {
  t: number;
  p: number;
}

export interface PriceRange {
  min: number;
  max: number;
}

/** Where a price stands in a box of this height: the higher it is, the closer to the top. */
export const getOddsHeight = (price: number, height: number, { min, max }: PriceRange): number =>
  height - ((price - min) / Math.max(0.0001, max - min)) * height;

/** The line through the points, the oldest first, as the text of a vector path. None for a single point. */
export function buildOddsPath(
  points: readonly OddsPoint[],
  width: number,
  height: number,
  range: PriceRange,
): string | undefined {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last || points.length < 2 || width <= 0) return undefined;
  const span = Math.max(1, last.t - first.t);
  return points
    .map(({ t, p }, index) => {
      const x = ((t - first.t) / span) * width;
      return `${index === 0 ? 'M' : 'L'}${x.toFixed(1)},${getOddsHeight(p, height, range).toFixed(1)}`;
    })
    .join(' ');
}
