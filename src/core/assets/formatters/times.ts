import { serverNow } from '@/core/serverClock';
import { inEnglish, type Translate } from '@/core/translate';

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

/** The time on the device's wall clock, so that a day is a day across a daylight-saving change. */
const wallTime = (date: Date) => date.getTime() - date.getTimezoneOffset() * MINUTE_MS;

const wholeDays = (from: Date, to: Date) => Math.max(0, Math.trunc((wallTime(to) - wallTime(from)) / DAY_MS));

function wholeMonths(from: Date, to: Date): number {
  const intoMonth = (date: Date) => date.getDate() * DAY_MS + (wallTime(date) % DAY_MS);
  const begun = (to.getFullYear() - from.getFullYear()) * 12 + to.getMonth() - from.getMonth();
  return intoMonth(to) < intoMonth(from) ? begun - 1 : begun;
}

/**
 * "5 minutes ago", "1 day ago", "2m 5d ago". A time ahead of the device's clock counts as now. `t` comes from
 * `@/ui/language`.
 */
export function formatLongTimeAgo(seconds: number, t: Translate = inEnglish): string {
  const now = new Date(serverNow());
  const then = new Date(seconds * 1000);

  const minutes = Math.max(0, Math.trunc((now.getTime() - then.getTime()) / MINUTE_MS));
  if (minutes < 60) {
    return minutes > 1
      ? t('assets.minutesAgo', '{{minutes}} minutes ago', { minutes: String(minutes) })
      : t('assets.minuteAgo', '{{minutes}} minute ago', { minutes: String(minutes) });
  }
  const hours = Math.trunc(minutes / 60);
  if (hours < 24) {
    return hours > 1
      ? t('assets.hoursAgo', '{{hours}} hours ago', { hours: String(hours) })
      : t('assets.hourAgo', '{{hours}} hour ago', { hours: String(hours) });
  }
  const days = wholeDays(then, now);
  if (days < 30) {
    return days > 1
      ? t('assets.daysAgo', '{{days}} days ago', { days: String(days) })
      : t('assets.dayAgo', '{{days}} day ago', { days: String(days) });
  }
  const months = wholeMonths(then, now);
  then.setMonth(then.getMonth() + months);
  return t('assets.monthsAgo', '{{months}}m {{days}}d ago', {
    months: String(months),
    days: String(wholeDays(then, now)),
  });
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** A point of a chart in the device's time zone: the clock, the date (day first) or both, by how far the chart reaches. */
export function formatDateTime(timeMs: number, timeframe: string, referenceSeconds: number): string {
  const time = new Date(timeMs);
  const hours = time.getHours();
  const clock = `${hours % 12 || 12}:${twoDigits(time.getMinutes())} ${hours < 12 ? 'AM' : 'PM'}`;
  if (timeframe === '5m' || serverNow() - referenceSeconds * 1000 <= DAY_MS) return clock;
  const date = `${twoDigits(time.getDate())}/${twoDigits(time.getMonth() + 1)}/${time.getFullYear()}`;
  return ['1D', '1W', '1M'].includes(timeframe) ? date : `${date}, ${clock}`;
}
