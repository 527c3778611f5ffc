import { parseNumeric } from '@/core/records';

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
  return parseNumeric(value) ?? 0;
}

export function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(highest, Math.max(lowest, value));
}
