import { useEffect } from 'react';
import {
  type SharedValue,
  useAnimatedReaction,
  useDerivedValue,
  useFrameCallback,
  useSharedValue,
} from 'react-native-reanimated';
import type { ChartPoint, ChartSeries, Live } from '../chartData';
import { getLeastStepSeconds } from '../surface/frameRate';
import type { Surface } from '../surface/surface';
import { type EngineFrame, type EngineGoal, glideShare, isSameFrame, stepEngine } from './stepEngine';
import type { RangeRules } from './valueRange';

/** A chart's moving state, all on the UI thread. Drawing parts only read it. */
export interface SeriesEngine {
  canvasWidth: Live<number>;
  canvasHeight: Live<number>;
  /** The time at the right edge. */
  timestamp: Live<number>;
  displayWindow: Live<number>;
  series: Live<readonly ChartSeries[]>;
  displaySeriesValues: Live<readonly number[]>;
  seriesOpacities: Live<readonly number[]>;
  displayMin: Live<number>;
  displayMax: Live<number>;
  morphT: Live<number>;
  liveEdge: Live<number>;
  /** Null while the view follows the live edge. Gestures write it, and `zoom`. */
  viewEnd: SharedValue<number | null>;
  /** The shown span as a multiple of `timeWindow`. */
  zoom: SharedValue<number>;
  /** Seconds of frames so far. It runs on where `nowOverride` stops the chart's own time. */
  frameClock: Live<number>;
}

interface EngineOptions {
  series: Live<readonly ChartSeries[]>;
  bounds?: Live<readonly (readonly ChartPoint[])[]>;
  levels: readonly number[];
  rules: RangeRules;
  timeWindow: number;
  nowOverride?: number;
  windowBuffer: number;
  isLoading: boolean;
  isStatic: boolean;
  glides: boolean;
  surface: Surface;
}

/** Time alone moves the lines only once it amounts to this much of a point. */
const LEAST_DRIFT = 0.2;
const FIRST_FRAME_SECONDS = 0.016;

/** Hands a frame's members out one by one, so that only those that changed wake their readers. */
function useMember<Key extends keyof EngineFrame>(
  frame: Live<EngineFrame>,
  key: Key,
): Live<EngineFrame[Key]> {
  return useDerivedValue(() => {
    'worklet';
    return frame.get()[key];
  });
}

export function useSeriesEngine(options: EngineOptions): SeriesEngine {
  const { series: source, bounds, levels, rules, timeWindow, nowOverride, windowBuffer, isLoading } = options;
  const { isStatic, glides } = options;
  const { width, height, isWatched } = options.surface;
  const canvasWidth = useSharedValue(width);
  const canvasHeight = useSharedValue(height);
  useEffect(() => {
    canvasWidth.set(width);
    canvasHeight.set(height);
  }, [canvasWidth, canvasHeight, width, height]);

  const viewEnd = useSharedValue<number | null>(null);
  const zoom = useSharedValue(1);
  const liveEdge = useSharedValue(0);
  const frameClock = useSharedValue(0);
  const isAtRest = useSharedValue(false);
  const frame = useSharedValue<EngineFrame>({
    series: [],
    values: [],
    opacities: [],
    timestamp: 0,
    window: timeWindow,
    min: 0,
    max: 1,
    morphT: 0,
  });
  const goal = useDerivedValue((): Omit<EngineGoal, 'liveEdge'> & { now: number | undefined } => {
    'worklet';
    return {
      series: source.get(),
      bounds: bounds ? bounds.get() : [],
      levels,
      rules,
      isLoading,
      now: nowOverride,
      viewEnd: viewEnd.get(),
      window: timeWindow * zoom.get(),
    };
  });

  const advance = (share: number) => {
    'worklet';
    const wanted = goal.get();
    const edge = (wanted.now ?? Date.now() / 1000) + wanted.window * windowBuffer;
    const drift = (Math.abs(edge - liveEdge.get()) / wanted.window) * canvasWidth.get();
    if (isAtRest.get() && drift < LEAST_DRIFT) return;
    if (wanted.now !== undefined || drift >= LEAST_DRIFT) liveEdge.set(edge);
    const next = stepEngine(frame.get(), { ...wanted, liveEdge: liveEdge.get() }, share);
    isAtRest.set(isSameFrame(next, frame.get()));
    if (!isAtRest.get()) frame.set(next);
  };
  useAnimatedReaction(
    () => {
      'worklet';
      return goal.get();
    },
    () => {
      'worklet';
      isAtRest.set(false);
      if (isStatic) advance(1);
    },
  );
  const leastStep = getLeastStepSeconds();
  const sinceStep = useSharedValue(0);
  const frames = useFrameCallback(({ timeSincePreviousFrame }) => {
    'worklet';
    const interval = timeSincePreviousFrame === null ? FIRST_FRAME_SECONDS : timeSincePreviousFrame / 1000;
    const seconds = sinceStep.get() + interval;
    // A frame of no length never steps: it would move nothing, and pass for the end of a glide.
    const isTooSoon = seconds <= leastStep;
    sinceStep.set(isTooSoon ? seconds : 0);
    if (isTooSoon) return;
    frameClock.set(frameClock.get() + seconds);
    advance(glides ? glideShare(seconds) : 1);
  }, false);
  const isRunning = isWatched && !isStatic;
  useEffect(() => frames.setActive(isRunning), [frames, isRunning]);

  return {
    canvasWidth,
    canvasHeight,
    timestamp: useMember(frame, 'timestamp'),
    displayWindow: useMember(frame, 'window'),
    series: useMember(frame, 'series'),
    displaySeriesValues: useMember(frame, 'values'),
    seriesOpacities: useMember(frame, 'opacities'),
    displayMin: useMember(frame, 'min'),
    displayMax: useMember(frame, 'max'),
    morphT: useMember(frame, 'morphT'),
    liveEdge,
    viewEnd,
    zoom,
    frameClock,
  };
}
