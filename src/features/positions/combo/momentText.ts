import { timestampToSeconds } from '@/core/markets/account/timestamps';

/** "Jan 5, 2:05 PM", in the device's own way. A number can be in seconds or milliseconds. */
export function formatMoment(time: string | number | null | undefined): string | undefined {
  const milliseconds = typeof time === 'number' ? (timestampToSeconds(time) ?? Number.NaN) * 1000 : time;
  const date = new Date(milliseconds ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return undefined;
  return date.toLocaleString(undefined, {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });
}
