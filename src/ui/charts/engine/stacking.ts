export interface Stack {
  top: number;
  bottom: number;
  /** Of each box. */
  height: number;
  gap: number;
}

/**
 * The tops of boxes that would like to be at `wished`, kept apart as far as the room allows. Equal wishes keep their
 * order; what does not fit piles up at the top.
 */
export function stackBoxes(
  wished: readonly number[],
  { top, bottom, height, gap: fullGap }: Stack,
): number[] {
  'worklet';
  const boxes = wished.map((y, index) => ({ y, index }));
  const order = boxes.slice().sort((one, other) => one.y - other.y || one.index - other.index);
  const spare = Math.max(0, bottom - top) - boxes.length * height;
  const gap = boxes.length > 1 ? Math.max(0, Math.min(fullGap, spare / (boxes.length - 1))) : fullGap;

  let cursor = top;
  for (const box of order) {
    box.y = Math.min(Math.max(box.y, cursor), Math.max(top, bottom - height));
    cursor = box.y + height + gap;
  }
  let below = Number.POSITIVE_INFINITY;
  for (const box of order.reverse()) {
    box.y = Math.max(top, Math.min(box.y, below - height - gap));
    below = box.y;
  }
  return boxes.map(({ y }) => y);
}
