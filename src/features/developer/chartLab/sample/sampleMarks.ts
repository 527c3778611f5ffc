import type { ChartMarker, ChartPoint, ChartSegment, ChartTrade, ReferenceLine } from '@/ui/charts/chartData';
import { LIVECHART_LAB_BASE_TIME, roundSample } from './samplePoints';

/** Where a mark sits. A history that ends before it lends its first time and its last value. */
function spotAt(points: readonly ChartPoint[], index: number): ChartPoint {
  return {
    time: (points[index] ?? points[0])?.time ?? LIVECHART_LAB_BASE_TIME,
    value: (points[index] ?? points.at(-1))?.value ?? 0,
  };
}

const BUY = { icon: '+', color: '#16A34A', side: 'below' } as const;
const SELL = { icon: '-', color: '#DC2626', side: 'above' } as const;

/** The first three sit close together, so that they can cluster. */
const MARKERS = [
  { id: 'buy-1', index: 28, ...BUY },
  { id: 'buy-2', index: 29, ...BUY },
  { id: 'buy-3', index: 30, ...BUY },
  { id: 'sell-1', index: 72, ...SELL },
  { id: 'boost-1', index: 113, icon: 'XP', color: '#8B5CF6', side: 'above' },
  { id: 'sell-2', index: 114, ...SELL },
  { id: 'buy-4', index: 142, ...BUY },
  { id: 'winner-1', index: 158, icon: '*', color: '#FACC15', side: 'above' },
] as const;

export function buildLiveChartLabMarkers(points: readonly ChartPoint[]): ChartMarker[] {
  return MARKERS.map(({ index, ...marker }) => ({
    ...marker,
    ...spotAt(points, index),
    kind: 'trade',
    pill: true,
    size: 16,
    data: { index },
  }));
}

export function buildLiveChartLabTrades(points: readonly ChartPoint[]): ChartTrade[] {
  return [24, 51, 79, 108, 139, 162].map((index, number) => {
    const { time, value } = spotAt(points, index);
    return {
      side: number % 2 === 0 ? 'buy' : 'sell',
      price: value,
      size: roundSample(0.45 + number * 0.22),
      time,
      symbol: 'NVR',
    };
  });
}

/** Every kind of line: two levels, a band of values and a band of time. */
export function buildLiveChartLabReferenceLines(points: readonly ChartPoint[]): ReferenceLine[] {
  const last = points.at(-1)?.value ?? 0;
  return [
    {
      value: roundSample(spotAt(points, 58).value),
      label: 'Avg entry',
      color: '#36D399',
      showValue: true,
      fullWidth: true,
      badge: { icon: '+', position: 'left' },
    },
    {
      value: roundSample(last + 5.5),
      label: 'Target',
      color: '#60A5FA',
      intervals: [6, 4],
      showValue: true,
      badge: { icon: '^', position: 'right' },
    },
    {
      valueFrom: roundSample(last - 7.2),
      valueTo: roundSample(last - 3.9),
      label: 'Risk band',
      color: '#F97316',
      fillOpacity: 0.14,
      strokeWidth: 1,
      intervals: [4, 4],
    },
    { from: points[82]?.time, to: points[96]?.time, label: 'News', color: '#8B5CF6', fillOpacity: 0.1 },
  ];
}

const MUTED = 'rgba(148,163,184,0.34)';

/** Before, during and after the trading day. */
export function buildLiveChartLabSegments(points: readonly ChartPoint[]): ChartSegment[] {
  const opening = points[54]?.time;
  const closing = points[126]?.time;
  return [
    { to: opening, mutedColor: MUTED },
    { from: opening, to: closing, divider: true, label: 'Regular', recolorLine: false },
    { from: closing, divider: true, label: 'After', mutedColor: MUTED },
  ];
}
