import { at } from '@/ui/charts/engine/linePath';
import { surfaceOffset } from './stepUndertow';
import { SIM, type UndertowState } from './undertowState';

const SAMPLES = 36;
/** The liquid reaches so far past the edges of the canvas. */
const BLEED = 6;

/** The surface from edge to edge, without the command that begins it. Curves run through the middles between samples. */
function crestFrom(state: UndertowState, width: number): string {
  'worklet';
  const level = state[SIM.level] as number;
  const step = (width + 2 * BLEED) / SAMPLES;
  let x = -BLEED;
  let y = level + surfaceOffset(state, x, width);
  let path = at(x, y);
  for (let sample = 1; sample <= SAMPLES; sample += 1) {
    const nextX = -BLEED + step * sample;
    const nextY = level + surfaceOffset(state, nextX, width);
    path += `Q${at(x, y)} ${at((x + nextX) / 2, (y + nextY) / 2)}`;
    x = nextX;
    y = nextY;
  }
  return `${path}L${at(x, y)}`;
}

interface UndertowShape {
  /** All of the liquid. */
  body: string;
  /** Its surface alone. */
  crest: string;
}

export function undertowShape(state: UndertowState, width: number, height: number): UndertowShape {
  'worklet';
  const crest = crestFrom(state, width);
  const foot = height + BLEED;
  return { body: `M${at(-BLEED, foot)}L${crest}L${at(width + BLEED, foot)}Z`, crest: `M${crest}` };
}
