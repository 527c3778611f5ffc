import type { ChartPoint, ChartSeries } from '../chartData';
import { interpolateAtTime, valuesBetween } from './sampling';
import { extentOf, fitRange, type RangeRules } from './valueRange';

/** What a chart shows on one frame. */
export interface EngineFrame {
  series: readonly ChartSeries[];
  values: readonly number[];
  opacities: readonly number[];
  /** The time at the right edge. */
  timestamp: number;
  window: number;
  min: number;
  max: number;
  /** From 0, while it loads or is empty, to 1, when its lines show. */
  morphT: number;
}

/** What it moves towards. */
export interface EngineGoal {
  series: readonly ChartSeries[];
  /** Further histories and levels that the value range takes in. */
  bounds: readonly (readonly ChartPoint[])[];
  levels: readonly number[];
  liveEdge: number;
  viewEnd: number | null;
  window: number;
  rules: RangeRules;
  isLoading: boolean;
}

/** In this time a glide covers about two thirds of what is left. */
const GLIDE_SECONDS = 0.09;
/** Closer than this share of the plot, a glide has arrived. */
const ARRIVED = 0.0005;

/** The share of the remaining way that a frame of this length covers, whatever the frame rate. */
export function glideShare(seconds: number): number {
  'worklet';
  return 1 - Math.exp(-seconds / GLIDE_SECONDS);
}

function approach(from: number | undefined, to: number, share: number, scale: number): number {
  'worklet';
  if (from === undefined || !Number.isFinite(from) || share >= 1) return to;
  return Math.abs(to - from) <= scale * ARRIVED ? to : from + (to - from) * share;
}

/** The old list when nothing in it has changed, so that what is derived from it rests. */
function unlessSame(next: readonly number[], old: readonly number[]): readonly number[] {
  'worklet';
  return next.length === old.length && next.every((value, index) => value === old[index]) ? old : next;
}

export function hasLine(series: readonly ChartSeries[]): boolean {
  'worklet';
  return series.some(({ data }) => data.length > 1);
}

/** Where a series' line ends: at its current value, or at that of the moment the view was scrolled back to. */
function edgeValue({ data, value }: ChartSeries, viewEnd: number | null): number {
  'worklet';
  if (viewEnd !== null) return interpolateAtTime(data, viewEnd) ?? data[0]?.value ?? value;
  return Number.isFinite(value) ? value : (data[data.length - 1]?.value ?? 0);
}

/** One frame further, by `share` of the remaining way. A share of 1 arrives. */
export function stepEngine(frame: EngineFrame, goal: EngineGoal, share: number): EngineFrame {
  'worklet';
  const { series, viewEnd } = goal;
  const isShown = !goal.isLoading && hasLine(series);
  // What nobody sees yet takes its place at once; only its fade is gradual.
  const move = frame.morphT === 0 ? 1 : share;

  const end = viewEnd ?? goal.liveEdge;
  const followsFinger = viewEnd !== null;
  const isFar = Math.abs(end - frame.timestamp) > goal.window;
  const timestamp = approach(frame.timestamp, end, followsFinger || isFar ? 1 : move, goal.window);
  const logWindow = approach(Math.log(frame.window), Math.log(goal.window), move, 1);
  const window = logWindow === Math.log(goal.window) ? goal.window : Math.exp(logWindow);

  const span = frame.max - frame.min;
  const values: number[] = [];
  const opacities: number[] = [];
  const inView = goal.bounds.map((points) => valuesBetween(points, end - goal.window, end));
  for (const one of series) {
    const before = frame.series.findIndex(({ id }) => id === one.id);
    const value = edgeValue(one, viewEnd);
    const isVisible = one.visible !== false && one.data.length > 0;
    values.push(approach(frame.values[before], value, followsFinger ? 1 : move, span));
    opacities.push(approach(frame.opacities[before] ?? 0, isVisible ? 1 : 0, move, 20));
    if (isVisible) inView.push([value], valuesBetween(one.data, end - goal.window, end));
  }

  // With every series hidden the axis stays where it is.
  const extent = inView.length > 0 ? extentOf([...inView, goal.levels]) : null;
  const range = extent ? fitRange(extent, goal.rules) : frame;
  return {
    series,
    values: unlessSame(values, frame.values),
    opacities: unlessSame(opacities, frame.opacities),
    timestamp,
    window,
    min: approach(frame.min, range.min, move, range.max - range.min),
    max: approach(frame.max, range.max, move, range.max - range.min),
    morphT: approach(frame.morphT, isShown ? 1 : 0, share, 20),
  };
}

export function isSameFrame(one: EngineFrame, other: EngineFrame): boolean {
  'worklet';
  return (Object.keys(one) as (keyof EngineFrame)[]).every((key) => one[key] === other[key]);
}
