interface SparklinePadding {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

export interface SvgSparklineInput {
  series?: readonly (number | null | undefined)[] | null;
  width?: number;
  height?: number;
  /** A longer series is thinned out. */
  maxPoints?: number;
  padding?: SparklinePadding;
}

interface SvgSparklinePaths {
  linePath: string;
  /** The region under the line, down to the lowest value. */
  fillPath: string;
  lastPoint: { x: number; y: number } | null;
}

export const SPARKLINE = {
  width: 148,
  height: 76,
  maxPoints: 64,
  padding: { top: 4, right: 0, bottom: 4, left: 0 },
} as const;

/** The first, the last, and as many between them as the budget allows. */
function thinOut(values: readonly number[], budget: number): readonly number[] {
  if (values.length <= budget) return values;
  const step = (values.length - 1) / (budget - 1);
  return Array.from({ length: budget }, (_, place) => values[Math.round(place * step)] ?? 0);
}

/** A series as vector paths. A still one is a flat line at the bottom; an empty one draws nothing. */
export function buildSvgSparklinePaths({
  series,
  width = SPARKLINE.width,
  height = SPARKLINE.height,
  maxPoints = SPARKLINE.maxPoints,
  padding = SPARKLINE.padding,
}: SvgSparklineInput): SvgSparklinePaths {
  const finite = (series ?? []).filter((value): value is number => Number.isFinite(value));
  const values = thinOut(finite.length === 1 ? [...finite, ...finite] : finite, Math.max(2, maxPoints));
  if (values.length < 2) return { linePath: '', fillPath: '', lastPoint: null };

  const smallest = Math.min(...values);
  const range = Math.max(...values) - smallest || 1;
  const innerWidth = Math.max(1, width - padding.left - padding.right);
  const innerHeight = Math.max(1, height - padding.top - padding.bottom);
  const baseline = padding.top + innerHeight;
  const points = values.map((value, place) => ({
    x: padding.left + (place / (values.length - 1)) * innerWidth,
    y: baseline - ((value - smallest) / range) * innerHeight,
  }));

  const at = (x: number, y: number) => `${x.toFixed(2)} ${y.toFixed(2)}`;
  const linePath = points.map(({ x, y }, place) => `${place === 0 ? 'M' : 'L'} ${at(x, y)}`).join(' ');
  const lastX = padding.left + innerWidth;
  return {
    linePath,
    fillPath: `${linePath} L ${at(lastX, baseline)} L ${at(padding.left, baseline)} Z`,
    lastPoint: points.at(-1) ?? null,
  };
}
