import type { adaptBackendHip4History } from '@/core/hyperliquid/catalog/adaptMarketData';
import type { Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import type { Hip4Interval } from '@/core/predictions/discovery/hip4Contract';
import type { ChartPoint, ChartSeries } from '@/ui/charts/chartData';
import { formatProbability } from '../eventTexts';

const DAY_MS = 86_400_000;

/** How far back the odds can be seen, with as many candles as a phone's width can show. */
export const ODDS_TIMEFRAMES = [
  { key: '1d', label: '1D', interval: '15m', lookbackMs: DAY_MS },
  { key: '1w', label: '1W', interval: '1h', lookbackMs: 7 * DAY_MS },
  { key: '1m', label: '1M', interval: '4h', lookbackMs: 30 * DAY_MS },
  { key: 'max', label: 'All', interval: '1d', lookbackMs: 365 * DAY_MS },
] as const satisfies readonly { key: string; label: string; interval: Hip4Interval; lookbackMs: number }[];

export type OddsTimeframe = (typeof ODDS_TIMEFRAMES)[number]['key'];

type Candle = ReturnType<typeof adaptBackendHip4History>[number];

/** Each candle's last chance, at the time when it closed. Times are seconds. */
export const toOddsPoints = (candles: readonly Candle[], now: number): ChartPoint[] =>
  candles
    .map(({ T: closeTime, c }) => ({ time: Math.min(closeTime / 1000, now), value: Number(c) }))
    .filter(({ time, value }) => Number.isFinite(time) && value >= 0 && value <= 1);

const FLAT_LINE_SECONDS = 1800;

interface OddsLine {
  market: Pick<Hip4OutcomeMarket, 'outcomeId' | 'yesPrice'>;
  label: string;
  color?: string;
  points: readonly ChartPoint[];
  /** From the exchange; NaN or 0 when there is none. */
  livePrice: number;
}

/** One line for each outcome. `now` is in seconds. */
export function buildOddsSeries(lines: readonly OddsLine[], now: number): ChartSeries[] {
  return lines.map(({ market, label, color, points, livePrice }, index) => {
    const value = livePrice > 0 ? livePrice : (points.at(-1)?.value ?? market.yesPrice);
    const flat = [now - FLAT_LINE_SECONDS, now].map((time) => ({ time, value }));
    return {
      id: `outcome-${market.outcomeId}-yes`,
      label,
      data: points.length > 1 ? points : flat,
      value,
      color,
      valueLabel: formatProbability(value),
      strokeWidth: index === 0 ? 2.6 : 2,
      glow: false,
      curve: 'monotone',
    };
  });
}

/** The other side of a yes/no market. It mirrors the first. */
export function mirrorSeries(
  series: ChartSeries,
  outcomeId: number,
  label: string,
  color: string,
): ChartSeries {
  const value = 1 - series.value;
  return {
    ...series,
    id: `outcome-${outcomeId}-no`,
    label,
    color,
    data: series.data.map((point) => ({ ...point, value: 1 - point.value })),
    value,
    valueLabel: formatProbability(value),
    strokeWidth: 2,
  };
}
