import { serverNow } from '@/core/serverClock';
import { formatDateAs } from '@/platform/formats';
import { t } from '@/ui/language';

/** When games start, in the device's time zone. */

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

/** 0 for today, 1 for tomorrow, by the calendar. */
export function nearDay(start: Date, now: Date): 0 | 1 | undefined {
  const tomorrow = new Date(now);
  tomorrow.setDate(now.getDate() + 1);
  if (start.toDateString() === now.toDateString()) return 0;
  return start.toDateString() === tomorrow.toDateString() ? 1 : undefined;
}

/** "Today", "Tomorrow"; nothing for any other day. */
export function getNearDayWord(start: Date, now: Date): string | undefined {
  const day = nearDay(start, now);
  if (day === 0) return t('sports.today', 'Today');
  return day === 1 ? t('sports.tomorrow', 'Tomorrow') : undefined;
}

/** "7:30 PM"; empty for a start that cannot be read. */
export const formatKickoffClock = (startsAt: string): string =>
  formatDateAs(startsAt, { hour: 'numeric', minute: '2-digit' });

/** "Today 7:30 PM", "Sat 7:30 PM" within a week, "Mar 5, 7:30 PM" later. */
export function formatGameTime(startsAt: string, now = new Date(serverNow())): string {
  const start = new Date(startsAt);
  const time = formatKickoffClock(startsAt);
  const word = getNearDayWord(start, now);
  if (word) return `${word} ${time}`;
  if (Math.ceil((start.getTime() - now.getTime()) / DAY_MS) <= 7) {
    return `${formatDateAs(start, { weekday: 'short' })} ${time}`;
  }
  return `${formatDateAs(start, { month: 'short', day: 'numeric' })}, ${time}`;
}

/** The same for a game's header, where a start that cannot be read is left out. */
export const formatKickoffTime = (startsAt: string, now?: Date): string =>
  Number.isNaN(Date.parse(startsAt)) ? '' : formatGameTime(startsAt, now);

const DATE = { weekday: 'short', day: 'numeric', month: 'short' } as const;

/** "Today · Thu, Mar 5", "Sat, Mar 7" */
export function formatKickoffDate(startsAt: string, now = new Date(serverNow())): string {
  const start = new Date(startsAt);
  const date = formatDateAs(start, DATE);
  const word = getNearDayWord(start, now);
  return word ? `${word} · ${date}` : date;
}

/** Whole days, hours and minutes, the two largest that count. */
function formatSpan(minutes: number): string {
  const [days, hours] = [Math.floor(minutes / 1440), Math.floor(minutes / 60) % 24];
  if (days > 0) return `${days}d ${hours}h`;
  return hours > 0 ? `${hours}h ${minutes % 60}m` : `${minutes}m`;
}

/** "2d 5h", "3h 20m", "1m"; empty for a game that has begun, or begins in a week or later. */
export function formatKickoffCountdown(startsAt: string, now = new Date(serverNow())): string {
  const left = Date.parse(startsAt) - now.getTime();
  if (!(left > 0) || left >= 7 * DAY_MS) return '';
  return formatSpan(Math.max(Math.floor(left / MINUTE_MS), 1));
}

export function getTimeUntilGame(startsAt: string): string {
  const left = Date.parse(startsAt) - serverNow();
  return left > 0 ? formatSpan(Math.floor(left / MINUTE_MS)) : t('sports.starting', 'Starting');
}

/** "2026-03-05" as "Thu, Mar 5". Any other text stays as it is. */
export function formatSportsPageDate(key: string): string {
  const date = new Date(`${key}T00:00:00Z`);
  // The engine turns the 30th of February into the 2nd of March.
  const isDate = /^\d{4}-\d\d-\d\d$/.test(key) && !Number.isNaN(date.getTime());
  if (!isDate || date.toISOString().slice(0, 10) !== key) return key;
  return formatDateAs(date, { ...DATE, timeZone: 'UTC' });
}
