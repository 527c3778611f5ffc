/**
 * The same colour at another opacity, for any colour a theme holds: #RGB, #RRGGBB, #RRGGBBAA, rgb() and rgba().
 * `alpha` (0 to 1) replaces an opacity that the colour already has. An unreadable colour comes back as it is.
 */
export function withAlpha(color: string, alpha: number): string {
  const opacity = Math.round(Math.min(1, Math.max(0, alpha)) * 1000) / 1000;
  // In the browser, stylesheets know a theme's colours only by their CSS variables.
  if (color.startsWith('var(')) return `rgb(from ${color} r g b / ${opacity})`;
  const channels = readChannels(color.trim());
  if (!channels) return color;
  return `rgba(${channels.join(',')},${opacity})`;
}

function readChannels(color: string): number[] | undefined {
  const short = /^#([0-9a-f])([0-9a-f])([0-9a-f])[0-9a-f]?$/i.exec(color);
  if (short) return short.slice(1).map((digit) => Number.parseInt(digit + digit, 16));
  const long = /^#([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})(?:[0-9a-f]{2})?$/i.exec(color);
  if (long) return long.slice(1).map((pair) => Number.parseInt(pair, 16));
  const decimal = /^rgba?\(\s*(\d{1,3})\s*,\s*(\d{1,3})\s*,\s*(\d{1,3})\s*(?:,\s*[\d.]+%?\s*)?\)$/i.exec(
    color,
  );
  return decimal?.slice(1).map(Number);
}
