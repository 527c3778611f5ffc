export interface RangeRules {
  nonNegative?: boolean;
  maxValue?: number;
  minSpan?: number;
  exaggerate?: boolean;
}

interface ValueRange {
  min: number;
  max: number;
}

/** The lowest and the highest of the finite values, or null without any. */
export function extentOf(lists: readonly (readonly number[])[]): ValueRange | null {
  'worklet';
  let min = Number.POSITIVE_INFINITY;
  let max = Number.NEGATIVE_INFINITY;
  for (const values of lists) {
    for (const value of values) {
      if (!Number.isFinite(value)) continue;
      if (value < min) min = value;
      if (value > max) max = value;
    }
  }
  return min <= max ? { min, max } : null;
}

/** The range that shows these values with some air around them. At a bound it shifts, and keeps its span. */
export function fitRange({ min, max }: ValueRange, rules: RangeRules): ValueRange {
  'worklet';
  const air = rules.exaggerate ? 1.02 : 1.2;
  const middle = (min + max) / 2;
  const aroundFlatLine = Math.abs(middle) * 0.02 || 1;
  const span = Math.max((max - min) * air, rules.minSpan ?? 0) || aroundFlatLine;
  const floor = rules.nonNegative ? 0 : Number.NEGATIVE_INFINITY;
  const ceiling = rules.maxValue ?? Number.POSITIVE_INFINITY;
  const bottom = Math.max(floor, Math.min(middle + span / 2, ceiling) - span);
  return { min: bottom, max: Math.min(ceiling, bottom + span) };
}
