import { isFiniteNumber } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { translate } from '@/core/translate';
import { formatDateAs } from '@/platform/formats';

/** Markets keep Eastern time, wherever the phone is. */
export const MARKET_TIME_ZONE = 'America/New_York';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

/** A market that ends within this time gets a badge that counts down. */
export const TIME_LEFT_BADGE_WINDOW_MS = 7 * 24 * HOUR_MS;

/** A date, an ISO text, or a number of seconds or milliseconds. */
type TimeInput = Date | number | string | null | undefined;

export const toMilliseconds = (time: number): number => (time < 1e12 ? time * 1000 : time);

function readTime(input: TimeInput): number | undefined {
  if (input == null) return undefined;
  const time = new Date(typeof input === 'number' ? toMilliseconds(input) : input).getTime();
  return Number.isNaN(time) ? undefined : time;
}

/** The first Sunday on or after a day of a month, at an hour in UTC. */
function sundayFrom(year: number, month: number, day: number, hour: number): number {
  const weekday = new Date(Date.UTC(year, month, day)).getUTCDay();
  return Date.UTC(year, month, day + ((7 - weekday) % 7), hour);
}

/** By the rule in force since 2007, so that it needs no time zone data from the phone. */
function formatEt(
  input: TimeInput,
  format: Intl.DateTimeFormatOptions,
  language: string | undefined,
): string | undefined {
  const time = readTime(input);
  if (time === undefined) return undefined;
  const year = new Date(time).getUTCFullYear();
  const isSummer = time >= sundayFrom(year, 2, 8, 7) && time < sundayFrom(year, 10, 1, 6);
  return formatDateAs(time - (isSummer ? 4 : 5) * HOUR_MS, { ...format, timeZone: 'UTC' }, language);
}

const DAY = { month: 'short', day: 'numeric' } as const;
const CLOCK = { hour: 'numeric', minute: '2-digit' } as const;

/** "Jul 4, 12:07 PM ET". In the app's language unless told otherwise, as the two below. */
export function formatEtDateTime(time: TimeInput, language?: string): string | undefined {
  const text = formatEt(time, { ...DAY, ...CLOCK }, language);
  return text && `${text} ET`;
}

/** "Jul 4". */
export const formatEtDate = (time: TimeInput, language?: string): string | undefined =>
  formatEt(time, DAY, language);

/** "12:07 PM". */
export const formatEtClock = (time: TimeInput, language?: string): string | undefined =>
  formatEt(time, CLOCK, language);

function sayMinutesAgo(minutes: number): string {
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days > 0) return translate('trader.time.daysAgo', '{{days}}d ago', { days });
  if (hours > 0) return translate('trader.time.hoursAgo', '{{hours}}h ago', { hours });
  return translate('trader.time.minutesAgo', '{{minutes}}m ago', { minutes });
}

/** "59s ago", "3h ago". */
export function formatRelativeAgo(input: TimeInput, now = serverNow()): string | undefined {
  const time = readTime(input);
  if (time === undefined) return undefined;
  const seconds = Math.max(0, Math.floor((now - time) / 1000));
  return seconds < 60
    ? translate('trader.time.secondsAgo', '{{seconds}}s ago', { seconds })
    : sayMinutesAgo(Math.floor(seconds / 60));
}

/** "1 hour", "2 hours". */
export const counted = (count: number, noun: string): string => `${count} ${noun}${count === 1 ? '' : 's'}`;

/** "23 hours left"; none once the time has come. */
export function formatTimeLeft(input: TimeInput, now = serverNow()): string | undefined {
  const time = readTime(input);
  if (time === undefined || time <= now) return undefined;
  const minutes = Math.floor((time - now) / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days > 1) return translate('market.timeLeft.days', '{{days}} days left', { days });
  if (days === 1) return translate('market.timeLeft.day', '1 day left');
  if (hours > 1) return translate('market.timeLeft.hours', '{{hours}} hours left', { hours });
  if (hours === 1) return translate('market.timeLeft.hour', '1 hour left');
  return minutes > 1
    ? translate('market.timeLeft.minutes', '{{minutes}} minutes left', { minutes })
    : translate('market.timeLeft.minute', '1 minute left');
}

/** A length of time, roughly: "59 min", "2 hours", "3 days". */
export function formatWindow(seconds: number | null | undefined): string | undefined {
  if (!isFiniteNumber(seconds) || seconds <= 0) return undefined;
  const minutes = Math.max(1, Math.round(seconds / 60));
  if (minutes < 60) return `${minutes} min`;
  const hours = Math.round(minutes / 60);
  return hours < 48 ? counted(hours, 'hour') : counted(Math.round(hours / 24), 'day');
}

/** "5m ago", from seconds or milliseconds; "--" for a time that is unknown. */
export function formatTimeAgo(timestamp: number | null | undefined, now = serverNow()): string {
  if (!isFiniteNumber(timestamp) || timestamp === 0) return '--';
  const minutes = Math.floor(Math.max(now - toMilliseconds(timestamp), 0) / MINUTE_MS);
  return minutes > 0 ? sayMinutesAgo(minutes) : translate('trader.time.justNow', 'just now');
}

/** The same of any kind of time, for clocks that go by the minute, as `useMinute` does. */
export function formatMinutesAgo(input: TimeInput, now: number): string | undefined {
  const time = readTime(input);
  return time === undefined ? undefined : formatTimeAgo(time, now);
}
