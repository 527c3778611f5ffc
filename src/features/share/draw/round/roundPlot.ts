import { isFiniteNumber } from '@/core/records';
import type { ShareCardRound, ShareCardUpOrDown } from '../../cards/shareCard';

type Side = ShareCardUpOrDown['direction'];

/** The price of a round against the price to beat, in units of its own: y grows downwards. */
export const ROUND_PLOT = {
  width: 368,
  height: 184,
  /** What is right of the line belongs to the badges with the prices. */
  pathWidth: 284,
  /** Each side of the price to beat has at least this height. */
  minHalf: 60,
  edge: 10,
} as const;

const { height: HEIGHT, pathWidth: PATH_WIDTH, minHalf: MIN_HALF, edge: EDGE } = ROUND_PLOT;

const BADGE_GAP = 4;
const PIN_MARGIN = 4;
/** From the edge of the plot to the pin, at its top or bottom, where the line leaves room. */
const PIN_INSET = 32;
const PIN_STEP = 2;
/** With this much room around it, a pin goes where it likes best. */
const PIN_CLEARANCE = 6;
/** The pin begins 12 units from the left; the line keeps 8 more from either end. */
const PIN_LEFT = 4;
const PIN_RIGHT = 20;
const LABEL_HEIGHT = 16;
export const LABEL_INSET = 10;
const LABEL_MARGIN = 2;

interface PlotPoint {
  x: number;
  y: number;
}

interface BadgeSizes {
  badgeHeight: number;
  pinHeight: number;
  pinWidth: number;
}

export interface RoundPlot {
  targetPrice: number;
  /** The price that settled the round, or the latest one. */
  closePrice?: number;
  /** The side that has won, or is ahead. */
  leader: Side;
  settled: boolean;
  targetY: number;
  path?: string;
  /** Where the line ends. */
  dot?: PlotPoint;
  /** These three are the upper edges. */
  targetBadgeY: number;
  closeBadgeY?: number;
  pinY: number;
  showPickLabel: boolean;
}

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** Nothing for a round without a price to beat. */
export function getUpOrDownRoundPlot(
  round: ShareCardRound,
  pick: Side,
  sizes: BadgeSizes,
): RoundPlot | undefined {
  const { targetPrice, outcome, finalPrice } = round;
  if (!isFiniteNumber(targetPrice)) return undefined;
  const points = getRoundPoints(round);
  const latest = points.at(-1);
  const settled = outcome !== undefined;
  const closePrice = settled && isFiniteNumber(finalPrice) ? finalPrice : latest?.p;
  const isBehind = closePrice !== undefined && closePrice < targetPrice;

  const prices = points.map(({ p }) => p);
  const { targetY, toY } = scalePrices(targetPrice, [...prices, closePrice ?? targetPrice]);
  const toX = scaleTimes(round);
  const line = points.map(({ t, p }) => ({ x: toX(t), y: toY(p) }));
  if (settled && closePrice !== undefined && latest) line.push({ x: PATH_WIDTH, y: toY(closePrice) });
  const dotX = latest && !settled ? toX(latest.t) : PATH_WIDTH;
  const dot = closePrice === undefined ? undefined : { x: dotX, y: toY(closePrice) };

  const pinY = placePin(line, pick, targetY, sizes);
  return {
    targetPrice,
    closePrice,
    leader: outcome ?? (isBehind ? 'Down' : 'Up'),
    settled,
    targetY,
    path: line.length > 1 ? drawLine(line) : undefined,
    dot,
    ...placeBadges(targetY, dot?.y, sizes.badgeHeight),
    pinY,
    showPickLabel: hasRoomForLabel(pick, targetY, pinY, sizes.pinHeight),
  };
}

function getRoundPoints({ points, startTimeMs, endTimeMs }: ShareCardRound) {
  return points
    .filter(({ t, p }) => isFiniteNumber(p) && p > 0 && t >= startTimeMs && t <= endTimeMs)
    .sort((one, other) => one.t - other.t);
}

const drawLine = (line: readonly PlotPoint[]) =>
  line.map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${x.toFixed(1)},${y.toFixed(1)}`).join(' ');

function scaleTimes({ startTimeMs, endTimeMs }: ShareCardRound) {
  const duration = Math.max(1, endTimeMs - startTimeMs);
  return (time: number) => clamp(((time - startTimeMs) / duration) * PATH_WIDTH, 0, PATH_WIDTH);
}

/** Both sides share one scale, however little room the line of the price to beat leaves one of them. */
function scalePrices(target: number, prices: readonly number[]) {
  const high = Math.max(target, ...prices);
  const low = Math.min(target, ...prices);
  const share = high > low ? (high - target) / (high - low) : 0.5;
  const targetY = clamp(EDGE + share * (HEIGHT - 2 * EDGE), MIN_HALF, HEIGHT - MIN_HALF);
  const scales = [
    high > target ? (targetY - EDGE) / (high - target) : Number.POSITIVE_INFINITY,
    low < target ? (HEIGHT - EDGE - targetY) / (target - low) : Number.POSITIVE_INFINITY,
  ];
  const scale = high > low ? Math.min(...scales) : 0;
  return { targetY, toY: (price: number) => targetY - (price - target) * scale };
}

/** The two badges never overlap: the one with the price moves first, the other one only where it must. */
function placeBadges(targetY: number, closeY: number | undefined, height: number) {
  const last = HEIGHT - height;
  const step = height + BADGE_GAP;
  let target = targetY - height / 2;
  if (closeY === undefined) return { targetBadgeY: clamp(target, 0, last) };
  let close = closeY - height / 2;
  if (Math.abs(close - target) < step) {
    const moved = close < target ? target - step : target + step;
    close = clamp(moved, 0, last);
    if (close !== moved) target = close < HEIGHT / 2 ? close + step : close - step;
  }
  return { targetBadgeY: clamp(target, 0, last), closeBadgeY: clamp(close, 0, last) };
}

/** The pin lies on the side that was picked, where it hides as little of the line as possible. */
function placePin(line: readonly PlotPoint[], pick: Side, targetY: number, sizes: BadgeSizes): number {
  const { pinHeight, pinWidth } = sizes;
  const isUp = pick === 'Up';
  const preferred = isUp ? PIN_INSET : HEIGHT - PIN_INSET - pinHeight;
  const first = isUp ? PIN_MARGIN : targetY + PIN_MARGIN;
  const last = (isUp ? targetY : HEIGHT) - PIN_MARGIN - pinHeight;
  const obstacles = line.filter(({ x }) => x >= PIN_LEFT && x <= PIN_RIGHT + pinWidth);
  let best = { y: clamp(preferred, 0, HEIGHT - pinHeight), score: Number.NEGATIVE_INFINITY };
  for (let y = first; y <= last; y += PIN_STEP) {
    const clearance = Math.min(...obstacles.map((point) => getClearance(point.y, y, pinHeight)));
    const room = clearance >= PIN_CLEARANCE ? 1000 : clearance * 10;
    const score = room - Math.abs(y - preferred);
    if (score > best.score) best = { y, score };
  }
  return best.y;
}

function getClearance(pointY: number, top: number, height: number): number {
  if (pointY < top) return top - pointY;
  return pointY > top + height ? pointY - top - height : -1;
}

function hasRoomForLabel(pick: Side, targetY: number, pinY: number, pinHeight: number): boolean {
  const isUp = pick === 'Up';
  const half = isUp ? targetY : HEIGHT - targetY;
  const top = isUp ? LABEL_INSET : HEIGHT - LABEL_INSET - LABEL_HEIGHT;
  const overlapsPin = top < pinY + pinHeight + LABEL_MARGIN && top + LABEL_HEIGHT > pinY - LABEL_MARGIN;
  return half >= MIN_HALF && !overlapsPin;
}
