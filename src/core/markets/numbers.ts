/**
 * Market data writes numbers as numbers or as decimal texts. An empty text reads as 0, everything that is
 * no number as none.
 */
export function parseNumeric(value: unknown): number | undefined {
  if (typeof value !== 'number' && typeof value !== 'string') return undefined;
  const number = Number(value);
  return Number.isNaN(number) ? undefined : number;
}

/** The first of the values that is a number. */
export function pickFirstNumber(...values: unknown[]): number | undefined {
  for (const value of values) {
    const number = parseNumeric(value);
    if (number !== undefined) return number;
  }
  return undefined;
}

/** What can't be read counts as 0. */
export function numberOrZero(value: unknown): number {
  const number = Number(value ?? 0);
  return Number.isFinite(number) ? number : 0;
}

export function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(highest, Math.max(lowest, value));
}
