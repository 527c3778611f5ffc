import { parseNumeric } from '@/core/records';
import { serverNow } from '@/core/serverClock';

/** Times above this are milliseconds; as seconds they would lie beyond the year 33000. */
const MOST_SECONDS = 1_000_000_000_000;

/** The time that a feed gives, in milliseconds: it writes seconds, milliseconds or a date, as number or text. */
export function readFeedTime(value: unknown): number | undefined {
  const number = parseNumeric(value);
  if (number !== undefined) return number > MOST_SECONDS ? number : number * 1000;
  const date = typeof value === 'string' ? Date.parse(value) : Number.NaN;
  return Number.isNaN(date) ? undefined : date;
}

/** The same, where a message without a readable time counts as of now. */
export const getTimestamp = (value: unknown): number => readFeedTime(value) ?? serverNow();
