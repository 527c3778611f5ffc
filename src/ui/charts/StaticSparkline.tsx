import type { CommonChartProps } from './chartProps';
import { Liveline } from './Liveline';
import { type SparklineData, toSparkline } from './sparkline';

interface StaticSparklineProps
  extends SparklineData,
    Pick<CommonChartProps, 'style' | 'accessibilityLabel' | 'testID'> {
  color?: string;
  /** Of the area under the line, at its top. */
  fillOpacity?: number;
  strokeWidth?: number;
  showDot?: boolean;
}

const LAST_DOT = { radius: 3, ring: true };

/** A small, still line of a value's history, for cards and tiles. */
export function StaticSparkline({
  series,
  points,
  timeWindow,
  nowOverride,
  fillOpacity = 0.18,
  strokeWidth = 2,
  showDot = false,
  ...rest
}: StaticSparklineProps) {
  const sparkline = toSparkline({ series, points, timeWindow, nowOverride });
  if (!sparkline) return null;
  return (
    <Liveline
      {...rest}
      {...sparkline}
      static
      exaggerate
      windowBuffer={0}
      grid={false}
      yAxis={false}
      xAxis={false}
      pulse={false}
      scrub={false}
      badge={false}
      valueLine={false}
      nonNegative={false}
      fill={{ topOpacity: fillOpacity, bottomOpacity: 0 }}
      dot={showDot && LAST_DOT}
      line={{ width: strokeWidth, curve: 'monotone' }}
    />
  );
}
