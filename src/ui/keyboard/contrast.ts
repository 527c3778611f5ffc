/** Whether dark text reads better on this colour. Only #RGB and #RRGGBB are read; everything else counts as dark. */
export function isLightColor(color: unknown): boolean {
  if (typeof color !== 'string') return false;
  const digits = color.trim().replace(/^#/, '');
  const full = digits.length === 3 ? [...digits].map((digit) => digit + digit).join('') : digits;
  if (!/^[0-9a-f]{6}$/i.test(full)) return false;
  const [red = 0, green = 0, blue = 0] = [0, 2, 4].map((at) => Number.parseInt(full.slice(at, at + 2), 16));
  return (0.2126 * red + 0.7152 * green + 0.0722 * blue) / 255 >= 0.45;
}

/** The text colour for a ground: the first on a light one, the second on a dark one. */
export function pickContrastingText(background: string, onLight: string, onDark: string): string {
  return isLightColor(background) ? onLight : onDark;
}
