import { timestampToSeconds } from '@/core/markets/account/timestamps';
import { formatDateAs } from '@/platform/formats';

/** "Jan 5, 2:05 PM". A number can be in seconds or milliseconds. */
export function formatMoment(time: string | number | null | undefined): string | undefined {
  const milliseconds = typeof time === 'number' ? (timestampToSeconds(time) ?? Number.NaN) * 1000 : time;
  const format = { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' } as const;
  return formatDateAs(milliseconds ?? Number.NaN, format) || undefined;
}
