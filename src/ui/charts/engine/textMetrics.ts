/** What laying out needs of a canvas font. */
export interface TextMeasurer {
  measureText(text: string): { width: number };
  /** The ascent is negative: it lies above the baseline. */
  getMetrics(): { ascent: number; descent: number };
}

/** The baseline of a text that is centred on `y`. */
export function centredBaseline(font: TextMeasurer, y: number): number {
  'worklet';
  const { ascent, descent } = font.getMetrics();
  return y - (ascent + descent) / 2;
}

/** The text, cut short with an ellipsis where it is wider than the room. */
export function fitText(font: TextMeasurer, text: string, room: number): string {
  'worklet';
  if (font.measureText(text).width <= room) return text;
  const letters = Array.from(text);
  let shortened = text;
  while (letters.length > 1 && font.measureText(shortened).width > room) {
    letters.pop();
    shortened = `${letters.join('').trimEnd()}…`;
  }
  return shortened;
}
