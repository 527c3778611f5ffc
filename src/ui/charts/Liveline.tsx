import { useEffect, useRef } from 'react';
import { useSharedValue } from 'react-native-reanimated';
import type { ChartPoint } from './chartData';
import type { CommonChartProps, LiveChartProps } from './chartProps';
import { changePoints, findPointsChange } from './engine/pointsChange';
import { LiveChart } from './LiveChart';

interface LivelineProps
  extends Omit<CommonChartProps, 'timeWindow' | 'accentColor'>,
    Pick<LiveChartProps, 'badge' | 'segments'> {
  data: readonly ChartPoint[];
  value: number;
  /** The seconds that are shown. */
  window?: number;
  color?: string;
  grid?: boolean;
  fill?: LiveChartProps['gradient'];
}

const NO_GRID = { opacity: 0 };

/** One price line from a plain list and a plain number. Its reference levels stay in view. */
export function Liveline({
  data,
  value,
  window,
  color,
  grid = true,
  gridStyle,
  fill,
  ...rest
}: LivelineProps) {
  const liveData = useSharedValue(data);
  const liveValue = useSharedValue(value);
  const sent = useRef(data);
  useEffect(() => {
    const change = findPointsChange(sent.current, data);
    sent.current = data;
    liveData.modify((points) => {
      'worklet';
      return changePoints(points, change);
    }, false);
  }, [liveData, data]);
  useEffect(() => liveValue.set(value), [liveValue, value]);
  return (
    <LiveChart
      fitReferenceLines
      {...rest}
      data={liveData}
      value={liveValue}
      timeWindow={window}
      accentColor={color}
      gridStyle={grid ? gridStyle : NO_GRID}
      gradient={fill}
    />
  );
}
