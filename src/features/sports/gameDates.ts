import { t } from '@/ui/language';

/** When games start, in the device's time zone. */

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

/** "Today" and "Tomorrow" in the device's language; nothing where the platform has no such words. */
function dayWord(offset: 0 | 1, locale: string | undefined): string | undefined {
  if (typeof Intl.RelativeTimeFormat !== 'function') return undefined;
  const word = new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(offset, 'day');
  return word.charAt(0).toLocaleUpperCase(locale) + word.slice(1);
}

/** 0 for today, 1 for tomorrow, by the calendar. */
export function nearDay(start: Date, now: Date): 0 | 1 | undefined {
  const tomorrow = new Date(now);
  tomorrow.setDate(now.getDate() + 1);
  if (start.toDateString() === now.toDateString()) return 0;
  return start.toDateString() === tomorrow.toDateString() ? 1 : undefined;
}

const formatClock = (start: Date, locale: string | undefined): string =>
  start.toLocaleTimeString(locale, { hour: 'numeric', minute: '2-digit' });

/** "Today 7:30 PM", "Sat 7:30 PM" within a week, "Mar 5, 7:30 PM" later. */
export function formatGameTime(startsAt: string, locale?: string, now = new Date()): string {
  const start = new Date(startsAt);
  const time = formatClock(start, locale);
  const weekday = start.toLocaleDateString(locale, { weekday: 'short' });
  const day = nearDay(start, now);
  if (day !== undefined) return `${dayWord(day, locale) ?? weekday} ${time}`;
  if (Math.ceil((start.getTime() - now.getTime()) / DAY_MS) <= 7) return `${weekday} ${time}`;
  return `${start.toLocaleDateString(locale, { month: 'short', day: 'numeric' })}, ${time}`;
}

/** The same for a game's header, where a start that cannot be read is left out. */
export const formatKickoffTime = (startsAt: string, language?: string): string =>
  Number.isNaN(Date.parse(startsAt)) ? '' : formatGameTime(startsAt, language);

/** "7:30 PM", for where the date stands beside it. */
export const formatKickoffClock = (startsAt: string, locale?: string): string =>
  Number.isNaN(Date.parse(startsAt)) ? '' : formatClock(new Date(startsAt), locale);

const DATE = { weekday: 'short', day: 'numeric', month: 'short' } as const;

/** "Today · Thu, Mar 5", "Sat, Mar 7" */
export function formatKickoffDate(startsAt: string, locale?: string, now = new Date()): string {
  const start = new Date(startsAt);
  if (Number.isNaN(start.getTime())) return '';
  const date = start.toLocaleDateString(locale, DATE);
  const day = nearDay(start, now);
  const word = day === undefined ? undefined : dayWord(day, locale);
  return word ? `${word} · ${date}` : date;
}

/** Whole days, hours and minutes, the two largest that count. */
function formatSpan(minutes: number): string {
  const [days, hours] = [Math.floor(minutes / 1440), Math.floor(minutes / 60) % 24];
  if (days > 0) return `${days}d ${hours}h`;
  return hours > 0 ? `${hours}h ${minutes % 60}m` : `${minutes}m`;
}

/** "2d 5h", "3h 20m", "1m"; empty for a game that has begun, or begins in a week or later. */
export function formatKickoffCountdown(startsAt: string, now = new Date()): string {
  const left = Date.parse(startsAt) - now.getTime();
  if (!(left > 0) || left >= 7 * DAY_MS) return '';
  return formatSpan(Math.max(Math.floor(left / MINUTE_MS), 1));
}

export function getTimeUntilGame(startsAt: string): string {
  const left = Date.parse(startsAt) - Date.now();
  return left > 0 ? formatSpan(Math.floor(left / MINUTE_MS)) : t('sports.starting', 'Starting');
}

/** "2026-03-05" as "Thu, Mar 5". Any other text stays as it is. */
export function formatSportsPageDate(key: string, locale?: string): string {
  const date = new Date(`${key}T00:00:00Z`);
  // The engine turns the 30th of February into the 2nd of March.
  const isDate = /^\d{4}-\d\d-\d\d$/.test(key) && !Number.isNaN(date.getTime());
  if (!isDate || date.toISOString().slice(0, 10) !== key) return key;
  return date.toLocaleDateString(locale, { ...DATE, timeZone: 'UTC' });
}
