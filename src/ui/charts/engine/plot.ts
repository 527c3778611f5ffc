import type { ChartPadding } from '../chartData';

/** Where the lines are drawn on the canvas, and which times and values that box shows. */
export interface Plot {
  canvasWidth: number;
  canvasHeight: number;
  left: number;
  right: number;
  top: number;
  bottom: number;
  /** The times at the left and the right edge. */
  start: number;
  end: number;
  /** The values at the bottom and the top edge. */
  min: number;
  max: number;
}

/** Where something waits that has no place on the canvas. */
export const OFF_CANVAS = -400;

export function clampWorklet(value: number, lowest: number, highest: number): number {
  'worklet';
  return Math.max(lowest, Math.min(highest, value));
}

export function createPlot(
  canvasWidth: number,
  canvasHeight: number,
  padding: ChartPadding,
  shown: Pick<Plot, 'start' | 'end' | 'min' | 'max'>,
): Plot {
  'worklet';
  return {
    canvasWidth,
    canvasHeight,
    left: padding.left,
    right: canvasWidth - padding.right,
    top: padding.top,
    bottom: canvasHeight - padding.bottom,
    ...shown,
  };
}

export function hasRoom(plot: Plot): boolean {
  'worklet';
  return plot.canvasWidth > 0 && plot.canvasHeight > 0 && plot.right > plot.left && plot.bottom > plot.top;
}

export function valueToY({ top, bottom, min, max }: Plot, value: number): number {
  'worklet';
  return top + (max === min ? 0.5 : (max - value) / (max - min)) * (bottom - top);
}

export function yToValue({ top, bottom, min, max }: Plot, y: number): number {
  'worklet';
  return bottom === top ? max : max - ((y - top) / (bottom - top)) * (max - min);
}

export function timeToX({ left, right, start, end }: Plot, time: number): number {
  'worklet';
  return end === start ? right : left + ((time - start) / (end - start)) * (right - left);
}

export function xToTime({ left, right, start, end }: Plot, x: number): number {
  'worklet';
  return right === left ? end : start + ((x - left) / (right - left)) * (end - start);
}

/** Like `valueToY`, but negative for a value that the plot does not show. */
export function shownY(plot: Plot, value: number): number {
  'worklet';
  return hasRoom(plot) && value >= plot.min && value <= plot.max ? valueToY(plot, value) : OFF_CANVAS;
}

/** Like `timeToX`, but negative for a time that the plot does not show. */
export function shownX(plot: Plot, time: number): number {
  'worklet';
  return hasRoom(plot) && time >= plot.start && time <= plot.end ? timeToX(plot, time) : OFF_CANVAS;
}
