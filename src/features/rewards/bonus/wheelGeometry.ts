import { darkTheme } from '@/ui/theme/theme';
import type { SpinOutcome } from './spins';

/** The wheel's face: a square of 320 around its centre. Angles are degrees, clockwise from three o'clock. */
export const WHEEL_RADIUS = 160;
const HUB_RADIUS = 40;
const SEGMENT_DEGREES = 30;
const WIN_SEGMENTS = [1, 5, 9];
const LOSE_SEGMENTS = [0, 2, 3, 4, 6, 7, 8, 10, 11];
/** How far from a segment's middle the pointer may stop, so that it never stands on an edge. */
const MOST_OFFSET = 10.5;
const POINTER_ANGLE = 270;

/** Segment 0 begins at twelve o'clock. */
const middleOf = (segment: number) => SEGMENT_DEGREES * segment - 75;

export const normalizeAngle = (value: number): number => ((value % 360) + 360) % 360;

const pointAt = (angle: number, radius: number) => {
  const radians = (angle * Math.PI) / 180;
  return { x: WHEEL_RADIUS + radius * Math.cos(radians), y: WHEEL_RADIUS + radius * Math.sin(radians) };
};

/** A rotation that leaves some place on a segment of this outcome under the pointer. */
export function getOutcomeAngle(outcome: SpinOutcome): number {
  const segments = outcome === 'win' ? WIN_SEGMENTS : LOSE_SEGMENTS;
  const segment = segments[Math.floor(Math.random() * segments.length)] ?? 0;
  const offset = (Math.random() * 2 - 1) * MOST_OFFSET;
  return normalizeAngle(POINTER_ANGLE - (middleOf(segment) + offset));
}

/** The wheel is dark in both themes, and so are the colours that stand out from it. */
export const WHEEL_ACCENT = darkTheme.colors.brandLime;
export const WHEEL_GROUND = darkTheme.colors.background;
const LOSE_COLORS = ['#1F2937', '#111827', '#374151'];

export const wheelSegments = Array.from({ length: 360 / SEGMENT_DEGREES }, (_, segment) => {
  const middle = middleOf(segment);
  const [start, end] = [middle - SEGMENT_DEGREES / 2, middle + SEGMENT_DEGREES / 2];
  const corner = (angle: number, radius: number) => {
    const { x, y } = pointAt(angle, radius);
    return `${x.toFixed(3)} ${y.toFixed(3)}`;
  };
  const outer = `M${corner(start, WHEEL_RADIUS)}A${WHEEL_RADIUS} ${WHEEL_RADIUS} 0 0 1 ${corner(end, WHEEL_RADIUS)}`;
  const inner = `L${corner(end, HUB_RADIUS)}A${HUB_RADIUS} ${HUB_RADIUS} 0 0 0 ${corner(start, HUB_RADIUS)}Z`;
  return {
    segment,
    isWin: WIN_SEGMENTS.includes(segment),
    color: WIN_SEGMENTS.includes(segment) ? WHEEL_ACCENT : LOSE_COLORS[segment % LOSE_COLORS.length],
    path: outer + inner,
    label: { ...pointAt(middle, 0.78 * WHEEL_RADIUS), turn: middle + 90 },
  };
});

export const rimLights = Array.from({ length: 24 }, (_, light) => ({
  light,
  ...pointAt(light * 15, WHEEL_RADIUS - 8),
}));
