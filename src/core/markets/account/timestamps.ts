import { serverNow } from '@/core/serverClock';

/** The venue writes times in seconds or in milliseconds, sometimes in the same field. 0 is no time. */

/** As seconds this is the year 2286, as milliseconds April 1970. */
const LAST_SECONDS = 10_000_000_000;

export function timestampToSeconds(value?: number): number | undefined {
  if (!value) return undefined;
  return value > LAST_SECONDS ? value / 1000 : value;
}

function toDate(value?: number): Date | undefined {
  const date = new Date((timestampToSeconds(value) ?? Number.NaN) * 1000);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

/** Without a time it is the present one. */
export function timestampToIso(value?: number): string {
  return (toDate(value) ?? new Date(serverNow())).toISOString();
}

/** "Jan 5". */
export function formatShareTimestamp(value?: number): string | undefined {
  return toDate(value)?.toLocaleDateString('en-US', { month: 'short', day: 'numeric' });
}

/** The number that a timestamp holds, in whatever unit it was written; a date's text gives milliseconds. */
export function parseTimestamp(timestamp: number | string | null | undefined): number | null {
  if (!timestamp) return null;
  if (typeof timestamp === 'number') return timestamp;
  const time = /^\d+$/.test(timestamp) ? Number(timestamp) : Date.parse(timestamp);
  return Number.isFinite(time) ? time : null;
}
