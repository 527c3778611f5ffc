import { usePanGesture, usePinchGesture } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { lettingPageScroll } from '@/ui/gestures/pageScroll';
import type { Live } from '../chartData';
import type { CommonChartProps } from '../chartProps';
import { clampWorklet, type Plot } from '../engine/plot';
import { earliestSeriesTime } from '../engine/sampling';
import type { SeriesEngine } from '../engine/useSeriesEngine';
import { useListener } from './useListener';

const CLOSEST_ZOOM = 0.1;
const FARTHEST_ZOOM = 4;

/** Where the view ends after a move by `seconds`: never before the history fills it, and null back at the live edge. */
export function scrollView(end: number, seconds: number, span: number, earliest: number, liveEdge: number) {
  'worklet';
  const firstEnd = Math.min(liveEdge, earliest + span);
  const next = Math.max(firstEnd, end + seconds);
  return { viewEnd: next >= liveEdge ? null : next, isAtStart: seconds < 0 && next === firstEnd };
}

/** The drag that moves a chart through time, and the pinch that zooms it. */
export function useTimeTravel(engine: SeriesEngine, plot: Live<Plot>, chart: CommonChartProps) {
  const { series, liveEdge, viewEnd, zoom } = engine;
  const { testID = 'chart' } = chart;
  const hasReachedStart = useSharedValue(false);
  const tellStart = useListener(chart.onGestureStart);
  const tellEnd = useListener(chart.onGestureEnd);
  const tellRange = useListener(chart.onVisibleRangeChange);
  const tellReachedStart = useListener(chart.onReachStart);

  const onActivate = () => {
    'worklet';
    hasReachedStart.set(false);
    scheduleOnRN(tellStart);
  };
  const onDeactivate = () => {
    'worklet';
    const { start, end } = plot.get();
    const to = viewEnd.get() ?? liveEdge.get();
    scheduleOnRN(tellRange, { from: to - (end - start), to });
    scheduleOnRN(tellEnd);
  };
  const scroll = usePanGesture(
    lettingPageScroll({
      enabled: chart.timeScroll === true,
      testID: `${testID}.scroll`,
      maxPointers: 1,
      activeOffsetX: [-8, 8],
      failOffsetY: [-12, 12],
      onActivate,
      onDeactivate,
      onUpdate: ({ changeX }) => {
        'worklet';
        const { start, end, left, right } = plot.get();
        const span = end - start;
        const edge = liveEdge.get();
        const seconds = (-changeX / (right - left)) * span;
        const moved = scrollView(
          viewEnd.get() ?? edge,
          seconds,
          span,
          earliestSeriesTime(series.get(), edge),
          edge,
        );
        viewEnd.set(moved.viewEnd);
        if (!moved.isAtStart || hasReachedStart.get()) return;
        hasReachedStart.set(true);
        scheduleOnRN(tellReachedStart);
      },
    }),
  );
  const pinch = usePinchGesture(
    lettingPageScroll({
      enabled: chart.zoom === true,
      testID: `${testID}.zoom`,
      onActivate,
      onDeactivate,
      onUpdate: ({ scaleChange }) => {
        'worklet';
        if (scaleChange > 0) zoom.set(clampWorklet(zoom.get() / scaleChange, CLOSEST_ZOOM, FARTHEST_ZOOM));
      },
    }),
  );
  return { scroll, pinch };
}
