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

const measure = (text: string, size: number) =>
  [...text].reduce((sum, character) => sum + widthOf(character), 0) * size;

/**
 * How much smaller a text must be drawn to fit its lines. It is reckoned from the letters and not measured, so that
 * every phone and every browser draws the same picture.
 */
export function scaleToFit(text: string, { size, width, lines = 1, shrinkTo }: Room): number {
  const needed = measure(text, size);
  const room = width * lines * (lines > 1 ? FILLED : 1);
  return Math.max(shrinkTo, Math.min(1, room / needed || 1));
}

/** As many whole words as fit the lines, and an ellipsis where some are left out. Reckoned in the same way. */
export function cutText(text: string, { size, width, lines = 1 }: Omit<Room, 'shrinkTo'>): string {
  let [line, used, end] = [1, 0, 0];
  for (const { 0: word, index } of text.matchAll(/\s*\S+/g)) {
    used += measure(word, size);
    if (word.startsWith('\n') || used > width) {
      line += 1;
      used = measure(word.trim(), size);
    }
    if (line > lines) return `${text.slice(0, end).replace(/[\s,.:;]+$/, '')}…`;
    // The ellipsis needs its room too.
    if (line < lines || used + measure('…', size) <= width) end = index + word.length;
  }
  return text;
}
