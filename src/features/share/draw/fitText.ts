interface Room {
  size: number;
  width: number;
  lines?: number;
  shrinkTo: number;
}

const NARROW = /[ .,:;'’|!ijltIfr()[\]¢-]/;
const WIDE = /[mwMW%@—…\u2E80-\u9FFF\uAC00-\uD7AF\uFF00-\uFFEF]/;
/** Words rarely fill a line to its end. */
const FILLED = 0.92;

const widthOf = (character: string) => (NARROW.test(character) ? 0.32 : WIDE.test(character) ? 0.95 : 0.6);

/**
 * How much smaller a text must be drawn to fit its lines. It is reckoned from the letters and not measured, so that
 * every phone and every browser draws the same picture.
 */
export function fitText(text: string, { size, width, lines = 1, shrinkTo }: Room): number {
  const needed = [...text].reduce((sum, character) => sum + widthOf(character), 0) * size;
  const room = width * lines * (lines > 1 ? FILLED : 1);
  return Math.max(shrinkTo, Math.min(1, room / needed || 1));
}
