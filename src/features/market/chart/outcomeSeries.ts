import { clamp } from '@/core/markets/numbers';
import type { PricePoint } from '@/core/markets/priceHistory';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { ChartPoint, ChartSeries } from '@/ui/charts/chartData';
import type { AppTheme } from '@/ui/theme/theme';

export interface ChartOutcome {
  /** Unique within the chart. */
  id: string;
  label: string;
  probability: number;
  color?: string;
  tokenId?: string;
}

/** The colours of outcomes by their place, so that one has the same colour wherever it is drawn. */
export function getOutcomeChartPalette(colors: AppTheme['colors']): string[] {
  const { predictionYes, blue, orange, tertiaryText, predictionNo, violet, down, tint } = colors;
  return [predictionYes, blue, orange, tertiaryText, predictionNo, violet, down, tint];
}

export function resolveOutcomeChartColor(
  outcome: { color?: string },
  index: number,
  palette: readonly string[],
): string | undefined {
  return outcome.color || palette[index % palette.length];
}

const FLAT_LINE_SECONDS = 1800;

const asChance = (value: number) => (Number.isFinite(value) ? clamp(value, 0, 1) : 0);

const chartPoints = new WeakMap<readonly PricePoint[], readonly ChartPoint[]>();

/** A history in time order. It is worked out once, however often the price changes. */
function toChartPoints(history: readonly PricePoint[]): readonly ChartPoint[] {
  const known = chartPoints.get(history);
  if (known) return known;
  const points = history
    .filter(({ t, p }) => Number.isFinite(t) && Number.isFinite(p))
    .map(({ t, p }) => ({ time: t, value: p }))
    .sort((one, other) => one.time - other.time);
  chartPoints.set(history, points);
  return points;
}

/** One outcome's line. Times are seconds; a live price carries the line on to `now`. */
export function buildOutcomeSeries({
  outcome,
  history,
  livePrice,
  color,
  focusedId,
  now,
}: {
  outcome: ChartOutcome;
  history: readonly PricePoint[];
  livePrice?: number;
  color?: string;
  focusedId?: string;
  now: number;
}): ChartSeries {
  const chance = asChance(livePrice ?? outcome.probability);
  const points = toChartPoints(history);
  const current = { time: now, value: chance };
  const data =
    points.length < 2
      ? [{ time: now - FLAT_LINE_SECONDS, value: chance }, current]
      : livePrice === undefined
        ? points
        : [...points.filter(({ time }) => time < now), current];
  const value = asChance(data.at(-1)?.value ?? 0);
  const isFocused = focusedId === outcome.id;
  return {
    id: outcome.id,
    label: sayOutcome(outcome.label),
    data,
    value,
    color,
    valueLabel: `${Math.round(value * 100)}%`,
    strokeWidth: isFocused ? 3 : 2,
    glow: false,
    curve: 'linear',
    visible: focusedId === undefined || isFocused,
  };
}

/** The likeliest outcomes, in the order given. The focused one is always among them. */
export function pickChartedOutcomes(
  outcomes: readonly ChartOutcome[],
  most: number,
  focusedId?: string,
): ChartOutcome[] {
  const rank = ({ id, probability }: ChartOutcome) => (id === focusedId ? 2 : asChance(probability));
  const picked = new Set(
    [...outcomes].sort((one, other) => rank(other) - rank(one)).slice(0, Math.max(most, 1)),
  );
  return outcomes.filter((outcome) => picked.has(outcome));
}

/** "2026-07-04 16:07", in the device's time zone. */
export function formatChartTime(seconds: number): string {
  'worklet';
  if (!Number.isFinite(seconds)) return '--';
  const date = new Date(seconds * 1000);
  const pad = (value: number, digits: number) => String(value).padStart(digits, '0');
  const day = `${pad(date.getFullYear(), 4)}-${pad(date.getMonth() + 1, 2)}-${pad(date.getDate(), 2)}`;
  return `${day} ${pad(date.getHours(), 2)}:${pad(date.getMinutes(), 2)}`;
}
