import type { ChartCandle, ChartPoint } from '@/ui/charts/chartData';

/** The same wandering history on every start: `count` points, `step` seconds apart, that end at `end`. */
export function sampleHistory(
  seed: number,
  from: number,
  to: number,
  count: number,
  step: number,
  end: number,
) {
  let random = seed;
  let drift = 0;
  const roughness = Math.abs(to - from) * 0.16;
  return Array.from({ length: count }, (_, index): ChartPoint => {
    random = (random * 16_807) % 2_147_483_647;
    drift = drift * 0.92 + (random / 2_147_483_647 - 0.5) * roughness;
    return {
      time: end - (count - 1 - index) * step,
      value: from + ((to - from) * index) / (count - 1) + drift,
    };
  });
}

export function sampleCandles(points: readonly ChartPoint[], perCandle: number): ChartCandle[] {
  return points.flatMap(({ time, value: open }, index) => {
    if (index % perCandle > 0) return [];
    const values = points.slice(index, index + perCandle + 1).map(({ value }) => value);
    const [high, low] = [Math.max(...values), Math.min(...values)];
    return { time, open, high, low, close: values.at(-1) ?? open, volume: high - low };
  });
}
